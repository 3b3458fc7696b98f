using System.Collections;
using System.Numerics;
using App.Atlases;
using App.SocialContent;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.UI.ScrollViews;

/// <summary>Asks the community for more posts as the user comes near the end. Its screen makes cards of them.</summary>
public sealed class PaginatedContentScroll : ContentScroll
{
    private static readonly IMoskLogger logger = new MoskLogger<PaginatedContentScroll>();

    private int fillIn;
    private Page page;
    private DateTime lastFetch;
    private bool isFetching;
    private IPaginatedScreen paginatedScreen = null!;
    private IFavouritePosts? socialContentController;

    /// <summary>Posts a page.</summary>
    [field: Designed] public int FetchAmount { get; set; } = 10;

    /// <summary>Seconds from one answer to the next request.</summary>
    [field: Designed] public float FetchCooldown { get; set; } = 1;
    [field: Designed] public float BeginFetchAtNormalizedPosition { get; set; } = 0.75f;

    /// <summary>Its screen has something to ask for.</summary>
    public bool IsReady { get; set; }

    public void Setup(IFavouritePosts socialContentController, AtlasManagementSystem atlasManagementSystem, IPaginatedScreen paginatedScreen)
    {
        Setup(atlasManagementSystem);
        this.paginatedScreen = paginatedScreen;
        this.socialContentController?.OnFavouriteUserPostsUpdated -= OnFavouriteUserPostsUpdated;
        this.socialContentController = socialContentController;
        socialContentController.OnFavouriteUserPostsUpdated += OnFavouriteUserPostsUpdated;
    }

    public void TryFetch()
    {
        if (ShouldFetch()) Fetch();
    }

    public override void ClearContent(bool resetPosition)
    {
        fillIn = 0;
        base.ClearContent(resetPosition);
    }

    protected override void Enabled() => ScrollRect.Scrolled += OnScrolled;
    protected override void Disabled() => ScrollRect.Scrolled -= OnScrolled;
    protected override void Destroyed() => socialContentController?.OnFavouriteUserPostsUpdated -= OnFavouriteUserPostsUpdated;

    private void OnScrolled(Vector2 position) => TryFetch();

    private bool ShouldFetch() => IsReady && !isFetching && (Clock.UtcNow - lastFetch).TotalSeconds >= FetchCooldown
        && (ScrollRect.Position.X > BeginFetchAtNormalizedPosition || !HasContent || IsEndInSight);

    /// <summary>All cards fit, so that nobody could scroll to the next page.</summary>
    private bool IsEndInSight => ScrollRect.Hidden.X <= 0;

    private void Fetch()
    {
        var all = paginatedScreen.GetIdsToFetch();
        page = Page.CalculatePage(ContentCount + fillIn, all.Count, FetchAmount);
        var ids = all.Skip(page.Skip).Take(page.Take).ToArray();
        if (ids.Length == 0)
        {
            logger.Verbose("Nothing more to fetch.");
            lastFetch = Clock.UtcNow;
            return;
        }
        isFetching = true;
        logger.Debug($"Paginated fetch. Skip: {page.Skip}, Take: {page.Take} (Page: {page.CurrentPage}).");
        socialContentController!.RequestFavouriteUserPosts(ids);
    }

    private void OnFavouriteUserPostsUpdated(IReadOnlyList<MoskInspirationContentData>? posts, bool success)
    {
        lastFetch = Clock.UtcNow;
        isFetching = false;
        // Posts that are gone count as seen, or the next page would begin with them again.
        if (success) fillIn += page.Take - (posts?.Count ?? 0);
        if (success && IsActiveAndOn) Run(TryFetchLater());
    }

    private IEnumerator TryFetchLater()
    {
        yield return Wait.RealSeconds(FetchCooldown);
        if (IsEndInSight) TryFetch();
    }
}
