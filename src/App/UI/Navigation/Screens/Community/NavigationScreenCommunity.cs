using App.Audio;
using App.SocialContent;
using App.UI.Navigation.Screens.MyCreations;
using App.UI.Navigation.Screens.VideoPlayer;
using App.ZEKORootFacades;
using Engine.Controls;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Navigation.Screens.Community;

/// <summary>What others have built, and what the child has.</summary>
public sealed class NavigationScreenCommunity : NavigationScreenGeneric<ScreenParameterContentOverview>
{
    private const string IntroVideoAddress = "videos/intro";

    private ISocialContentController? socialContentController;
    private IImageService? imageService;
    private bool mustFetch = true;

    [field: Designed] public List<RemoteUserCreationButton> Posts { get; set; } = [];
    [field: Designed] public Button IntroVideoButton { get; set; } = null!;

    /// <summary>Lies over the sample picture once the child has a photo of its own.</summary>
    [field: Designed] public Picture NewestCreation { get; set; } = null!;

    public void InjectDependencies(ISocialContentController? socialContentController, IImageService? imageService) =>
        (this.socialContentController, this.imageService) = (socialContentController, imageService);

    public override void PrepareAudio()
    {
        FeedbackEventBus.EnterCommunity.Publish();
        FeedbackEventBus.AmbienceChangeToDefault.Publish();
        FeedbackEventBus.MusicChangeToDefault.Publish();
    }

    public override void OnTransitionInStart()
    {
        ShowNewestCreation();
        foreach (var tile in Posts) ShowBookmark(tile.PostId);
    }

    public override void OnTransitionInEnd()
    {
        if (!mustFetch && Posts.Exists(static tile => tile.PostId.Length > 0)) return;
        mustFetch = false;
        socialContentController?.RequestUserPosts();
    }

    protected override void SetSpecificParameters(ScreenParameterContentOverview? parameters) => mustFetch |= parameters?.RefreshContent ?? true;

    protected override void Created()
    {
        IntroVideoButton.Clicked += () => Open(UiScreenType.VideoContent, new ScreenParameterVideoPlayer(isLocalVideo: true, IntroVideoAddress, UiScreenType.Community));
        foreach (var tile in Posts) tile.Clear();
        // These also come while another screen lies over this one.
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        NavigationEventBus.OnUserBlocked.Subscribe(OnUserChanged);
        NavigationEventBus.OnUserUnblocked.Subscribe(OnUserChanged);
        FavoriteManager.OnFavoriteAdded.Subscribe(ShowBookmark);
        FavoriteManager.OnFavoriteRemoved.Subscribe(ShowBookmark);
        if (socialContentController is null) return;
        socialContentController.OnUserPostsUpdated += PlaceContent;
        socialContentController.OnRemoteCreationsAndAvatarsUpdated += PlaceImages;
    }

    protected override void Destroyed()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
        NavigationEventBus.OnUserBlocked.Unsubscribe(OnUserChanged);
        NavigationEventBus.OnUserUnblocked.Unsubscribe(OnUserChanged);
        FavoriteManager.OnFavoriteAdded.Unsubscribe(ShowBookmark);
        FavoriteManager.OnFavoriteRemoved.Unsubscribe(ShowBookmark);
        if (socialContentController is null) return;
        socialContentController.OnUserPostsUpdated -= PlaceContent;
        socialContentController.OnRemoteCreationsAndAvatarsUpdated -= PlaceImages;
    }

    private void OnLanguageChanged(Locale locale) => mustFetch = true;
    private void OnUserChanged(string userId) => mustFetch = true;

    /// <summary>Without a connection the earlier posts stay.</summary>
    private void PlaceContent(IReadOnlyList<MoskInspirationContentData>? content, bool isSuccessful)
    {
        if (!isSuccessful || content is null)
        {
            mustFetch = true;
            NavigationEventBus.OnNoInternetConnectionDetected.Publish();
            return;
        }
        var shown = content.Take(Posts.Count).ToArray();
        for (var i = 0; i < Posts.Count; i++)
        {
            if (i >= shown.Length)
            {
                Posts[i].Clear();
                continue;
            }
            var post = shown[i];
            Posts[i].Initialize(post.VessaroPostId, () => Open(UiScreenType.RemoteUserCreationContent,
                new ScreenParameterUserCreation { MoskInspirationContentData = post, ReturnScreenType = UiScreenType.Community }));
            ShowBookmark(post.VessaroPostId);
        }
        socialContentController!.RequestUserCreationsAndAvatars(shown.Select(static post => new UserCreationAndAvatarRequest(post.VessaroPostId, post.ThumbnailUrl, post.VessaroUser!.UserId)));
    }

    private void PlaceImages(IReadOnlyList<UserCreationAndAvatarResponse> responses, bool isSuccessful)
    {
        foreach (var response in responses)
        {
            if (Posts.Find(tile => tile.PostId == response.PostId) is not { } tile) continue;
            if (response is { UserCreationSprite: { } image, AvatarSprite: { } avatar }) tile.SetImage(image, avatar);
            else tile.Clear();
        }
    }

    private void ShowBookmark(string postId)
    {
        if (postId.Length > 0) Posts.Find(tile => tile.PostId == postId)?.SetFavoriteBookmark(DataManager.IsContentFavorite(postId));
    }

    private void ShowNewestCreation()
    {
        var newest = DataManager.GetUserCreations().Values.MaxBy(static creation => creation.Timestamp);
        NewestCreation.Sprite = newest is null ? null : imageService?.FetchCreationSprite($"{newest.GetUID()}", thumbnail: false);
        NewestCreation.Object.Active = NewestCreation.Sprite is not null;
    }

    private void Open<T>(UiScreenType screen, T parameters) where T : ScreenParameter => NavigationController.RequestChangeScreen(
        screen, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom, parameters, usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
}
