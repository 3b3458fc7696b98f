/*
 * Builds and runs the debug panel's view: a toggle button with a warning dot and two small notes,
 * and a sheet with one tab for each page. Open must run once before anything else, since it
 * creates the animator, the button and the pages that the other methods use. Late then keeps the
 * button's marks current and refreshes the active page at intervals while the sheet is open. Pages
 * call back through GoToStep, ShowPopup and UnlockPaths, which raise events for the control. The
 * presentation also receives the logger's messages and passes them to the data.
 */
using DesignSystem.Buttons;
using DesignSystem.Resources;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepView;
using Space = DesignSystem.Tokens.Space;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>
/// A panel of cards over the parts panel, which slides out to the left. While it is open, its pages are updated a few times per
/// second.
/// </summary>
public sealed class DebugPanelPresentation : Presentation, IGameConsoleController
{
    private const float Width = 424, Edge = 16, HeaderHeight = 48, NoteWidth = 72, NoteHeight = 18;
    private const double UpdateIntervalSeconds = 0.4;

    /// <summary>
    /// Tabs and pages in the order of their creation. The position in this list is what a tab
    /// passes to Choose.
    /// </summary>
    private readonly List<(Label Title, DebugPage Page)> pages = [];
    private ShowHideAnimator animator = null!;
    private ConfigurableButton toggle = null!;
    private Shape indicator = null!;
    private Label step = null!, live = null!;
    private SettingsPage settings = null!;
    /// <summary>
    /// Time of the last page refresh. Negative infinity makes the next check in Late succeed at
    /// once.
    /// </summary>
    private double lastUpdated = double.NegativeInfinity;

    public event Action<string>? StepWanted;
    public event Action<string>? PopupWanted;
    public event Action? UnlockPathsWanted;

    public DebugPanelAbstraction Data { get; private set; } = null!;

    /// <summary>The button that is shown while the panel is closed.</summary>
    public UiRect ToggleButton => toggle.Rect;

    /// <summary>
    /// The button's place in the top row. It keeps room for the button that brings the camera back, beside the one that closes the view.
    /// </summary>
    internal UiRect ButtonPlace { get; private set; } = null!;

    public override void Show(Action? onComplete = null) => animator.AnimateShow(Moving(onComplete));
    public override void Hide(Action? onComplete = null) => animator.AnimateHide(Moving(onComplete));
    public override void ShowImmediate() => animator.AnimateShow(Moving(null), 0);
    public override void HideImmediate() => animator.AnimateHide(Moving(null), 0);

    public void Open(DebugPanelAbstraction data)
    {
        // Set first, because Add hands it to the pages and AddMessage needs it as soon as the
        // logger is connected below.
        Data = data;
        var size = TessaroResources.GetButtonSize(ButtonVariants.SettingsButton.GetSize());
        ButtonPlace = new SceneObject("TogglePanelPlace", Object).Rect.Pin(default, default, new(2 * size + Space.Between.Xs, size));
        toggle = ConfigurableButton.GenerateButton(ButtonVariants.SettingsButton, "TogglePanelButton", ButtonPlace.Object, () =>
        {
            if (IsHidden()) Show();
            else Hide();
        });
        toggle.Rect.Pin(new(0, 0.5f), default, new(size));
        indicator = toggle.Object.Put<Shape>("Warnings", static dot =>
        {
            dot.Corners = Corners.Pill;
            dot.Ring = 2;
            dot.RingColor = Color.White;
        });
        // Sits 8 units inside the top right corner of the button.
        indicator.Rect.Pin(new(1, 1), new(-8, -8), new(14));
        (step, live) = (PutNote("Step", 0), PutNote("Live", 1));
        live.Text = "Live";

        var sheet = Object.Put<Shape>("Sheet", static ground => (ground.Corners, ground.Tint, ground.Shadow) = (20, Look.Now.Inset, 6));
        (sheet.Rect.AnchorLow, sheet.Rect.AnchorHigh, sheet.Rect.Pivot) = (new(0, 0), new(0, 1), new(0, 1));
        // Space to keep free at the bottom, so that the sheet ends above the navigation buttons.
        var low = StepNavigationPresentation.ComputeNavigationButtonsOffset() + Edge;
        (sheet.Rect.ExtraSize, sheet.Rect.Position2) = (new(Width, -low - Edge), new(Edge, -Edge));
        Add<InfoPage>(sheet.Object, "Info", 20, 52);
        Add<WarningsPage>(sheet.Object, "Warnings", 84, 88);
        Add<LogPage>(sheet.Object, "Log", 184, 44);
        settings = Add<SettingsPage>(sheet.Object, "Settings", 240, 80);
        var close = sheet.Object.Put<Shape>("Close", static shape => shape.Tint = Color.Clear).At(Width - HeaderHeight, 0, HeaderHeight,
            HeaderHeight);
        close.Object.Put<LineIcon>("Icon", static icon =>
        {
            icon.Path = LineIcon.Cross;
            icon.Width = 5;
        }).Rect.Pin(new(0.5f), default, new(20));
        close.Object.Add<Button>().Clicked += () => Hide();
        // Needs the pages to exist. It activates the first one and deactivates the others, which
        // would otherwise lie on top of each other.
        Choose(0);

        animator = Object.Add<ShowHideAnimator>();
        // Moves by 424 + 2 × 16 = 456, more than the sheet's width and left gap together (440), so
        // no part of it stays in view.
        animator.HideSequence = new Sequence().Append(sheet.Rect.SlideTo(new(-Width - 2 * Edge, 0), 1).With(Ease.InOutQuad))
            .Keep().Paused();
        // Connected last, when everything that a log message can reach is in place.
        // InternalOnDestroy disconnects it, so that the logger doesn't keep calling a destroyed
        // panel.
        ZEKOLogger.SetIGameConsoleController(this);
    }

