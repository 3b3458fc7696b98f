using System.Collections;
using App.Audio;
using App.Data;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens.MainMap;
using App.UI.ScrollViews;
using Engine;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Field;

/// <summary>
/// The row of biomes with the sets that the child owns. What differs between the row and the collection is looked up anew
/// each time and shown as one motion after the other while the field can be seen; when it is left, the row becomes the
/// collection at once.
/// </summary>
public sealed partial class SkuContainerView : Component
{
    private static readonly IMoskLogger logger = new MoskLogger<SkuContainerView>();

    private readonly List<Sku> tiles = [];
    private readonly List<SkuGroupController> groups = [];
    private Pool<Sku> pool = null!;
    private IDataManager dataManager = null!;
    private INavigationController navigationController = null!;
    private SkuConstructionSite? constructionSite;
    private bool isFieldOpenOrOpening;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public AutoScroller AutoScroller { get; set; } = null!;
    [field: Designed] public SkuHighlighterHandController Hand { get; set; } = null!;
    [field: Designed] public SkuAnimatorUnbox Unboxing { get; set; } = null!;
    [field: Designed] public OpenSkuCatalogueButtonController CatalogueButton { get; set; } = null!;

    /// <summary>The last set has gone, and the way to the catalogue stands in the building site again.</summary>
    public event Action? OnEmptied;

    public IReadOnlyList<Sku> Tiles => tiles;
    public IReadOnlyList<SkuGroupController> Groups => groups;
    public bool IsEmpty => constructionSite is not null;

    private SceneObject Strip => ScrollRect.Content!;

    public void InjectDependencies(IDataManager dataManager, INavigationController navigationController) =>
        (this.dataManager, this.navigationController) = (dataManager, navigationController);

    protected override void Created()
    {
        pool = new("Field SKUs", first: 10);
        FieldAnimationCheckersProvider.SetUp(() => constructionSite is { IsLeaving: true }, () => CatalogueButton.IsFlyInPlaying, () => Hand.Object.ActiveInScene);
        dataManager.OnSkuAddedToDigitalCollection += OnCollectionChanged;
        dataManager.OnSkuRemovedFromDigitalCollection += OnCollectionChanged;
        dataManager.OnSkuUnboxed += OnCollectionChanged;
        dataManager.OnExerciseCompleted += UpdateProgress;
        Own(NavigationEventBus.OnSyncSucceeded.Subscribe(OnSyncSucceeded));
        Own(NavigationEventBus.OnResetProgress.Subscribe(InitializeSkusOnField));
        Own(NavigationEventBus.OnScreenChanging.Subscribe(OnScreenChanging));
        Own(NavigationEventBus.OnSkuHighlightRequest.Subscribe(OnSkuHighlightRequested));
        InitializeSkusOnField();
    }

    protected override void Destroyed()
    {
        dataManager.OnSkuAddedToDigitalCollection -= OnCollectionChanged;
        dataManager.OnSkuRemovedFromDigitalCollection -= OnCollectionChanged;
        dataManager.OnSkuUnboxed -= OnCollectionChanged;
        dataManager.OnExerciseCompleted -= UpdateProgress;
    }

    protected override void Enabled()
    {
        SizeChanged();
        ShowChanges();
    }

    protected override void Disabled() => ResolveIncompleteChanges();

    protected override void SizeChanged() => Strip.Get<SizeHints>()!.MinWidth = Rect.Width;

    /// <summary>Builds the whole row at once.</summary>
    public void InitializeSkusOnField()
    {
        StopChanges();
        Hand.Hide();
        foreach (var tile in tiles) pool.Return(tile);
        tiles.Clear();
        foreach (var group in groups.ToArray()) DestroySkuGroup(group);
        var owned = GetContentDataForSkusInCollection();
        foreach (var set in SortSkusByBiome(owned)) InstantiateSku(set);
        if (owned.Count == 0) InitializeConstructionSite();
        KeepBiomes();
        RefreshEdges();
    }

    /// <summary>Gives the land its size, so that it can be painted before it is shown.</summary>
    public void PlaceLand()
    {
        foreach (var group in groups)
        {
            group.Background.UpdateOffset();
            group.Foreground.UpdateOffset();
        }
    }

    /// <summary>The sets that belong on the field. A collectible stands for its series.</summary>
    private List<MoskContentData> GetContentDataForSkusInCollection()
    {
        var owned = dataManager.GetMoskContentData().Values.Where(set => !set.IsHidden && dataManager.IsInDigitalCollection(set.ContentIdentifier)).ToList();
        return [.. owned.Select(set => set.IsIdentifierBaseSku ? set : dataManager.GetMoskContentDataForCollectibleSeries(set.SkuNumber) ?? set).DistinctBy(set => set.SkuNumber)];
    }

    /// <summary>Biomes stand in the order in which they came, a new one at the right; within each the sets do.</summary>
    private IEnumerable<MoskContentData> SortSkusByBiome(List<MoskContentData> sets)
    {
        var biomes = dataManager.GetActiveBiomeStates().OrderBy(state => state.AddedTimestamp).Select(state => state.BiomeType).ToList();
        return sets.OrderBy(set => biomes.IndexOf(set.BiomeType) is var place and >= 0 ? place : int.MaxValue).ThenBy(AddedTime);
    }

    private DateTime? AddedTime(MoskContentData set) => dataManager.GetAddedToDigitalCollectionTime(set.ContentIdentifier);

