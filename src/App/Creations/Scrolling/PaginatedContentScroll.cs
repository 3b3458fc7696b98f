using System.Numerics;
using App.Atlases;
using App.Creations.SocialContent;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Scrolling;

/// <summary>Requests further posts from the community when the user scrolls near the end. Its screen creates the cards.</summary>
public sealed class PaginatedContentScroll : ContentScroll
{
    private static readonly IMoskLogger logger = new MoskLogger<PaginatedContentScroll>();

    /// <summary>
    /// Ids of the posts that were answered since the list was cleared, including posts that no longer exist or were removed from the list.
    /// </summary>
    private readonly HashSet<string> covered = [];
    private string[] asked = [], later = [];
    private double lastFetch = double.MinValue;
    private bool isFetching, mayFetch;

    /// <summary>Whether posts may be missing in front of others that are shown. They are requested without scrolling.</summary>
    private bool fillsGaps;
    private IPaginatedScreen paginatedScreen = null!;
    private IFavouritePosts? socialContentController;

    /// <summary>Posts per page.</summary>
    [field: Designed] public int FetchAmount { get; set; } = 10;

    /// <summary>Seconds between an answer and the next request.</summary>
    [field: Designed] public float FetchCooldown { get; set; } = 1;
    [field: Designed] public float BeginFetchAtNormalizedPosition { get; set; } = 0.75f;

    /// <summary>Whether the screen has posts to request.</summary>
    public bool IsReady { get; set; }

    public void Setup(IFavouritePosts socialContentController, AtlasManagementSystem atlasManagementSystem,
        IPaginatedScreen paginatedScreen)
    {
        Setup(atlasManagementSystem);
        this.paginatedScreen = paginatedScreen;
        this.socialContentController?.OnFavouriteUserPostsUpdated -= OnFavouriteUserPostsUpdated;
        this.socialContentController = socialContentController;
        socialContentController.OnFavouriteUserPostsUpdated += OnFavouriteUserPostsUpdated;
    }

    /// <summary>Whether a post can belong to the last request's answer. Those from before the list was cleared do not.</summary>
    public bool HasAskedFor(string postId) => asked.Contains(postId) || later.Contains(postId);

    /// <summary>
    /// Requests all posts anew and keeps those that are shown. If only some were on the device, the others take their places between them.
    /// </summary>
    public void FetchAnew()
    {
        covered.Clear();
        fillsGaps = true;
        TryFetch();
    }

    /// <summary>Requests missing posts as soon as <see cref="FetchCooldown"/> has passed since the last answer.</summary>
    public void TryFetch()
    {
        mayFetch = true;
        EachFrame();
    }

    public override void ClearContent(bool resetPosition)
    {
        covered.Clear();
        asked = later = [];
        base.ClearContent(resetPosition);
    }

    protected override int PlaceOf(string id) =>
        paginatedScreen.GetIdsToFetch().TakeWhile(other => other != id).Count(Contents.ContainsKey);

    protected override void EachFrame()
    {
        if (!mayFetch || !IsReady || isFetching || Clock.RealNow - lastFetch < FetchCooldown) return;
        mayFetch = false;
        if (ScrollRect.Position.X > BeginFetchAtNormalizedPosition || fillsGaps || IsEndInSight) Fetch();
    }

    protected override void Enabled() => ScrollRect.Scrolled += OnScrolled;
    protected override void Disabled() => ScrollRect.Scrolled -= OnScrolled;
    protected override void Destroyed() => socialContentController?.OnFavouriteUserPostsUpdated -= OnFavouriteUserPostsUpdated;

    private void OnScrolled(Vector2 position) => TryFetch();

    /// <summary>Whether the visible part reaches beyond the last card.</summary>
    private bool IsEndInSight
    {
        get
        {
            if (ScrollRect.Hidden.X <= 0 || !HasContent) return true;
            var (last, window) = (Contents.Values.Last().Rect, ScrollRect.Viewport.Rect);
            return window.PointToLocal(last.PointToWorld(new(last.Max, 0))).X <= window.Max.X;
        }
    }

    private void Fetch()
    {
        var open = paginatedScreen.GetIdsToFetch().Where(id => !covered.Contains(id)).ToArray();
        var page = Page.CalculatePage(covered.Count, covered.Count + open.Length, FetchAmount);
        (asked, later, fillsGaps) = (open[..page.Take], open[page.Take..], false);
        if (asked.Length == 0)
        {
            logger.Verbose("Nothing more to fetch.");
            lastFetch = Clock.RealNow;
            return;
        }
        isFetching = true;
        logger.Debug($"Paginated fetch. Skip: {page.Skip}, Take: {page.Take} (Page: {page.CurrentPage}).");
        socialContentController!.RequestFavouriteUserPosts(asked, later);
    }

    private void OnFavouriteUserPostsUpdated(IReadOnlyList<MoskInspirationContentData>? posts, bool success)
    {
        lastFetch = Clock.RealNow;
        isFetching = false;
        // Without a network only stored ones come, and the others stay open.
        string[] answered = success ? asked : [.. posts?.Select(static post => post.VessaroPostId).Where(HasAskedFor) ?? []];
        covered.UnionWith(answered);
        mayFetch |= answered.Length > 0;
        fillsGaps |= success && paginatedScreen.GetIdsToFetch().SkipWhile(covered.Contains).Any(Contents.ContainsKey);
    }
}
