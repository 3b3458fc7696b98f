using App.AccountService;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data;
using App.Data.UserData;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Overviews;

/// <summary>A screen with posts of others. A tile keeps its picture only while it is near the visible part of the list.</summary>
public abstract class RemoteContentOverview : ContentOverview
{
    private readonly IMoskLogger logger = new MoskLogger<RemoteContentOverview>();
    private IDisposable[] subscriptions = [];
    private BlockedPeople? blocked;
    private IConnectionTestUtility connection = null!;
    private bool isUnanswered;

    /// <summary>
    /// Whether the child has been told that the community fails, since it came or has asked for new posts. The page then asks once more by
    /// itself, perhaps in vain.
    /// </summary>
    private bool isFailureTold;

    [field: Designed] public Template RemoteUserCreationButton { get; set; } = null!;

    protected FavoriteRoom Favorites { get; private set; } = null!;

    public void InjectDependencies(FavoriteRoom favorites, BlockedPeople? blocked, IConnectionTestUtility connection) =>
        (Favorites, this.blocked, this.connection) = (favorites, blocked, connection);

    public override void OnTransitionInEnd()
    {
        isFailureTold = false;
        base.OnTransitionInEnd();
    }

    protected override void Created()
    {
        base.Created();
        ContentScroll.SightChanged += LoadPictures;
        // These events also arrive while another screen covers this one.
        subscriptions =
        [
            FavoriteManager.OnFavoriteAdded.Subscribe(AddFavorite), FavoriteManager.OnFavoriteRemoved.Subscribe(RemoveFavorite),
            NavigationEventBus.OnResetProgress.Subscribe(RemoveFavorites),
            NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(ShowNoInternet),
            NavigationEventBus.OnInternetConnectionReturned.Subscribe(OnConnectionReturned),
            NavigationEventBus.OnPostReported.Subscribe(ContentScroll.RemoveContent),
            NavigationEventBus.OnPostGone.Subscribe(ContentScroll.RemoveContent),
        ];
        blocked?.Changed += RemoveBlocked;
        SocialContentController?.OnRemoteCreationsAndAvatarsUpdated += UpdateRemoteCreationsAndAvatars;
    }

    protected override void Destroyed()
    {
        foreach (var subscription in subscriptions) subscription.Dispose();
        blocked?.Changed -= RemoveBlocked;
        SocialContentController?.OnRemoteCreationsAndAvatarsUpdated -= UpdateRemoteCreationsAndAvatars;
    }

    protected void SetPlaceholders(int count, PlaceholderIconType iconType) => ContentScroll.HandlePlaceholders(count, iconType);

    protected void SetPlaceholders(PlaceholderIconType iconType)
    {
        logger.Verbose($"Setting placeholder iconType: {iconType}");
        isUnanswered = iconType == PlaceholderIconType.NoInternet;
        ContentScroll.ActivatePlaceholders(iconType);
    }

    /// <summary>Keeps the posts that are already shown. The empty tiles tell of a missing connection only if that is the reason.</summary>
    protected void HandleNoInternet()
    {
        (isUnanswered, var wasTold, isFailureTold) = (true, isFailureTold, true);
        if (wasTold) connection.CheckConnectionWithNotification().Unawaited(); // tells only of a missing network
        else NavigationEventBus.OnAnswerMissing.Publish();
    }

    /// <summary>For a button with which the child asks for new posts.</summary>
    protected void Refresh()
    {
        isFailureTold = false;
        FetchContent();
    }

    protected void CreateRemoteContent(IEnumerable<MoskInspirationContentData> contentDataList)
    {
        foreach (var content in contentDataList)
        {
            var tile = ContentScroll.AddContent<RemoteUserCreationButton>(content.VessaroPostId, RemoteUserCreationButton);
            tile.Initialize(content, () => OnUserContentClicked(content, UiScreenType.RemoteUserCreationContent));
            tile.SetFavoriteBookmark(Favorites.IsContentFavorite(content.VessaroPostId));
        }
        LoadPictures();
    }