    private Sku InstantiateSku(MoskContentData set)
    {
        var group = groups.Find(group => group.BiomeType == set.BiomeType) ?? InstantiateNewSkuGroupForBiomeType(set.BiomeType);
        var tile = pool.Take();
        tiles.Add(tile);
        tile.Object.MoveUnder(group.Object);
        tile.Show(set, dataManager, Open);
        return tile;
    }

    private SkuGroupController InstantiateNewSkuGroupForBiomeType(BiomeType biomeType)
    {
        var group = Templates.Copy<SkuGroupController>(Strip);
        group.SetBiomeType(biomeType, ScrollRect.Viewport.Rect);
        groups.Add(group);
        return group;
    }

    private void DestroySkuGroup(SkuGroupController group)
    {
        groups.Remove(group);
        if (constructionSite is not null && constructionSite.Object.IsUnder(group.Object)) constructionSite = null;
        group.Object.Active = false;
        group.Object.Destroy();
    }

    private void InitializeConstructionSite()
    {
        var group = InstantiateNewSkuGroupForBiomeType(BiomeType.Grass);
        constructionSite = Templates.Copy<SkuConstructionSite>(group.Object);
        constructionSite.Get<Button>()!.SetClick(OpenSetCatalogScreen);
        Hand.PointAt(constructionSite.AddButton);
    }

    /// <summary>Writes down which biomes there are; each keeps the time at which it came.</summary>
    private void KeepBiomes()
    {
        var kept = dataManager.GetActiveBiomeStates().Select(state => state.BiomeType).ToList();
        foreach (var gone in kept.Where(biome => groups.TrueForAll(group => group.BiomeType != biome))) dataManager.RemoveBiomeType(gone);
        foreach (var group in groups.Where(group => !kept.Contains(group.BiomeType))) dataManager.AddBiomeType(group.BiomeType);
    }

    /// <summary>Biomes have come or gone: the row is in order again when this returns.</summary>
    private void RefreshEdges()
    {
        for (var i = 0; i < groups.Count; i++) groups[i].RefreshEdges(isFirst: i == 0, isLast: i == groups.Count - 1);
        Strip.Rect.LayoutNow();
        foreach (var layer in Strip.AllBelow<ParallaxController>()) layer.UpdateOffset();
    }

    private void UpdateProgress()
    {
        foreach (var tile in tiles) tile.UpdateProgress();
    }

    /// <summary>Another device may have built on. A collection that is new here comes all at once.</summary>
    private void OnSyncSucceeded()
    {
        const int fewEnoughToWatch = 2;
        UpdateProgress();
        if (GetContentDataForSkusInCollection().Count(set => !tiles.Exists(tile => tile.Identifier == set.SkuNumber)) > fewEnoughToWatch)
        {
            InitializeSkusOnField();
            if (!isFieldOpenOrOpening) return;
            HideSets();
            Introduce();
        }
        else ShowChanges();
    }

    /// <summary>A set may have been put back into its box since, and the language may be another.</summary>
    private void OnFieldUiOpening()
    {
        foreach (var tile in tiles)
        {
            tile.PrepareAssets();
            tile.Stand();
        }
    }

    private void OnScreenChanging(UiScreenType screen)
    {
        isFieldOpenOrOpening = screen == UiScreenType.FieldUi;
        if (isFieldOpenOrOpening && !isToBeIntroduced && changes is not { IsRunning: true }) OnFieldUiOpening();
        if (screen == UiScreenType.SetCatalogBundleScreen) NavigationEventBus.OnShowSkuContainer.Publish(false);
        ShowChanges();
    }

    public void OpenSetCatalogScreen() =>
        navigationController.RequestChangeScreen(UiScreenType.SetCatalogScreen, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom, deactivateOriginScreen: false);

    /// <summary>The child has found it; the field may be covered by then.</summary>
    private IEnumerator HideHand()
    {
        yield return Wait.Seconds(1);
        if (this.Exists()) Hand.Hide();
    }

    private void Open(Sku tile)
    {
        FeedbackEventBus.ButtonPressed.Publish();
        // Another device may have removed it, and its page would add it again.
        if (!GetContentDataForSkusInCollection().Exists(set => set.SkuNumber == tile.Identifier))
        {
            ShowChanges();
            return;
        }
        Routine.Start(HideHand());
        if (tile.ContentData.IsCollectibleBundle)
            navigationController.RequestChangeScreen(UiScreenType.SetCatalogBundleScreen, TransitionConfigType.None, TransitionConfigType.PopupIn,
                new ScreenParameterSetCatalogBundle(tile.ContentData.ContentIdentifier), usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
        else navigationController.RequestChangeScreen(UiScreenType.TrainingGroup, TransitionConfigType.None, TransitionConfigType.TrainingGroupIn,
            new ScreenParameterTrainingGroup { ContentId = new ContentIdMosk(tile.ContentData.GetUID()), ReturnScreenType = UiScreenType.FieldUi },
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }
}

[Template]
internal static class SkuContainerTemplate
{
    internal static SkuContainerView Make()
    {
        var view = SceneObject.NewUi("Field").PutScrollView("View", sideways: true);
        var root = view.Object.Parent!;
        root.Rect.Fill();
        view.Rect.Fill();
        view.Content!.Get<Row>()!.StretchesHeight = true;
        view.Content.Add<SizeHints>();
        var scroller = root.Add<AutoScroller>(scroller => scroller.ScrollRect = view);
        var unboxing = Templates.Copy<SkuAnimatorUnbox>(view.Content);
        var hand = Templates.Copy<SkuHighlighterHandController>(view.Content);
        return root.Add<SkuContainerView>(field => (field.ScrollRect, field.AutoScroller, field.Hand, field.Unboxing) = (view, scroller, hand, unboxing));
    }
}
