using App.AccountService;
using App.Creations.Overviews;
using App.Creations.Own;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserData;
using App.Play;
using App.UI.Buttons;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Community;

/// <summary>One post, large. The child can like, bookmark or report it, and block its author.</summary>
public sealed class NavigationScreenRemoteUserCreation : NavigationScreenUserCreation
{
    private const float WidestCard = 1.6f;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenRemoteUserCreation>();
    private ISocialContentService? service;
    private IImageService? images;
    private IBlockingUserUtility? blocking;
    private PostReports? reports;
    private ILoginUtility login = null!;
    private IProfileServiceFacade profile = null!;
    private IGameModel gameModel = null!;
    private FavoriteRoom favorites = null!;
    private bool isLiked, isKept;

    /// <summary>Whether the child has chosen to like the post or not. Answers to earlier questions are older than that.</summary>
    private bool hasChosen;
    private int likes;

    /// <summary>The opening of the page whose last like is still on its way. Further ones wait for the answer.</summary>
    private int sending;

    [field: Designed] public Picture AvatarImage { get; set; } = null!;
    [field: Designed] public Label UsernameLabel { get; set; } = null!;
    [field: Designed] public Button LikeButton { get; set; } = null!;
    [field: Designed] public Picture LikeIcon { get; set; } = null!;
    [field: Designed] public Label LikeCounter { get; set; } = null!;
    [field: Designed] public Button FavoriteButton { get; set; } = null!;
    [field: Designed] public Picture FavoriteIcon { get; set; } = null!;

    /// <summary>Hangs over the photo while the post is a favourite, as on its tile.</summary>
    [field: Designed] public SceneObject FavoriteBookmark { get; set; } = null!;
    [field: Designed] public Menu EllipsisMenu { get; set; } = null!;

    /// <summary>The community also shows children what they have shared themselves.</summary>
    private bool IsOwn => login.IsAuthenticated && Shown?.VessaroUser?.UserId == profile.CurrentUser;

    public void InjectDependencies(ISocialContentService? service, IImageService? images, IBlockingUserUtility? blocking,
        ILoginUtility login, IProfileServiceFacade profile, IGameModel gameModel, FavoriteRoom favorites, PostReports? reports)
    {
        this.profile = profile;
        this.service = service;
        this.images = images;
        this.blocking = blocking;
        this.login = login;
        this.gameModel = gameModel;
        this.favorites = favorites;
        this.reports = reports;
    }

    public override void OnTransitionInStart()
    {
        EllipsisMenu.Prepare();
        EllipsisMenu.ClearMenu();
        EllipsisMenu.AddButton(new MenuItemPreset(Packaged.Load<Sprite>("icons/people"), "MOSK_UI/Block User", PresetColor.Black),
            () => BlockUser().Unawaited(), IsOwn ? Menu.ButtonState.Hidden : Menu.ButtonState.Enabled);
        EllipsisMenu.EndGroup();
        EllipsisMenu.AddButton(new MenuItemPreset(Packaged.Load<Sprite>("icons/exclamation"), "MOSK_UI/Report Photo", PresetColor.Red),
            OpenReportPopup, Menu.ButtonState.Enabled);
    }

    protected override void Open(MoskInspirationContentData shown)
    {
        logger.Debug($"Opening Remote User Creation. Post id: {shown.VessaroPostId}, user Id: {shown.VessaroUser?.UserId}, "
            + $"challenge id: {shown.VessaroChallengeId}.");
        (UsernameLabel.Text, AvatarImage.Sprite) = (shown.VessaroUser?.UserName ?? "", null);
        ShowStored();
        hasChosen = false;
        ShowLikes(false, 0);
        AllowLikes();
        Load(shown, Opening).Unawaited();
        LoadLikes(shown.VessaroPostId, Opening).Unawaited();
    }

