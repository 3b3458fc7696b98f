using System.Globalization;
using System.Numerics;
using App.Atlases;
using App.Data;
using App.Data.UserData;
using App.Field.Training.Footer;
using App.Sets;
using App.UI;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Tweeners;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Catalogue;

/// <summary>Opens the page of a bundle.</summary>
public sealed class ScreenParameterSetCatalogBundle(string contentId) : ScreenParameter
{
    public string ContentId { get; } = contentId;
}

/// <summary>The collectibles of a bundle as cards, over the home field. Each has its own page.</summary>
public sealed class NavigationScreenSetCatalogBundle : NavigationScreenGeneric<ScreenParameterSetCatalogBundle>
{
    /// <summary>In seconds. The child sees the field darken first.</summary>
    private const float PanelDelay = 0.5f, ButtonDelay = 1;

    /// <summary>Background colours of the cards, used in turn.</summary>
    private static readonly Color[] grounds = [.. new[] { "F1F6E1", "FCE5EE", "E9DFF9", "E3F2FB", "FFF3DB", "DDF2E2" }.Select(Color.Hex)];

    private readonly List<CatalogCardView> cardViews = [];
    private ScreenParameterSetCatalogBundle? screenParameters;
    private MoskContentData? moskContentData;
    private ContentIndex contents = null!;
    private CollectionRoom collection = null!;
    private SetRemoval removal = null!;

    [field: Designed] public SceneObject GridRoot { get; set; } = null!;
    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public TrainingFooterView FooterView { get; set; } = null!;
    [field: Designed] public Button ContentManagerButton { get; set; } = null!;
    [field: Designed] public ContentManager ContentManager { get; set; } = null!;

    /// <summary>Slides the panel with the cards in and out; the screen itself does not move.</summary>
    [field: Designed] public LocalPositionTweener ContentTweener { get; set; } = null!;

    /// <summary>Slide in the buttons that are visible only while the page is in front.</summary>
    [field: Designed] public LocalPositionTweener[] ButtonTweeners { get; set; } = [];

    public IReadOnlyList<CatalogCardView> CardViews => cardViews;

    public void InjectDependencies(ContentIndex contents, CollectionRoom collection, SetRemoval removal) =>
        (this.contents, this.collection, this.removal) = (contents, collection, removal);

    public override string GetNavigationAnalyticsEvent() =>
        moskContentData is null ? NavigationAnalyticsEvent + "_N/A" : $"{moskContentData.ContentIdentifier}_{NavigationAnalyticsEvent}";

    public override void Return()
    {
        if (ContentTweener.IsTweening) return; // still on its way
        NavigationEventBus.OnShowSkuContainer.Publish(true);
        Return(TransitionConfigType.Stay, TransitionConfigType.None);
    }

    /// <summary>Waits until the pictures are loaded.</summary>
    public override Task PrepareScreenAsync() => Frames.Until(() => cardViews.TrueForAll(static card => card.IsReady));

    /// <summary>Waits until the panel has left.</summary>
    public override Task CleanUpScreenAsync() => Frames.Until(() => !ContentTweener.IsTweening);

    public override void OnTransitionInStart()
    {
        var isOpening = ContentTweener.IsOut;
        foreach (var tweener in ButtonTweeners)
            if (tweener.Object.Active) tweener.TweenIn(isOpening ? ButtonDelay : 0);
        if (isOpening) ContentTweener.TweenIn(PanelDelay);
    }

    public override void OnTransitionOutStart()
    {
        foreach (var tweener in ButtonTweeners)
            if (tweener.Object.Active) tweener.TweenOut(setInactiveWhenOut: false);
    }

    public override void OnCleanUp()
    {
        ContentTweener.SetOutPosition();
        foreach (var card in cardViews) card.Object.Destroy();
        cardViews.Clear();
        screenParameters = null; // rebuilds the cards at the next opening
    }

    protected override void Created()
    {
        ContentManagerButton.Clicked += ContentManager.Open;
        FooterView.OnFooterEmpty += () => ContentManager.CloseForGood(ContentManagerButton);
        ContentTweener.SetOutPosition();
        Own(NavigationEventBus.OnShowSkuContainer.Subscribe(OnShowSkuContainer));
    }

    protected override void Enabled()
    {
        foreach (var tweener in ButtonTweeners) tweener.SetOutPosition();
        ContentManager.CloseImmediate();
    }

    protected override void Disabled() => ContentManager.CloseImmediate();

