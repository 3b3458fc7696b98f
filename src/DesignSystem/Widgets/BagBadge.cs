using System.Numerics;
using DesignSystem.Resources;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace DesignSystem.Widgets;

/// <summary>Shows one bag or a row of bags with a number on it. It fills its rectangle, which should be a square.</summary>
public sealed class BagBadge : Component
{
    private const float Shade = 0.2f;

    /// <param name="TextLow">The lower left corner of the number, as a fraction of the picture from the bottom left.</param>
    private readonly record struct BagDisplay(string Icon, Vector2 TextLow, Vector2 TextHigh);

    private static readonly BagDisplay single = new("Bag", new(0.1f, 0.1f), new(0.9f, 0.7f)),
        several = new("Bag", new(0.15f, 0.1f), new(0.85f, 0.7f)), wide = new("BagsWide", new(0.06f, 0.1f), new(0.94f, 0.7f));

    /// <param name="label">For example "7", "1-3" or "10-12". The length of the label selects the picture.</param>
    public void PrintLabel(string label)
    {
        var display = label.Length switch { 1 or 2 => single, 3 => several, _ => wide };
        var icon = Object.Part<Picture>("Icon", static picture => picture.KeepsAspect = true);
        icon.Rect.Fill();
        icon.Sprite = Packaged.Load<Sprite>($"DesignSystem/Badges/{display.Icon}");
        var text = icon.Object.Part<Label>("Label", static text =>
        {
            text.Size = 64;
            text.SmallestSize = 6;
            text.Weight = 700;
            text.Wraps = false;
            text.Align = TextAlign.Centre;
            text.Stand = TextStand.Capitals;
            text.Tint = Color.White;
        });
        text.Rect.Fill();
        (text.Rect.AnchorLow, text.Rect.AnchorHigh) = (display.TextLow, display.TextHigh);
        text.Text = label;
    }

    /// <summary>Shows the bag without its number and darker, because it lies behind others in a stack.</summary>
    /// <param name="others">The number of bags in front of it.</param>
    public void PutBehind(int others)
    {
        var icon = Object.Part<Picture>("Icon");
        icon.Tint = Color.Blend(Color.White, Color.Black, Shade * others);
        icon.Object.Part<Label>("Label").Text = "";
    }

    /// <summary>Takes the badge out of its layout group, so that it can be moved freely.</summary>
    public void SetIgnoreLayout(bool ignore) => Object.GetOrAdd<SizeHints>().IgnoreLayout = ignore;
}
