using System.Globalization;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data.UserData;
using App.UI.Navigation;
using App.Utility;
using Engine.Controls;
using Engine.Objects;

namespace App.Creations.Overviews;

/// <summary>The posts that the child has bookmarked, the latest first, loaded page by page.</summary>
public sealed class NavigationScreenFavoritedUserCreationsOverview : RemoteContentOverview, IPaginatedScreen
{
    /// <summary>Whether the last answer did not come, which is told once. Only posts that are on the device are shown then.</summary>
    private bool isIncomplete;

    [field: Designed] public Button CloseButton { get; set; } = null!;

    private PaginatedContentScroll Pages => (PaginatedContentScroll)ContentScroll;

    public IReadOnlyList<string> GetIdsToFetch() =>
        [.. Favorites.GetFavorites().OrderByDescending(ConvertTime).Select(static favorite => favorite.GetIdentifier())];

    public override void Return() => Return(TransitionConfigType.Default, TransitionConfigType.Default,
        new ScreenParameterContentOverview(refreshContent: false));

    public override void OnTransitionInStart()
    {
        ShowPlaces();
        if (NavigationController.EnteredFromScreenType != UiScreenType.RemoteUserCreationContent) ContentScroll.ResetPosition();
    }

    public override void OnTransitionInEnd()
    {
        Pages.IsReady = true;
        base.OnTransitionInEnd();
    }

    public override void OnTransitionOutEnd() => Pages.IsReady = false;

    protected override void FetchContent()
    {
        isIncomplete = false;
        Pages.FetchAnew();
    }

    protected override void SetSpecificParameters(ScreenParameterContentOverview? parameters)
    {
        base.SetSpecificParameters(parameters);
        foreach (var postId in ContentScroll.Contents.Keys.ToArray())
            if (!Favorites.IsContentFavorite(postId)) ContentScroll.RemoveContent(postId);
    }

    /// <summary>A post that is open in front of this page may become a favourite again before the child comes back.</summary>
    protected override void RemoveFavorite(string postId)
    {
        if (IsActiveAndOn) ContentScroll.RemoveContent(postId);
    }

    protected override void Created()
    {
        base.Created();
        CloseButton.OnClick(Return);
        if (SocialContentController is not null) Pages.Setup(SocialContentController, AtlasManagementSystem, this);
    }

    protected override void Enabled() => SocialContentController?.OnFavouriteUserPostsUpdated += PlaceContent;
    protected override void Disabled() => SocialContentController?.OnFavouriteUserPostsUpdated -= PlaceContent;

    private void PlaceContent(IReadOnlyList<MoskInspirationContentData>? content, bool isSuccessful)
    {
        if (content is not null) CreateRemoteContent(content.Where(post =>
            Pages.HasAskedFor(post.VessaroPostId) && Favorites.IsContentFavorite(post.VessaroPostId)));
        (var isTold, isIncomplete) = (isIncomplete, !isSuccessful);
        if (isSuccessful) ShowPlaces();
        else if (!isTold) HandleNoInternet();
    }

    /// <summary>
    /// Shows no more empty tiles than the next page will fill, so that the child does not scroll through hundreds of them.
    /// </summary>
    private void ShowPlaces() => SetPlaceholders(
        GetPlaceholderCountToFillTheScreen(Math.Min(Favorites.GetFavorites().Count, ContentScroll.ContentCount + Pages.FetchAmount)),
        PlaceholderIconType.Favorites);

    private static DateTime ConvertTime(FavoriteState favorite) =>
        DateTime.TryParse(favorite.GetCreationTime(), CultureInfo.InvariantCulture, DateTimeStyles.None, out var time)
            ? time
            : DateTime.MinValue;
}

[Template("Screens/FavoritedUserCreationContent", Label = NavigationView.ScreenTemplateLabel)]
internal static class FavoritedUserCreationsOverviewTemplate
{
    internal static NavigationScreenFavoritedUserCreationsOverview Make()
    {
        var (root, view, close) = OverviewBuilding.New(UiScreenType.FavoritedUserCreationContent, "MOSK_UI/Favorites");
        return root.Add<NavigationScreenFavoritedUserCreationsOverview>(screen =>
        {
            screen.SetPlace(UiScreenType.FavoritedUserCreationContent, "inspiration_favorites");
            screen.ContentScroll = OverviewBuilding.PutTiles<PaginatedContentScroll>(view);
            (screen.RemoteUserCreationButton, screen.CloseButton) = (Templates.Find(nameof(PostTemplate))!, close);
        });
    }
}