    protected override void SetSpecificParameters(ScreenParameterSetCatalogBundle? parameters)
    {
        if (parameters is not null && parameters != screenParameters)
        {
            OnCleanUp();
            screenParameters = parameters;
            moskContentData = contents.FindLast(parameters.ContentId);
            UpdateBundle(parameters.ContentId);
        }
        else foreach (var card in cardViews) card.RefreshIcons();
        if (moskContentData is not { } bundle) return;
        var box = AtlasManagementSystem.PictureOf(bundle.ContentIdentifier + "_Box");
        FooterView.PopulateFooter(bundle, box, collection.IsInDigitalCollection(bundle.ContentIdentifier), ScreenType,
            () => removal.Ask(bundle, box, ScreenType));
        ContentManagerButton.Object.Active = FooterView.Object.Active;
    }

    private void OnShowSkuContainer(bool isFieldShown)
    {
        if (isFieldShown && !ContentTweener.IsOut) ContentTweener.TweenOut(setInactiveWhenOut: false);
    }

    private void UpdateBundle(string contentId)
    {
        foreach (var collectible in contents.CollectiblesOf(contentId).Values.OrderBy(NumberInBundle))
        {
            var card = Templates.Copy<CatalogCardView>(GridRoot);
            card.Rect.ExtraSize = GridRoot.Get<Grid>()!.Cell; // the picture is drawn for that size before the page is laid out
            card.ShowCollectible(collectible, grounds[cardViews.Count % grounds.Length],
                () => NavigateToTrainingGroup(collectible.GetUID()));
            cardViews.Add(card);
        }
        ScrollRect.Position = Vector2.UnitY;
    }

    private static int NumberInBundle(MoskContentData collectible) =>
        int.TryParse(collectible.ContentIdentifier[(collectible.ContentIdentifier.IndexOf('_') + 1)..], CultureInfo.InvariantCulture,
            out var number) ? number : int.MaxValue;

    private void NavigateToTrainingGroup(int uid) => NavigationController.RequestChangeScreen(UiScreenType.TrainingGroup,
        TransitionConfigType.None, TransitionConfigType.TrainingGroupIn,
        new ScreenParameterTrainingGroup { ContentId = new ContentIdMosk(uid), ReturnScreenType = ScreenType });
}

[Template("Screens/SetCatalogBundleScreen", Label = NavigationView.ScreenTemplateLabel)]
internal static class SetCatalogBundleTemplate
{
    private const int Columns = 3;

    internal static NavigationScreenSetCatalogBundle Make()
    {
        var root = ScreenBuilding.New("SetCatalogBundle", "");
        root.Get<Shape>()!.Tint = Color.Clear; // the field behind is already dimmed
        var (edge, side, inset, space) = Device.IsTablet ? (24, 104, 24, 17) : (12, 76, 14, 10);
        var panel = root.Put<Shape>("Panel", shape =>
        {
            shape.Corners = Device.IsTablet ? 32 : 20;
            shape.Tint = Color.Hex("E3F2FB");
            shape.Shadow = 8;
        }).Object;
        panel.Rect.Fill(side, edge, side, edge);
        panel.Add<Mask>();
        var view = panel.PutScrollView("Bundle");
        view.Rect.Fill();
        (view.Content!.Get<Column>()!.Padding, view.Content.Get<Column>()!.Spacing) = (inset, space + 3);
        var width = (Device.Points.X - 2 * side - 2 * inset - (Columns - 1) * space) / Columns;
        var grid = view.Content.Put<Grid>("Cards", grid =>
        {
            grid.Cell = new(width, Device.IsTablet ? 264 : 158);
            grid.Spacing = new(space, space + 3);
            grid.Columns = Columns;
            grid.GoesDownFirst = true;
        }).Object;
        var footer = Templates.Copy<TrainingFooterView>(view.Content);

        var back = root.PutBackButton();
        var manage = root.PutManageButton();
        var manager = Templates.Copy<ContentManager>(root);
        manager.Managed = footer.Object;
        return root.Add<NavigationScreenSetCatalogBundle>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.SetCatalogBundleScreen, "set_catalog_bundle");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
            screen.DefaultTransitionInType = TransitionConfigType.Stay;
            screen.DefaultTransitionOutType = TransitionConfigType.Stay;
            screen.GridRoot = grid;
            screen.ScrollRect = view;
            screen.FooterView = footer;
            screen.ContentManagerButton = manage;
            screen.ContentManager = manager;
            screen.ContentTweener = panel.Add<LocalPositionTweener>(tweener =>
            {
                tweener.UseAnchoredPosition = true;
                tweener.OutPosition = new(0, -Device.Points.Y);
                (tweener.InDuration, tweener.OutDuration) = (MotionStyle.Slide, MotionStyle.PopOut);
            });
            screen.ButtonTweeners = [back.SlideFromSide(), manage.SlideFromSide()];
            back.TemplateClick = screen.Return;
        });
    }
}
