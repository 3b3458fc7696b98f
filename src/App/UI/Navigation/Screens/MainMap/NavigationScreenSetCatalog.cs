using System.Numerics;
using App.Sets;
using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using App.ZEKORootFacades;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>All sets that there are, by their age, or those that answer to what the child types.</summary>
public sealed class NavigationScreenSetCatalog : NavigationScreenBase
{
    private readonly Dictionary<string, CatalogCardView> cards = [];
    private SkusFiltersFactory filters = null!;
    private SceneObject shelf = null!;
    private string previousInput = "";
    private IPermissionsBridgeFacade? permissions;
    private IDialogViewBridgeFacade? dialogs;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public TextInput SearchField { get; set; } = null!;
    [field: Designed] public Button DeleteCurrentSearchButton { get; set; } = null!;
    [field: Designed] public SkuSearchQrScanButtonView QrScanButton { get; set; } = null!;
    [field: Designed] public Label FeedbackLabel { get; set; } = null!;

    /// <summary>What can be seen, row by row.</summary>
    public IEnumerable<IEnumerable<string>> Rows => ScrollRect.Content!.AllBelow<Grid>().Select(row => row.Object.AllBelow<CatalogCardView>().Select(card => card.Sku));

    public void InjectDependencies(SkusFiltersFactory filters, IPermissionsBridgeFacade? permissions = null, IDialogViewBridgeFacade? dialogs = null) =>
        (this.filters, this.permissions, this.dialogs) = (filters, permissions, dialogs);

    public override void OnTransitionInStart()
    {
        if (NavigationController.EnteredFromScreenType == UiScreenType.FieldUi || cards.Count == 0) Reset();
        else foreach (var card in cards.Values) card.RefreshIcons();
    }

    public override void OnTransitionInEnd() => QrScanButton.AnimateQrScanLine();

    public override void Return() =>
        NavigationController.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, deactivateOriginScreen: false);

    protected override void Created()
    {
        QrScanButton.Get<Button>()!.Clicked += CheckPermissionsAndOpenQrScanner;
        shelf = SceneObject.NewUi("Cards that nobody sees", Object);
        shelf.Active = false;
        SearchField.Limit = FuzzySearcher.LongestSearch;
        SearchField.Changed += OnValueChanged;
        DeleteCurrentSearchButton.Clicked += () =>
        {
            SearchField.Text = "";
            SearchField.Select();
        };
    }

    /// <summary>Without an account's bridges nobody keeps the camera from the app.</summary>
    private void CheckPermissionsAndOpenQrScanner()
    {
        if (permissions is null) OpenQrScanner();
        else permissions.CheckCameraPermissions(OpenQrScanner, () => dialogs?.ShowCameraPermissionFailDialog());
    }

    private void OpenQrScanner() =>
        NavigationController.RequestChangeScreen(UiScreenType.ScanQrCode, TransitionConfigType.SlideOutToBottom, TransitionConfigType.SlideInFromBottom, deactivateOriginScreen: true);

    private void Reset()
    {
        SearchField.SetSilently(previousInput = "");
        ShowFieldButtons();
        Populate(filters.Create());
        ScrollRect.Position = Vector2.UnitY;
    }

    /// <summary>Blanks at the start, and more than one at a time, say nothing and are taken out again.</summary>
    private void OnValueChanged(string text)
    {
        var cleaned = string.Join(' ', text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)) + (text.Length > 0 && char.IsWhiteSpace(text[^1]) && text.Trim().Length > 0 ? " " : "");
        if (cleaned != text) SearchField.SetSilently(cleaned);
        ShowFieldButtons();
        if (cleaned == previousInput) return;
        previousInput = cleaned;
        Populate(cleaned.Length == 0 ? filters.Create() : [filters.Search(cleaned)]);
        ScrollRect.Position = Vector2.UnitY;
    }

    /// <summary>Each set stands in the first row that wants it. Cards are made once.</summary>
    private void Populate(IReadOnlyList<ISkusFilter> rows)
    {
        var list = ScrollRect.Content!;
        foreach (var card in cards.Values) card.Object.MoveUnder(shelf);
        foreach (var row in list.Children) row.Destroy();
        var all = filters.GetContentIdentifiers();
        HashSet<string> added = [];
        foreach (var filter in rows)
        {
            var sets = filter.Filter(all).Where(added.Add).ToList();
            if (sets.Count == 0) continue;
            var row = list.Put<Column>("Row", column => column.Spacing = Device.IsTablet ? 16 : 10).Object;
            if (filter.TitleTerm is not "") PutTitle(row, filter.TitleTerm);
            var grid = row.Put<Grid>("Grid", grid => (grid.Cell, grid.Spacing, grid.Columns) = (CatalogCardTemplate.Size, new(16, 16), 3)).Object;
            foreach (var set in sets) GetCard(set).Object.MoveUnder(grid);
        }
        FeedbackLabel.Object.Active = added.Count == 0;
        if (added.Count == 0) FeedbackLabel.Text = "MOSK_BI/Couldnt find".LocalizeAndReplacePlaceholders(previousInput.Trim());
    }

    /// <summary>Both have the same place.</summary>
    private void ShowFieldButtons() => QrScanButton.Object.Active = !(DeleteCurrentSearchButton.Object.Active = SearchField.Text.Length > 0);

    private CatalogCardView GetCard(string identifier)
    {
        if (cards.TryGetValue(identifier, out var card))
        {
            card.RefreshIcons();
            return card;
        }
        card = Templates.Copy<CatalogCardView>(shelf);
        card.Show(DataManager.GetMoskContentDataByContentIdentifier(identifier)!);
        return cards[identifier] = card;
    }

    private static void PutTitle(SceneObject row, string title)
    {
        var size = Device.IsTablet ? 28 : 20;
        var label = int.TryParse(title, out _) ? row.PutLabel("Title", title, size, 700) : row.PutText("Title", title, size, 700);
        (label.Tint, label.Wraps) = (ColorLibrary.DarkBlue, false);
    }
}