    protected override void Created()
    {
        base.Created();
        // Bookmarks may also come from another device of the child, or be another child's.
        Own(FavoriteManager.OnFavoriteAdded.Subscribe(OnFavoriteChanged));
        Own(FavoriteManager.OnFavoriteRemoved.Subscribe(OnFavoriteChanged));
        Own(NavigationEventBus.OnOwnerChanged.Subscribe(ShowStored));
        LikeButton.OnClick(() => ToggleLike().Unawaited());
        FavoriteButton.OnClick(ToggleFavorite);
    }

    /// <summary>Loads the small picture first, which is usually cached. Drops answers for a post that is no longer shown.</summary>
    private async Task Load(MoskInspirationContentData shown, int asked)
    {
        if (images is null) return;
        foreach (var address in new[] { shown.ThumbnailUrl, shown.InspirationUrl })
        {
            var sprite = await images.FetchImage(address, useAuthorization: true);
            if (!IsStill(asked)) return;
            ShowImage(sprite);
            if (sprite is not null) FitImage(sprite.Size.X / sprite.Size.Y);
        }
        Loader.Active = false;
        var avatar = await images.FetchAvatar(shown.VessaroUser?.UserId ?? "");
        if (IsStill(asked)) AvatarImage.Sprite = avatar;
    }

    /// <summary>
    /// The sides of a photo may be cropped. A shared card is narrower, and would lose parts of its text. It is white, and so is the room
    /// beside it.
    /// </summary>
    private void FitImage(float ratio)
    {
        var isCard = ratio <= WidestCard;
        var fit = ContentImage.Object.Get<KeepAspect>()!;
        (fit.Kind, fit.Ratio) = (isCard ? AspectKind.Inside : AspectKind.Around, ratio);
        PhotoButton.Get<Shape>()!.Tint = isCard ? ColorLibrary.White : ColorLibrary.PaleBlue;
    }

    /// <summary>Returns whether the child likes the post; null if that is unknown.</summary>
    private async Task<bool?> LoadLikes(string postId, int asked)
    {
        if (service is null) return null;
        var mine = login.IsAuthenticated ? await service.GetMyReaction(postId) : null;
        var count = mine is { IsReacted: true } ? mine.ReactionsCount : (await service.GetReactionsCount(postId))?.ReactionsCount;
        if (IsStill(asked) && !hasChosen) ShowLikes(mine?.IsReacted ?? isLiked, count ?? likes);
        return mine?.IsReacted;
    }

    /// <summary>Shows the new state at once, and reverts it if the service has not got it.</summary>
    private async Task ToggleLike()
    {
        if (service is null || Shown is not { } post || sending == Opening) return;
        var (asked, isWanted, before, child) = (sending = Opening, !isLiked, likes, profile.CurrentUser);
        hasChosen = true;
        ShowLikes(isWanted, before);
        int? count = null;
        try
        {
            if (!isWanted) count = await service.RemoveReaction(post.VessaroPostId) is null ? null : Math.Max(before - 1, 0);
            else if (await service.AddReaction(post.VessaroPostId, ReactionType.LIKE) is { } answer)
                count = answer.ReactionsCount > before ? answer.ReactionsCount : answer.ReactionsCount + 1;
        }
        catch (Exception error) { logger.Error($"The reaction could not be sent: {error.Message}"); }
        if (IsStill(asked))
        {
            AllowLikes(); // the session may have ended
            sending = 0;
            hasChosen = count is not null;
            ShowLikes(hasChosen ? isWanted : !isWanted, count ?? before);
        }
        if (count is null && login.IsAuthenticated) await FindOut(post.VessaroPostId, isWanted, asked, child);
    }

    /// <summary>
    /// Asks how things stand after a failure: only the answer may have been lost, or the post may be gone. The child hears of it on any page.
    /// </summary>
    private async Task FindOut(string postId, bool isWanted, int asked, string child)
    {
        var missing = service!.FindGone([postId]);
        var isSo = await LoadLikes(postId, asked) == isWanted;
        var isGone = await missing is { Count: > 0 };
        if (IsStill(asked) && hasChosen || child != profile.CurrentUser) return;
        if (isGone)
        {
            NavigationEventBus.OnPostGone.Publish(postId);
            LeaveWith(NotificationIdentifier.PostGone, asked);
        }
        else if (!isSo) NavigationEventBus.OnRequestFailed.Publish(isWanted ? "MOSK_UI/Notification Not Liked" : "MOSK_UI/Notification Still Liked");
    }

