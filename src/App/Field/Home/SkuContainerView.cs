using System.Collections;
using App.Audio;
using App.Data;
using App.Data.UserData;
using App.Field.Biomes;
using App.Field.Catalogue;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.ScrollViews;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Field.Home;

/// <summary>
/// The row of biomes with the sets that the child owns. While the field is visible, the differences between the row and the
/// collection are determined again after each animation and shown one after the other. When the field is left, the row is
/// updated to the collection at once.
/// </summary>
public sealed partial class SkuContainerView : Component
{
    private static readonly IMoskLogger logger = new MoskLogger<SkuContainerView>();

    private readonly List<Sku> tiles = [];
    private readonly List<SkuGroupController> groups = [];
    private Pool<Sku> pool = null!;
    private CollectionRoom collection = null!;
    private TrainingRoom training = null!;
    private ContentIndex contents = null!;
    private BiomeRoom biomes = null!;
    private INavigationController navigationController = null!;
    private SkuConstructionSite? constructionSite;
    private bool isFieldOpenOrOpening;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public AutoScroller AutoScroller { get; set; } = null!;
    [field: Designed] public SkuHighlighterHandController Hand { get; set; } = null!;
    [field: Designed] public SkuAnimatorUnbox Unboxing { get; set; } = null!;
    [field: Designed] public OpenSkuCatalogueButtonController CatalogueButton { get; set; } = null!;

    /// <summary>Raised when the last set has been removed and the button to the catalogue is back in the construction site.</summary>
    public event Action? OnEmptied;

    public IReadOnlyList<Sku> Tiles => tiles;
    public IReadOnlyList<SkuGroupController> Groups => groups;
    public bool IsEmpty => constructionSite is not null;

    private SceneObject Strip => ScrollRect.Content!;

    public void InjectDependencies(CollectionRoom collection, TrainingRoom training, BiomeRoom biomes, ContentIndex contents,
        INavigationController navigationController)
    {
        (this.collection, this.training, this.biomes, this.contents) = (collection, training, biomes, contents);
        this.navigationController = navigationController;
    }

    protected override void Created()
    {
        pool = new("Field SKUs", first: 10);
        FieldAnimationCheckersProvider.SetUp(() => constructionSite is { IsLeaving: true }, () => CatalogueButton.IsFlyInPlaying,
            () => Hand.Object.ActiveInScene || changes is { IsRunning: true });
        collection.OnSkuAddedToDigitalCollection += OnCollectionChanged;
        collection.OnSkuRemovedFromDigitalCollection += OnCollectionChanged;
        collection.OnSkuUnboxed += OnCollectionChanged;
        training.OnExerciseCompleted += UpdateProgress;
        Own(NavigationEventBus.OnSyncSucceeded.Subscribe(OnSyncSucceeded));
        Own(NavigationEventBus.OnResetProgress.Subscribe(InitializeSkusOnField));
        Own(NavigationEventBus.OnOwnerChanged.Subscribe(InitializeSkusOnField));
        Own(NavigationEventBus.OnScreenChanging.Subscribe(OnScreenChanging));
        Own(NavigationEventBus.OnSkuHighlightRequest.Subscribe(OnSkuHighlightRequested));
        InitializeSkusOnField();
    }

    protected override void Destroyed()
    {
        collection.OnSkuAddedToDigitalCollection -= OnCollectionChanged;
        collection.OnSkuRemovedFromDigitalCollection -= OnCollectionChanged;
        collection.OnSkuUnboxed -= OnCollectionChanged;
        training.OnExerciseCompleted -= UpdateProgress;
    }

    protected override void Enabled()
    {
        SizeChanged();
        RefreshEdges(); // sets that were replaced out of sight could not be laid out yet
        ShowChanges();
    }

    protected override void Disabled() => ResolveIncompleteChanges();

    protected override void SizeChanged() => Strip.Get<SizeHints>()!.MinWidth = Rect.Width;

    /// <summary>Creates the whole row at once.</summary>
    public void InitializeSkusOnField()
    {
        StopChanges();
        Hand.Hide();
        var placeOfNewBiomes = groups.Count == 0 ? -1 : int.MaxValue;
        foreach (var tile in tiles) pool.Return(tile);
        tiles.Clear();
        foreach (var group in groups.ToArray()) DestroySkuGroup(group);
        var owned = GetContentDataForSkusInCollection();
        foreach (var set in SortSkusByBiome(owned, placeOfNewBiomes)) InstantiateSku(set);
        if (owned.Count == 0) InitializeConstructionSite();
        KeepBiomes();
        RefreshEdges();
    }

    /// <summary>Sets the size of the row, so that it can be drawn before it is shown.</summary>
    public void PlaceLand()
    {
        foreach (var group in groups)
        {
            group.Background.UpdateOffset();
            group.Foreground.UpdateOffset();
        }
    }

