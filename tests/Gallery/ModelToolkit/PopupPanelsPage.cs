/*
 * Builds a layer with a fully transparent dim shape and two panels below the lower screen edge,
 * and gives the panels and the layer's group to a controller derived from PopupGUIBase. The panels
 * must exist before the controller, because its initializer receives them, and the click handlers
 * are added last. The page's buttons and the panels' own buttons then go through the popups field,
 * which is null until Build has run.
 */
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using ModelToolkit.Testing;

namespace Gallery.ModelToolkit;

/// <summary>Panels that slide onto a dimmed screen.</summary>
public sealed class PopupPanelsPage : GalleryPage
{
    private SamplePopups popups = null!;

    public override string Title => "Panels of test scenes, which slide in over a dimmed screen";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        new("Question", () => popups.ShowPopUpPanel("Question")),
        new("Note", () => popups.ShowPopUpPanel("Note")),
        new("Discard", () => popups.DiscardPopup()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => ground.Tint = ColorLibrary.PaleBlue);
        root.PutLabel("Behind", "The scene behind the panels", 24).Rect.Pin(new(0.5f, 0.7f), default, new(400, 40));
        var layer = new SceneObject("Popups", root);
        layer.Rect.Fill();
        var group = layer.Add<UiGroup>(static group => group.CatchesTouches = false);
        layer.Put<Shape>("ScreenDim", static dim => dim.Tint = Color.Black.WithOpacity(0)).Rect.Fill();
        SceneObject[] panels = [PutPanel(layer, "Question", "Delete"), PutPanel(layer, "Note", "Good")];
        popups = layer.Add<SamplePopups>(made => (made.AllPopupPanels, made.PopupsCanvasGroup) = (panels, group));
        foreach (var panel in panels)
        {
            // The names must match those given in PutPanel, as a missing child or button would
            // throw here. The handler reads the popups field at the click, not when it is added.
            panel.Child("First")!.Get<Button>()!.Clicked += () => popups.FirstActionHandler(closesPopup: true);
            panel.Child("Second")!.Get<Button>()!.Clicked += () => popups.SecondActionHandler(closesPopup: true);
        }
        popups.LocalizePanels("en");
        Canvas.UpdateAll();
        popups.ShowPopUpPanel("Question");
    }

    /// <summary>Adds a panel that stands just below the screen.</summary>
    private static SceneObject PutPanel(SceneObject layer, string name, string first)
    {
        var panel = layer.Put<Shape>(name, static shape => (shape.Corners, shape.Shadow) = (24, 6));
        // Both anchors are the same point, the middle of the lower edge, so ExtraSize alone gives
        // the size. The position of -100 is half the height of 200, which puts the top edge at
        // -100 + 100 = 0.
        panel.Rect.AnchorLow = panel.Rect.AnchorHigh = new(0.5f, 0);
        (panel.Rect.ExtraSize, panel.Rect.Position2) = (new(420, 200), new(0, -100));
        panel.Object.PutLabel("Text", "", 20).Rect.Pin(new(0.5f, 1), new(0, -24), new(360, 60));
        panel.Object.PutSmallButton("First", first).Rect.Pin(new(0.5f, 0), new(-90, 24), new(160, 44));
        panel.Object.PutSmallButton("Second", "Back").Rect.Pin(new(0.5f, 0), new(90, 24), new(160, 44));
        new SceneObject("PanelTopBounds", panel.Object).Rect.Pin(new(0.5f, 1), default, default);
        return panel.Object;
    }

    private sealed class SamplePopups : PopupGUIBase
    {
        public override void LocalizePanels(string rootLanguagePath)
        {
            // Shows the path itself instead of a translation, for example: Question in "en".
            foreach (var panel in AllPopupPanels) panel.Child("Text")!.Get<Label>()!.Text = $"{panel.Name} in \"{rootLanguagePath}\"";
        }
    }
}
