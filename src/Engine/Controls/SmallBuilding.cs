using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>Adds controls for developer tools, which are shown beside or over the app: the usual controls at half the size.</summary>
public static class SmallBuilding
{
    public const float TextSize = 14;
    private const float SmallestText = 9;

    public static readonly ButtonLook Quiet = new(Look.Now.Track, Color.Clear, Look.Now.Ink);

    /// <summary>Places the component, measured from the top left corner of its parent.</summary>
    public static T At<T>(this T thing, float x, float y, float width, float height) where T : Component
    {
        thing.Rect.Pin(new(0, 1), new(x, -y), new(width, height));
        return thing;
    }

    /// <summary>Adds one line of text, vertically centred, that shrinks to fit.</summary>
    public static Label PutLine(this SceneObject parent, string name, string text, int weight = 500, float size = TextSize,
        TextAlign align = TextAlign.Left) =>
        parent.Put<Label>(name, label =>
        {
            label.Text = text;
            label.Size = size;
            label.SmallestSize = SmallestText;
            label.Weight = weight;
            label.Wraps = false;
            label.Align = align;
            label.Stand = TextStand.Capitals;
        });

    public static Button PutSmallButton(this SceneObject parent, string name, string text, string? icon = null) => Lifecycle.Build(() =>
    {
        var button = parent.PutButton(name, text, Quiet, icon);
        button.Face!.Corners = 12;
        var row = button.Content!.Get<Row>()!;
        (row.Padding, row.Spacing, row.Align) = (4, 6, Align.Middle);
        foreach (var label in button.Content!.AllBelow<Label>(Inactive.Include)) (label.Size, label.SmallestSize) = (TextSize, 11);
        foreach (var drawn in button.Content!.AllBelow<LineIcon>(Inactive.Include)) (drawn.Size, drawn.Width) = (20, 5);
        return button;
    });

    /// <summary>Adds a small switch of 52 × 28.</summary>
    public static Toggle PutSmallToggle(this SceneObject parent, string name) => Lifecycle.Build(() =>
    {
        var toggle = parent.PutToggle(name);
        toggle.Rect.ExtraSize = new(52, 28);
        (toggle.Object.Get<SizeHints>()!.Width, toggle.Object.Get<SizeHints>()!.Height) = (52, 28);
        ((UiRect)toggle.Knob!.Place).ExtraSize = new(22);
        return toggle;
    });

    public static Slider PutSmallSlider(this SceneObject parent, string name, float low, float high) => Lifecycle.Build(() =>
    {
        var slider = parent.PutSlider(name, low, high);
        slider.Knob!.Rect.ExtraSize = new(16);
        slider.Knob.Get<Shape>()!.Lip = 0;
        foreach (var line in (SceneObject[])[slider.Object.Child("Track")!, slider.Fill!]) line.Rect.SetHeight(4);
        slider.Object.Child("Track")!.Get<Shape>()!.Tint = Look.Now.Line;
        return slider;
    });

    public static TextInput PutSmallTextInput(this SceneObject parent, string name, string hint) => Lifecycle.Build(() =>
    {
        var input = parent.PutTextInput(name, hint);
        input.Face!.Corners = 12;
        foreach (var label in input.Object.AllBelow<Label>(Inactive.Include)) label.Size = TextSize;
        input.Object.Child("View")!.Rect.Fill(12, 2, 12, 2);
        return input;
    });

    public static DropDown PutSmallDropDown(this SceneObject parent, string name, IReadOnlyList<string> options) => Lifecycle.Build(() =>
    {
        var choice = parent.PutDropDown(name, options);
        choice.Object.Get<Shape>()!.Corners = 12;
        (choice.Label!.Size, choice.Label.SmallestSize) = (TextSize, SmallestText);
        choice.Label.Rect.Fill(12, 0, 32, 0);
        choice.Arrow!.Rect.Pin(new(1, 0.5f), new(-8, 0), new(20));
        return choice;
    });
}
