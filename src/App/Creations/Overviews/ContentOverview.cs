using System.Collections;
using System.Globalization;
using App.AccountService;
using App.Atlases;
using App.Creations.Own;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.UI.Navigation.Screens;
using Engine.Objects;
using Engine.Time;

namespace App.Creations.Overviews;

/// <summary>
/// A screen with a list of creations. The list is kept while the screen is hidden, and is rebuilt only if it is empty or the parameters ask
/// for it.
/// </summary>
public abstract class ContentOverview : NavigationScreenGeneric<ScreenParameterContentOverview>
{
    private const double SecondsForPhotosInAFrame = 0.004;

    private ScreenParameterContentOverview parameterContentOverview = new(refreshContent: true);
    private Routine? loading;
    private LocalUserCreationButton? opened;

    [field: Designed] public ContentScroll ContentScroll { get; set; } = null!;

    protected AtlasManagementSystem AtlasManagementSystem { get; private set; } = null!;
    protected IImageService? ImageService { get; private set; }
    protected ISocialContentController? SocialContentController { get; private set; }

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem, IImageService? imageService,
        ISocialContentController? socialContentController)
    {
        (AtlasManagementSystem, ImageService, SocialContentController) = (atlasManagementSystem, imageService, socialContentController);
        ContentScroll.Setup(atlasManagementSystem);
    }

    /// <summary>The number of tiles, including empty ones, that fills a page.</summary>
    public static int GetPlaceholderCountToFillTheScreen(int wantedPlaceholderCount) => Math.Max(wantedPlaceholderCount + 8, 20) / 2 * 2;

    public override void OnTransitionInEnd()
    {
        opened?.UpdateSharedState().Unawaited(); // the creation may have been shared or moderated since
        opened = null;
        LoadPhotos(); // those of tiles that were placed before the page came into sight
        if (ShouldFetchContent()) FetchContent();
    }

    protected virtual bool ShouldFetchContent() => !ContentScroll.HasContent || parameterContentOverview.RefreshContent;
    protected virtual void FetchContent() { }

    protected override void SetSpecificParameters(ScreenParameterContentOverview? parameters)
    {
        parameterContentOverview = parameters ?? new(refreshContent: true);
        if (parameterContentOverview.RefreshContent) PrepareRefresh();
    }

    /// <summary>Clears the list before a refresh. Override it if most of the content stays the same.</summary>
    protected virtual void PrepareRefresh() => ClearContent(shouldResetPosition: true);

    protected override void Created() => ContentScroll.SightChanged += LoadPhotos;

    protected void ClearContent(bool shouldResetPosition) => ContentScroll.ClearContent(shouldResetPosition);

    protected void CreateLocalContent(IEnumerable<MoskInspirationContentData> contentDataList, Template toInstantiate)
    {
        foreach (var content in contentDataList)
        {
            var tile = ContentScroll.AddContent<LocalUserCreationButton>(content.GetUID().ToString(CultureInfo.InvariantCulture),
                toInstantiate);
            tile.Initialize(content, () =>
            {
                opened = tile;
                OnUserContentClicked(content, UiScreenType.LocalUserCreationContent);
            });
        }
        LoadPhotos();
    }

    protected void OnUserContentClicked(MoskInspirationContentData contentData, UiScreenType requestScreen) =>
        NavigationController.RequestChangeScreen(
            requestScreen, new ScreenParameterUserCreation
            {
                MoskInspirationContentData = contentData,
                ReturnScreenType = NavigationController.CurrentScreenType,
            });

    private void LoadPhotos()
    {
        if (IsActiveAndOn && loading is not { IsRunning: true }) loading = Run(LoadPhotosStepwise());
    }

    /// <summary>Reads photos from files, spread over several frames, so that a page with many of them does not freeze.</summary>
    private IEnumerator LoadPhotosStepwise()
    {
        yield return null;
        var (began, order) = (Clock.Running, 0);
        while (ContentScroll.Contents.Values.Select(static card => card.Get<LocalUserCreationButton>())
            .FirstOrDefault(static tile => tile is { WantsImage: true }) is { } tile)
        {
            if (ImageService?.FetchCreationSprite(tile.CreationId, thumbnail: true) is { } photo) tile.SetImage(photo, order);
            else tile.DoWithoutImage(order);
            order++;
            if (Clock.Running - began < SecondsForPhotosInAFrame) continue;
            yield return null;
            began = Clock.Running;
        }
    }
}