    protected virtual void AddFavorite(string postId) => OnFavoriteChanged(postId);
    protected virtual void RemoveFavorite(string postId) => OnFavoriteChanged(postId);

    protected virtual void RemoveBlocked()
    {
        foreach (var (postId, card) in ContentScroll.Contents.ToArray())
            if (blocked!.Contains(card.Get<RemoteUserCreationButton>()?.Post?.VessaroUser?.UserId)) ContentScroll.RemoveContent(postId);
    }

    private void ShowNoInternet()
    {
        if (!isUnanswered || !IsActiveAndOn) return;
        isFailureTold = false;
        SetPlaceholders(PlaceholderIconType.NoInternet);
    }

    /// <summary>Continues loading as soon as the connection is back, without the user reopening the page.</summary>
    private void OnConnectionReturned(bool hasConnection)
    {
        if (!hasConnection || !isUnanswered || !IsActiveAndOn) return;
        SetPlaceholders(PlaceholderIconType.None);
        FetchContent();
    }

    private void OnFavoriteChanged(string postId) =>
        ContentScroll.GetContentAs<RemoteUserCreationButton>(postId)?.SetFavoriteBookmark(Favorites.IsContentFavorite(postId));

    private void RemoveFavorites()
    {
        foreach (var postId in ContentScroll.Contents.Keys.ToArray()) RemoveFavorite(postId);
    }

    private void LoadPictures()
    {
        var wanted = new List<UserCreationAndAvatarRequest>();
        foreach (var card in ContentScroll.Contents.Values)
        {
            if (card.Get<RemoteUserCreationButton>() is not { WantsImage: true, Post: { } post } tile) continue;
            tile.IsAsked = true;
            wanted.Add(new(post.VessaroPostId, post.ThumbnailUrl, post.VessaroUser?.UserId ?? ""));
        }
        if (wanted.Count > 0) SocialContentController?.RequestUserCreationsAndAvatars(wanted);
    }

    private void UpdateRemoteCreationsAndAvatars(IReadOnlyList<UserCreationAndAvatarResponse> responses, bool isSuccessful)
    {
        logger.Verbose($"Received {responses.Count} responses. Request successful: {isSuccessful}");
        // Every screen gets these responses, and shows only some of the posts.
        var (isMissing, asksAgain) = (false, false);
        foreach (var (order, (postId, image, avatar)) in responses.Index())
        {
            if (ContentScroll.GetContentAs<RemoteUserCreationButton>(postId) is not { } tile) continue;
            tile.IsAsked = false;
            if (image is not null && avatar is not null)
            {
                logger.Verbose(
                    $"GetContentAs with response.PostId: {postId}. response.UserCreationSprite: {image}, response.AvatarSprite: {avatar}");
                tile.SetImage(SharedCard.PhotoIn(image), order);
                tile.SetAvatar(avatar);
                (tile.WasShown, tile.IsAskedAgain) = (true, false);
                continue;
            }
            if (!tile.IsAskedAgain) // one lost answer says little
            {
                tile.IsAskedAgain = asksAgain = true;
                continue;
            }
            isMissing = true;
            if (!tile.WasShown) // otherwise it is asked for again when it next comes into sight
            {
                logger.Verbose(
                    $"Content with PostID {postId} had a null reference. Removing content. (AvatarSprite: {avatar}, "
                    + $"UserCreationSprite: {image}).");
                ContentScroll.RemoveContent(postId);
            }
        }
        if (isMissing && IsActiveAndOn) FindReason().Unawaited();
        if (asksAgain) LoadPictures();
    }

    /// <summary>
    /// The posts are fetched anew once a missing network is back. A picture that is missing alone is no reason to begin anew, in another
    /// order, while the child looks at the others.
    /// </summary>
    private async Task FindReason()
    {
        if (!await connection.CheckConnection()) HandleNoInternet();
    }
}