    /// <summary>Returns the sets that belong on the field. Collectibles are represented by their bundle.</summary>
    private List<MoskContentData> GetContentDataForSkusInCollection()
    {
        var owned = contents.All.Values.Where(set =>
            !set.IsHidden && collection.IsInDigitalCollection(set.ContentIdentifier)).ToList();
        return [.. owned.Select(set => set.IsIdentifierBaseSku
            ? set
            : contents.FindFirst(set.SkuNumber) ?? set).DistinctBy(set => set.SkuNumber)];
    }

    /// <summary>
    /// Sorts the biomes by the time at which they were added, the newest at the right, and the sets likewise within each
    /// biome. A biome without a time comes first in a row that is created for the first time, and last in one that the child knows.
    /// </summary>
    private IEnumerable<MoskContentData> SortSkusByBiome(List<MoskContentData> sets, int placeOfNewBiomes)
    {
        var order = biomes.GetBiomeStates().OrderBy(state => state.AddedTimestamp).Select(state => state.BiomeType).ToList();
        return sets.OrderBy(set => order.IndexOf(set.BiomeType) is var place and >= 0 ? place : placeOfNewBiomes).ThenBy(AddedTime);
    }

    /// <summary>Sets that were added in the same second keep the order of the content.</summary>
    private DateTime? AddedTime(MoskContentData set) =>
        DateTimeUtility.FloorDateTimeToSecond(collection.GetAddedToDigitalCollectionTime(set.ContentIdentifier));

    private Sku InstantiateSku(MoskContentData set)
    {
        var group = groups.Find(group => group.BiomeType == set.BiomeType) ?? InstantiateNewSkuGroupForBiomeType(set.BiomeType);
        var tile = pool.Take();
        tiles.Add(tile);
        tile.Object.MoveUnder(group.Object);
        tile.Show(set, collection, training, Open);
        // A set that was removed while its tile was about to come must not come back.
        if (!collection.IsInDigitalCollection(set.ContentIdentifier) && GetContentDataForSkusInCollection().Contains(set))
            AddMissingSkuToDigitalCollection(set);
        return tile;
    }

    /// <summary>Adds the bundle of a collectible that was stored without it: only what is in the collection can be removed.</summary>
    private void AddMissingSkuToDigitalCollection(MoskContentData set)
    {
        logger.Info($"Adding SKU: {set} to Digital Collection as it's already on the field, but not found in the Digital Collection.");
        collection.AddToDigitalCollection(set.ContentIdentifier);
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

    /// <summary>Saves which biomes are on the field; existing ones keep the time at which they were added.</summary>
    private void KeepBiomes()
    {
        var kept = biomes.GetBiomeStates().Select(state => state.BiomeType).ToList();
        foreach (var gone in kept.Where(biome => groups.TrueForAll(group => group.BiomeType != biome))) biomes.RemoveBiomeType(gone);
        foreach (var group in groups.Where(group => !kept.Contains(group.BiomeType))) biomes.AddBiomeType(group.BiomeType);
    }

    /// <summary>Updates the row's layout after biomes were added or removed.</summary>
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

    /// <summary>Shows sets that another device has added. More than a few new sets are shown all at once.</summary>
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

    /// <summary>Updates all sets, because one may have been put back into its box or the language may have changed.</summary>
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
        navigationController.RequestChangeScreen(UiScreenType.SetCatalogScreen, TransitionConfigType.None,
            TransitionConfigType.SlideInFromBottom);

    /// <summary>Hides the hand after the child has tapped its target; the field may be covered by then.</summary>
    private IEnumerator HideHand()
    {
        yield return Wait.Seconds(1);
        if (this.Exists()) Hand.Hide();
    }

    private void Open(Sku tile)
    {
        FeedbackEventBus.ButtonPressed.Publish();
        // The set may have been removed on another device, and opening its page would add it again.
        if (!GetContentDataForSkusInCollection().Exists(set => set.SkuNumber == tile.Identifier))
        {
            ShowChanges();
            return;
        }
        Routine.Start(HideHand());
        if (tile.ContentData.IsCollectibleBundle)
            navigationController.RequestChangeScreen(UiScreenType.SetCatalogBundleScreen, TransitionConfigType.None,
                TransitionConfigType.Stay, new ScreenParameterSetCatalogBundle(tile.ContentData.ContentIdentifier));
        else navigationController.RequestChangeScreen(UiScreenType.TrainingGroup, TransitionConfigType.None,
            TransitionConfigType.TrainingGroupIn,
            new ScreenParameterTrainingGroup
            {
                ContentId = new ContentIdMosk(tile.ContentData.GetUID()),
                ReturnScreenType = UiScreenType.FieldUi,
            });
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
        return root.Add<SkuContainerView>(field =>
        {
            field.ScrollRect = view;
            field.AutoScroller = scroller;
            field.Hand = hand;
            field.Unboxing = unboxing;
        });
    }
}
