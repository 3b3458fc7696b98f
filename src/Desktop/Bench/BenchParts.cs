using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace Desktop.Bench;

/// <summary>The bench's own, smaller controls. Places are measured from the top left corner of the card.</summary>
internal static class BenchParts
{
    public const float TextSize = 14;
    public static readonly ButtonLook Grey = new(ColorLibrary.Silver, Color.Clear, ColorLibrary.AlmostBlack);

    public static T At<T>(this T thing, float x, float y, float width, float height) where T : Component
    {
        thing.Rect.Pin(new(0, 1), new(x, -y), new(width, height));
        return thing;
    }

    public static Shape PutCard(this SceneObject parent, string name, float height) => Lifecycle.Build(() =>
    {
        var card = parent.Put<Shape>(name, shape => shape.Corners = 16);
        card.Object.Add<SizeHints>(hints => hints.Height = height);
        return card;
    });

    /// <summary>One line, standing in the middle of its place and shrinking to fit it, with its words in the user's language.</summary>
    public static Label PutText(this SceneObject parent, string text, int weight = 500, float size = TextSize, TextAlign align = TextAlign.Left) =>
        parent.Put<Label>(text, label =>
            (label.Text, label.Size, label.SmallestSize, label.Weight, label.Wraps, label.Align, label.Stand) =
            (text.Local(), size, 9, weight, false, align, TextStand.Capitals));

    public static LineIcon PutIcon(this SceneObject parent, string path, float width = 5) =>
        parent.Put<LineIcon>("Icon", icon => (icon.Path, icon.Width) = (path, width));

    public static Picture PutPicture(this SceneObject parent, string resource) =>
        parent.Put<Picture>(resource, picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(resource), true));

    public static Button PutSmallButton(this SceneObject parent, string text, string? icon = null) => Lifecycle.Build(() =>
    {
        var button = parent.PutButton(text, text.Local(), Grey, icon);
        button.Face!.Corners = 12;
        var row = button.Content!.Get<Row>()!;
        (row.Padding, row.Spacing, row.Align) = (4, 6, Align.Middle);
        foreach (var label in button.Content!.AllBelow<Label>(Inactive.Include)) (label.Size, label.SmallestSize) = (TextSize, 11);
        foreach (var drawn in button.Content!.AllBelow<LineIcon>(Inactive.Include)) (drawn.Size, drawn.Width) = (20, 5);
        return button;
    });

    public static Toggle PutSmallToggle(this SceneObject parent, string name) => Lifecycle.Build(() =>
    {
        var toggle = parent.PutToggle(name);
        ((UiRect)toggle.Knob!.Place).ExtraSize = new(22);
        return toggle;
    });

    public static Slider PutSmallSlider(this SceneObject parent, string name, float low, float high) => Lifecycle.Build(() =>
    {
        var slider = parent.PutSlider(name, low, high);
        slider.Knob!.Rect.ExtraSize = new(16);
        slider.Knob.Get<Shape>()!.Lip = 0;
        foreach (var line in (SceneObject[])[slider.Object.Child("Track")!, slider.Fill!]) line.Rect.SetHeight(4);
        slider.Object.Child("Track")!.Get<Shape>()!.Tint = ColorLibrary.LightGrey;
        return slider;
    });

    public static TextInput PutSmallTextInput(this SceneObject parent, string name, string hint) => Lifecycle.Build(() =>
    {
        var input = parent.PutTextInput(name, hint.Local());
        input.Face!.Corners = 12;
        foreach (var label in input.Object.AllBelow<Label>(Inactive.Include)) label.Size = TextSize;
        input.Object.Child("View")!.Rect.Fill(12, 2, 12, 2);
        return input;
    });

    public static DropDown PutSmallDropDown(this SceneObject parent, string name, IReadOnlyList<string> options) => Lifecycle.Build(() =>
    {
        var choice = parent.PutDropDown(name, [.. options.Select(Words.Local)]);
        choice.Object.Get<Shape>()!.Corners = 12;
        choice.Label!.Size = TextSize;
        choice.Label.Rect.Fill(12, 0, 32, 0);
        choice.Arrow!.Rect.Pin(new(1, 0.5f), new(-8, 0), new(20));
        return choice;
    });
}