[Template("Screens/SetCatalogScreen", Label = NavigationView.ScreenTemplateLabel)]
internal static class SetCatalogTemplate
{
    internal static NavigationScreenSetCatalog Make()
    {
        var root = ScreenBuilding.New("SetCatalog", "");
        var height = Device.IsTablet ? 72 : 48;
        var view = root.PutScrollView("Sets");
        view.Rect.Fill(0, 0, 0, height + (Device.IsTablet ? 32 : 20));
        var side = (int)((Device.Points.X - 3 * CatalogCardTemplate.Size.X - 32) / 2);
        (view.Content!.Get<Column>()!.Padding, view.Content.Get<Column>()!.Spacing) = (new(side, 8, side, 40), Device.IsTablet ? 28 : 18);

        var back = root.PutBackButton();
        var search = root.PutTextInput("Search", "MOSK_BI/Search Sets".Localize());
        search.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -16 : -10), new(Device.IsTablet ? 440 : 320, height));
        (search.Face!.Tint, search.Face.Corners, search.Face.Shadow) = (ColorLibrary.White, Device.IsTablet ? 24 : 18, 4);
        search.Label!.Object.Parent!.Rect.Fill(height - 8, 4, height, 4);
        search.Hint!.Add<Localize>(hint => hint.Term = "MOSK_BI/Search Sets");
        var glass = search.Object.Put<LineIcon>("Glass", icon => (icon.Path, icon.Tint, icon.CatchesTouches) = ("M21 8 A13 13 0 1 1 20.9 8 Z M31 31 L41 41", ColorLibrary.DarkBlue, false));
        glass.Rect.Pin(new(0, 0.5f), new(height * 0.28f, 0), new(height * 0.45f));
        var clear = search.Object.PutRoundButton("Clear", LineIcon.Cross);
        clear.Rect.Pin(new(1, 0.5f), new(-6, 3), new(height - 16));
        clear.Content!.Get<Row>()!.Padding = height / 6;

        var scan = Templates.Copy<SkuSearchQrScanButtonView>(search.Object);
        scan.Object.Name = "QrScan";
        scan.Rect.Pin(new(1, 0.5f), new(Device.IsTablet ? -6 : -4, 3), scan.Rect.ExtraSize);

        var nothing = root.PutLabel("Nothing", "", Device.IsTablet ? 26 : 18, 700);
        (nothing.Tint, nothing.Align) = (ColorLibrary.DarkBlue, TextAlign.Centre);
        nothing.Rect.Pin(new(0.5f, 0.62f), default, new(Device.Points.X * 0.7f, 120));
        return root.Add<NavigationScreenSetCatalog>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.SetCatalogScreen, "set_catalog");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
            (screen.DefaultTransitionInType, screen.DefaultTransitionOutType) = (TransitionConfigType.SlideInFromBottom, TransitionConfigType.SlideOutToBottom);
            (screen.ScrollRect, screen.SearchField, screen.DeleteCurrentSearchButton, screen.QrScanButton, screen.FeedbackLabel) = (view, search, clear, scan, nothing);
            back.TemplateClick = screen.Return;
        });
    }
}
