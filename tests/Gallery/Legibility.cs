using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using SkiaSharp;

namespace Gallery;

/// <summary>
/// Measures how well the texts on the screen stand out from what is drawn below them. The screen is drawn with and without its texts; where
/// both pictures differ, a text was drawn.
/// </summary>
public static class Legibility
{
    private const float LargeSize = 24, LargeBoldSize = 18.5f;

    /// <summary>Texts whose contrast is too low, with what was measured.</summary>
    public static List<string> Find()
    {
        var labels = Canvases.All.SelectMany(static canvas => canvas.Object.AllBelow<Label>())
            .Where(static label => label.IsActiveAndOn && label.Text.Length > 0 && CanBeUsed(label.Object)
                && !IsCovered(label)).Distinct().ToList();
        var with = Picture.Take();
        Color[] inks = [.. labels.Select(static label => label.Tint)];
        foreach (var label in labels) label.Tint = Color.Clear;
        var without = Picture.Take();
        for (var i = 0; i < labels.Count; i++) labels[i].Tint = inks[i];

        var found = new List<string>();
        foreach (var label in labels)
        {
            var wanted = label.ShownSize >= LargeSize || label is { Weight: >= 700, ShownSize: >= LargeBoldSize } ? 3 : 4.5f;
            if (Measure(label, with, without) is { } contrast && contrast < wanted - 0.05f)
                found.Add($"{contrast:0.0}:1, {label.ShownSize:0} points, \"{label.Text}\" ({PathOf(label.Object)})");
        }
        return found;
    }

    /// <summary>Returns the contrast where the text meets its ground worst; null if it is not visible.</summary>
    private static float? Measure(Label label, Picture with, Picture without)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        label.Rect.WorldCorners(corners);
        var (low, high) = (Vector3.Min(corners[0], corners[2]), Vector3.Max(corners[0], corners[2]));
        // Beside a text, its rectangle may contain another one.
        var free = (high.X - low.X) * Math.Max(0, 1 - label.DrawnWidth / label.Rect.Size.X);
        low.X += free * (label.Align switch { TextAlign.Left => 0, TextAlign.Centre => 0.5f, _ => 1 });
        high.X -= free * (label.Align switch { TextAlign.Left => 1, TextAlign.Centre => 0.5f, _ => 0 });
        var (left, right) = (Math.Max(0, (int)low.X), Math.Min(with.Width, (int)MathF.Ceiling(high.X)));
        var (top, bottom) = (Math.Max(0, with.Height - (int)high.Y), Math.Min(with.Height, with.Height - (int)low.Y));
        var drawn = new List<(int Change, SKColor Text, SKColor Ground)>();
        for (var y = top; y < bottom; y++)
            for (var x = left; x < right; x++)
            {
                var (text, ground) = (with[x, y], without[x, y]);
                var change = Math.Abs(text.Red - ground.Red) + Math.Abs(text.Green - ground.Green) + Math.Abs(text.Blue - ground.Blue);
                if (change > 8) drawn.Add((change, text, ground));
            }
        if (drawn.Count < 12) return null;
        // Pixels at the edge of a letter are only partly covered by it, so its colour is that of the pixel that the text changes most.
        var ink = drawn.MaxBy(static pixel => pixel.Change).Text;
        var contrasts = drawn.Select(pixel => Contrast(ink, pixel.Ground)).Order().ToList();
        return contrasts[contrasts.Count / 10];
    }

    private static float Contrast(SKColor one, SKColor other)
    {
        var (a, b) = (Luminance(one), Luminance(other));
        return (Math.Max(a, b) + 0.05f) / (Math.Min(a, b) + 0.05f);
    }

    private static float Luminance(SKColor color)
    {
        return 0.2126f * Linear(color.Red) + 0.7152f * Linear(color.Green) + 0.0722f * Linear(color.Blue);
        static float Linear(byte part) =>
            part / 255f is var value && value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);
    }

    /// <summary>Controls that cannot be used, or are behind a popup, may be pale.</summary>
    private static bool CanBeUsed(SceneObject at) => at.Parent?.Parent?.Parent?.Name.EndsWith(" Disabled", StringComparison.Ordinal) != true
        && (at.FindAbove<Control>() is not { } control || control.IsUsable
            && (control is not Button button || TouchAreas.Reaches(button, Hand.Middle(button.Rect))));

    /// <summary>Whether something lies over the middle of the text, such as the veil behind a popup or a menu.</summary>
    private static bool IsCovered(Label label)
    {
        // Where touches go through everything, they cannot tell.
        for (var at = label.Object; at is not null; at = at.Parent)
            if (at.Get<UiGroup>() is { CatchesTouches: false } || at.Get<Canvas>() is { CatchesTouches: false }) return false;
        var catches = label.CatchesTouches;
        label.CatchesTouches = true;
        var top = Canvases.At(Hand.Middle(label.Rect));
        label.CatchesTouches = catches;
        return top is { Tint.A: > 0 } && top != label;
    }

    private sealed record Picture(SKColor[] Pixels, int Width, int Height)
    {
        public SKColor this[int x, int y] => Pixels[y * Width + x];

        public static Picture Take()
        {
            using var drawn = SKBitmap.Decode(Window.DevicePicture());
            return new(drawn.Pixels, drawn.Width, drawn.Height);
        }
    }

    internal static string PathOf(SceneObject? at)
    {
        var names = new List<string>();
        for (; at is not null && names.Count < 4; at = at.Parent) names.Insert(0, at.Name);
        return string.Join('/', names);
    }
}