    /// <summary>
    /// The buttons belong to the settings page, so this works only after Open.
    /// </summary>
    public void AddDebugButton(string text, Action onClick) => settings.AddButton(text, onClick);
    public void AddMessage(LogLevels level, string message, string loggerName, DateTime time) => Data.AddToLog($"{level}: {message}");

    internal void GoToStep(string name) => StepWanted?.Invoke(name);
    internal void ShowPopup(string name) => PopupWanted?.Invoke(name);
    internal void UnlockPaths() => UnlockPathsWanted?.Invoke();

    protected override void Late()
    {
        // Max would throw on an empty list of plain enum values, hence the check for zero. The
        // highest enum value counts as the worst and decides the colour of the dot.
        var worst = Data.Warnings.Count == 0 ? (KeshWarningSeverity?)null : Data.Warnings.Max(static warning => warning.Severity);
        indicator.Object.Active = worst is not null;
        if (worst is { } severity) indicator.Tint = KeshWarning.ColorOf(severity);
        step.Text = Data.CurrentStepId;
        step.Object.Parent!.Active = step.Text.Length > 0;
        // Values are compared as text: a stored true reads "True", and a missing value reads as
        // empty and hides the note.
        live.Object.Parent!.Active = Data.TextOf(DiagnosticsUpdatedEventArgument.IsODRActive) == $"{true}";
        // The marks above are updated before this exit because the button is visible while the
        // sheet is hidden. After a refresh at 10.0 seconds the next one comes at 10.4 or later;
        // real time keeps this independent of any scaling of game time.
        if (IsHidden() || Clock.RealNow < lastUpdated + UpdateIntervalSeconds) return;
        lastUpdated = Clock.RealNow;
        foreach (var (_, page) in pages)
            if (page.Object.Active) page.Refresh();
    }

    protected override void InternalOnDestroy() => ZEKOLogger.SetIGameConsoleController(null);

    /// <summary>Adds a line below the small button that is seen while the panel is closed too.</summary>
    private Label PutNote(string name, int line)
    {
        var ground = toggle.Object.Put<Shape>(name, static ground => (ground.Corners, ground.Tint) = (Corners.Pill, Look.Now.Night));
        ground.Rect.AnchorLow = ground.Rect.AnchorHigh = new(0.5f, 0);
        ground.Rect.Pivot = new(0.5f, 1);
        (ground.Rect.ExtraSize, ground.Rect.Position2) = (new(NoteWidth, NoteHeight), new(0, -4 - line * (NoteHeight + 2)));
        var label = ground.Object.PutLine("Text", "", 700, 12, TextAlign.Centre);
        label.Rect.Fill(4, 0, 4, 0);
        label.Tint = Color.White;
        return label;
    }

    private T Add<T>(SceneObject sheet, string title, float x, float width) where T : DebugPage, new()
    {
        // Taken before the page is added, so it equals the page's later index. The local copy is
        // what the tab's click handler keeps.
        var place = pages.Count;
        var tab = sheet.Put<Shape>(title + " tab", static shape => shape.Tint = Color.Clear).At(x, 0, width, HeaderHeight);
        tab.Object.Add<Button>().Clicked += () => Choose(place);
        var label = tab.Object.PutLine("Title", title, 700, 16);
        label.Rect.Fill();
        var scroll = sheet.PutScrollView(title);
        scroll.Rect.Fill(12, 12, 12, HeaderHeight);
        scroll.Content!.Get<Column>()!.Spacing = 12;
        // The page sits on the scroll view's own object, so switching that object off hides the
        // whole page and stops its refreshes. Its properties are handed over in this callback
        // because pages need them to build their cards.
        var page = scroll.Object.Add<T>(made => (made.Panel, made.Data, made.Scroll) = (this, Data, scroll));
        pages.Add((label, page));
        return page;
    }

    /// <summary>
    /// The title must match a tab exactly. For an unknown title the index is -1 and no page stays
    /// active.
    /// </summary>
    public void Choose(string title) => Choose(pages.FindIndex(page => page.Title.Text == title));

    private void Choose(int wanted)
    {
        foreach (var (place, (title, page)) in pages.Index())
        {
            page.Object.Active = place == wanted;
            title.Tint = place == wanted ? Look.Now.Ink : Look.Now.Faint;
        }
        // Lets the next Late refresh the chosen page without waiting for the interval, so it
        // doesn't show old contents.
        lastUpdated = double.NegativeInfinity;
    }
}

/// <summary>
/// Makes only the root, which fills its parent and carries the canvas. The button, the sheet and
/// the pages follow in Open, once the data is available.
/// </summary>
[Template(Label = PresentationFactory.NaturalScaleDirectory)]
internal static class DebugPanelTemplate
{
    public static DebugPanelPresentation Make()
    {
        var root = SceneObject.NewUi("DebugPanel");
        root.Rect.Fill();
        root.Add<Canvas>();
        return root.Add<DebugPanelPresentation>();
    }
}
