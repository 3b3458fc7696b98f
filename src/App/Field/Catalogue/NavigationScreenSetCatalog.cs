using System.Collections;
using App.AccountService;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.ScrollViews;
using App.UI.Tweeners;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Catalogue;

/// <summary>All sets, ordered by age, or those that match the child's search text.</summary>
public sealed class NavigationScreenSetCatalog : NavigationScreenBase
{
    private const float BackButtonDelay = 0.5f, DelayBeforeFirstCards = 0.5f, FadeSeconds = 0.15f;
    private SkusFiltersFactory filters = null!;
    private bool contentPrepared, isPreparedAhead;
    private Tween? fade;
    private IPermissionsBridgeFacade? permissions;
    private IDialogViewBridgeFacade? dialogs;

    [field: Designed] public CatalogPopulator ContentPopulator { get; set; } = null!;
    [field: Designed] public SkuSearchField SkuSearchField { get; set; } = null!;
    [field: Designed] public LocalPositionTweener BackButtonTween { get; set; } = null!;
    [field: Designed] public UiGroup Sets { get; set; } = null!;
    [field: Designed] public Label FeedbackLabel { get; set; } = null!;

    public void InjectDependencies(SkusFiltersFactory filters, IPermissionsBridgeFacade? permissions = null,
        IDialogViewBridgeFacade? dialogs = null) =>
        (this.filters, this.permissions, this.dialogs) = (filters, permissions, dialogs);

    public override Task PrepareScreenAsync()
    {
        if (NavigationController.EnteredFromScreenType == UiScreenType.FieldUi) Reset();
        if (contentPrepared) return Task.CompletedTask;
        PopulateAll();
        return ContentPopulator.PrepareFirstCards();
    }

    public override void OnTransitionInStart()
    {
        if (NavigationController.EnteredFromScreenType is not (UiScreenType.Popup or UiScreenType.ScanQrCode))
            BackButtonTween.TweenIn(BackButtonDelay);
        if (!contentPrepared) PopulateAll(); // a change without a transition has no preparation
        ContentPopulator.RefreshUnlockStates();
    }

    public override void OnTransitionInEnd() => SkuSearchField.QrScanButton.AnimateQrScanLine();

    public override void Return() =>
        NavigationController.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);

    protected override void Created()
    {
        SkuSearchField.OnInputChanged += Search;
        SkuSearchField.OnEmptySelection += Empty;
        SkuSearchField.OnEmptyDeselection += PopulateAll;
        SkuSearchField.QrScanButton.Get<Button>()!.Clicked += CheckPermissionsAndOpenQrScanner;
        Own(NavigationEventBus.OnSyncSucceeded.Subscribe(ContentPopulator.RefreshUnlockStates));
        Own(NavigationEventBus.OnOwnerChanged.Subscribe(ContentPopulator.RefreshUnlockStates));
        Own(NavigationEventBus.OnScreenChanged.Subscribe(OnScreenChanged));
    }

    /// <summary>The home field leads here. While the child looks at it for the first time, the first cards load their pictures.</summary>
    private void OnScreenChanged(UiScreenType screen)
    {
        if (screen != UiScreenType.FieldUi || isPreparedAhead) return;
        isPreparedAhead = true;
        Routine.Start(PrepareAhead());

        IEnumerator PrepareAhead()
        {
            yield return Wait.Seconds(DelayBeforeFirstCards);
            if (!this.Exists() || contentPrepared) yield break;
            PopulateAll();
            yield return null;
            yield return ContentPopulator.PrepareAhead();
        }
    }

    /// <summary>Opens the scanner without asking if there are no account services, as then nothing restricts the camera.</summary>
    private void CheckPermissionsAndOpenQrScanner()
    {
        if (permissions is null) OpenQrScanner();
        else permissions.CheckCameraPermissions(OpenQrScanner, () => dialogs?.ShowCameraPermissionFailDialog());
    }

    private void OpenQrScanner() =>
        NavigationController.RequestChangeScreen(UiScreenType.ScanQrCode, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.SlideInFromBottom, deactivateOriginScreen: true);

    private void Reset()
    {
        SkuSearchField.ClearSearchField();
        Empty();
        fade!.Complete();
        Sets.Opacity = 1;
    }

    private void Search(string searchTerm)
    {
        if (string.IsNullOrWhiteSpace(searchTerm)) Empty();
        else Populate(searchTerm, [filters.Search(searchTerm)]);
    }

    /// <summary>Makes room for what the child is about to type.</summary>
    private void Empty()
    {
        FeedbackLabel.Object.Active = contentPrepared = false;
        Fade(0).WhenCompleted(ContentPopulator.Clear);
    }

    private void PopulateAll() => Populate("", filters.Create());

    private void Populate(string searchTerm, IReadOnlyList<ISkusFilter> rows)
    {
        FeedbackLabel.Object.Active = !ContentPopulator.Populate(rows);
        FeedbackLabel.Text = "MOSK_BI/Couldnt find".LocalizeAndReplacePlaceholders(searchTerm.Trim());
        contentPrepared = true;
        Fade(1);
    }

    private Tween Fade(float opacity)
    {
        fade?.Kill();
        return fade = Tween.To(() => Sets.Opacity, value => Sets.Opacity = value, opacity, FadeSeconds).On(this);
    }
}

[Template("Screens/SetCatalogScreen", Label = NavigationView.ScreenTemplateLabel)]
internal static class SetCatalogTemplate
{
    internal static NavigationScreenSetCatalog Make()
    {
        var root = ScreenBuilding.New("SetCatalog", "");
        var view = root.PutScrollView("Sets");
        view.Rect.Fill(0, 0, 0, SkuSearchFieldTemplate.Height + (Device.IsTablet ? 36 : 24));
        var rows = view.Content!.Put<SizeHints>("Rows");
        var populator = rows.Object.Add<CatalogPopulator>(one => (one.ScrollRect, one.Room) = (view, rows));
        ScrollPositionIndicator.PutBeside(view, Device.IsTablet ? 24 : 16);

        var back = root.PutBackButton();
        var search = Templates.Copy<SkuSearchField>(root);
        var top = ScreenBuilding.Edge + (ScreenBuilding.CornerButton - SkuSearchFieldTemplate.Height) / 2; // in line with the back button
        search.Rect.Pin(new(0.5f, 1), new(0, -top), search.Rect.ExtraSize);

        var nothing = root.PutLabel("Nothing", "", Device.IsTablet ? 26 : 18, 700);
        (nothing.Tint, nothing.Align) = (ColorLibrary.DarkBlue, TextAlign.Centre);
        nothing.Rect.Pin(new(0.5f, 0.62f), default, new(Device.Points.X * 0.7f, 120));
        return root.Add<NavigationScreenSetCatalog>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.SetCatalogScreen, "set_catalog");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.ContentPopulator = populator;
            screen.Sets = rows.Object.Add<UiGroup>();
            screen.SkuSearchField = search;
            screen.FeedbackLabel = nothing;
            screen.BackButtonTween = back.SlideFromSide();
            back.TemplateClick = screen.Return;
        });
    }
}
