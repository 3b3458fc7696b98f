using App.Figures.Pictures;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Progress;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Updating.Screens;

/// <summary>
/// The common layout of all update screens: the figure at the left, large enough to read its display, and a card with the status.
/// </summary>
internal readonly record struct UpdateStage(SceneObject Root, Shape Ground, UiRect Figure, FigureCollection Figures, SceneObject Card)
{
    private const string Power = "M24 6 V22 M14 12 A16 16 0 1 0 34 12";
    private static readonly (float Size, float Opacity)[] rings = [(1.5f, 0.1f), (1.18f, 0.12f), (0.86f, 0.16f)];

    public static UpdateStage Put(string name, FigureMood mood)
    {
        var root = ScreenBuilding.New(name, "");
        var ground = root.Get<Shape>()!;
        ground.Tint = ColorLibrary.TovanBlue;

        var (size, inset) = Device.IsTablet ? (560, 44) : (300, 20);
        var stand = new SceneObject("Figure", root);
        stand.Rect.Pin(new(0, 0.5f), new(inset, 0), new(size));
        foreach (var (part, opacity) in rings)
        {
            var ring = stand.Put<Shape>("Ring", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = Color.White.WithOpacity(opacity);
                shape.CatchesTouches = false;
            });
            ring.Rect.ExtraSize = new(part * size);
        }
        var figures = FigureCollection.Put(stand, mood);
        figures.Rect.Fill();
        var shadow = figures.Object.Put<Picture>("Shadow", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/shadow");
            picture.CatchesTouches = false;
        });
        shadow.Object.ChildIndex = 0;
        shadow.Rect.Pin(new(0.5f, 0), new(0, size * 0.016f), new(size * 0.63f, size * 0.1f));

        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (32, 8)).Object;
        var (edge, width, padding) = Device.IsTablet ? (48, 584, 40) : (24, 440, 24);
        card.Rect.Pin(new(1, 0.5f), new(-edge, 0), new(width, 300));
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (padding, Device.IsTablet ? 20 : 12, true));
        card.Add<FitContent>(fit => fit.Height = Fit.Preferred);
        return new(root, ground, stand.Rect, figures, card);
    }

    /// <summary>Shows the update's screen above all other overlays.</summary>
    public void Prepare(NavigationScreenBase screen)
    {
        (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 5);
        screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
    }

    public Label PutTitle() => PutLine("Title", "", Device.IsTablet ? 40 : 26, 700);
    public Label PutBody(string name, string term = "") => PutLine(name, term, Device.IsTablet ? 20 : 16, 500);

    /// <summary>A line of text with an icon in front.</summary>
    public (Row Line, Label Text) PutLine(string name, string icon)
    {
        var line = Card.Put<Row>(name, row => (row.Spacing, row.Align) = (12, Align.Left));
        var size = Device.IsTablet ? 32 : 24;
        line.Object.Put<LineIcon>("Icon", shown => (shown.Path, shown.Size) = (icon, size));
        var text = line.Object.PutLabel("Text", "", Device.IsTablet ? 20 : 16, 700);
        text.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
        return (line, text);
    }

    /// <summary>The warning not to switch the figure off. The caller sets the text for the figure's type.</summary>
    public Label PutWarning()
    {
        var (line, text) = PutLine("DoNotTurnOff", Power);
        var (height, corners) = Device.IsTablet ? (80, 20) : (48, 16);
        line.Padding = Padding.Sides(corners);
        line.Object.Add<Shape>(shape => (shape.Corners, shape.Tint) = (corners, ColorLibrary.AlmostWhite));
        line.Object.Add<SizeHints>(hints => (hints.MinHeight, hints.Height) = (height, height));
        var icon = line.Object.Child("Icon")!;
        icon.Put<LineIcon>("Gap", stroke =>
        {
            stroke.Path = "M5 5 L43 43";
            stroke.Width = 12;
            stroke.Tint = ColorLibrary.AlmostWhite;
        }).Rect.Fill();
        icon.Put<LineIcon>("Never", stroke => (stroke.Path, stroke.Tint) = ("M5 5 L43 43", ColorLibrary.DarkRed)).Rect.Fill();
        return text;
    }

    public ProgressBar PutProgressBar()
    {
        var bar = Templates.Copy<ProgressBar>(Card);
        var padding = Card.Get<Column>()!.Padding;
        var width = Card.Rect.ExtraSize.X - padding.Left - padding.Right;
        bar.Frame.SetWidth(width);
        bar.StripeContainer.SetWidth(width);
        bar.Object.Add<SizeHints>(hints =>
        {
            hints.Width = width;
            hints.Height = bar.Frame.ExtraSize.Y;
            hints.MinHeight = bar.Frame.ExtraSize.Y;
        });
        return bar;
    }

    /// <summary>The card's only large button, with some space above it.</summary>
    public Button PutAction(string name, string term, string icon)
    {
        Card.Put<SizeHints>("Air", static hints => hints.Height = Device.IsTablet ? 12 : 0);
        return Card.PutTextButton(name, term, ButtonLook.Main, icon);
    }

    private Label PutLine(string name, string term, float size, int weight) =>
        term.Length > 0 ? Card.PutText(name, term, size, weight) : Card.PutLabel(name, "", size, weight);
}