    private void AllowLikes()
    {
        LikeButton.Usable = login.IsAuthenticated;
        LikeIcon.Tint = login.IsAuthenticated ? ColorLibrary.White : ColorLibrary.MidGrey;
    }

    private async Task BlockUser()
    {
        if (blocking is null || Shown?.VessaroUser is not { } user) return;
        var asked = Opening;
        if (!login.IsAuthenticated) await login.AttemptLogin();
        if (!login.IsAuthenticated || !IsStill(asked) || IsOwn) return;
        if (await blocking.BlockUser(user.UserId, user.UserName)) LeaveWith(NotificationIdentifier.UserBlocked, asked);
    }

    /// <summary>Leaves the page, which has nothing to show any more, and tells why, also if the child has left it already.</summary>
    private void LeaveWith(NotificationIdentifier news, int asked)
    {
        if (IsStill(asked)) Run(AskFromHere(() => Leave(refreshContent: true, news)));
        else NavigationEventBus.OnNews.Publish(news, []);
    }

    private void OpenReportPopup()
    {
        var postId = Shown!.VessaroPostId;
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(UiScreenType.RemoteUserCreationContent, PopupIcon.PopupIconType.RedExclamation,
                [new PopupHeaderData("MOSK_INSPIRATION/Report popup title"), new PopupBodyData("MOSK_INSPIRATION/Report popup body")],
                [
                    new()
                    {
                        TextTerm = "MOSK_INSPIRATION/Report button",
                        Action = () => Report(postId),
                        StyleType = ButtonStyle.ButtonStyleType.Alert,
                    },
                    new() { TextTerm = "MOSK_UI/Cancel", Action = ClosePopup, StyleType = ButtonStyle.ButtonStyleType.Secondary },
                ], (ClosePopup, true)));

        void ClosePopup() => NavigationController.RequestChangeScreen(UiScreenType.RemoteUserCreationContent, TransitionConfigType.PopupOut,
            TransitionConfigType.None);
    }

    /// <summary>Hides the post for the child at once, even if the report can only be sent later.</summary>
    private void Report(string postId)
    {
        reports?.Report(postId);
        gameModel.AddReportedPost(postId);
        NavigationController.DeactivateView(UiScreenType.RemoteUserCreationContent);
        NavigationController.RequestChangeScreen(ReturnScreen, TransitionConfigType.PopupOut, TransitionConfigType.None,
            new ScreenParameterContentOverview(refreshContent: true));
    }

    /// <summary>Saved at once, as the program may be closed on this page.</summary>
    private void ToggleFavorite()
    {
        if (Shown is not { VessaroPostId: var postId }) return;
        if (isKept) gameModel.RemoveFavoriteContent(postId);
        else gameModel.AddFavoriteContent(postId);
        ShowNotification(isKept ? NotificationIdentifier.FavoriteSaved : NotificationIdentifier.FavoriteRemoved);
    }

    private void OnFavoriteChanged(string postId)
    {
        if (postId == Shown?.VessaroPostId) ShowStored();
    }

    private void ShowStored()
    {
        isKept = favorites.IsContentFavorite(Shown?.VessaroPostId);
        FavoriteIcon.Sprite = Packaged.Load<Sprite>(isKept ? "icons/heart-filled" : "icons/heart");
        FavoriteBookmark.Active = isKept;
    }

    private void ShowLikes(bool liked, int count)
    {
        (isLiked, likes, LikeCounter.Text) = (liked, count, $"{count}");
        LikeIcon.Sprite = Packaged.Load<Sprite>(liked ? "icons/thumb-filled" : "icons/thumb");
    }
}
