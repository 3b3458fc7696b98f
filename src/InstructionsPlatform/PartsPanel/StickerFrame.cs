using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Objects;

namespace InstructionsPlatform.PartsPanel;

/// <summary>A frame around the picture of a sticker, with the sticker's number on its sheet.</summary>
public sealed class StickerFrame : Component
{
    /// <summary>The size of the frame relative to the picture.</summary>
    public const float Share = 1.3f;

    private OutlinePanel outline = null!;
    private Shape badge = null!;
    private Label number = null!;

    public void SetStickerId(string id)
    {
        number.Text = id;
        badge.Object.Active = id.Length > 0;
    }

    /// <summary>Scales the frame to the picture's size in points.</summary>
    public void FitAround(Vector2 picture)
    {
        var side = MathF.Min(picture.X, picture.Y);
        var (beyond, size) = (Math.Clamp(side * 0.12f, 1.5f, 6), Math.Clamp(side * 0.75f, 18, 24)); // smaller numbers cannot be read
        Rect.Fill(-beyond, -beyond, -beyond, -beyond);
        outline.SetRounding(beyond);
        outline.SetWidth(MathF.Min(beyond / 2, 2));
        var covered = MathF.Min(size / 2, side * 0.45f);
        badge.Rect.Pin(new(1, 1), new Vector2(size - covered - beyond / 2), new(size));
    }

    protected override void Created()
    {
        outline = Object.Put<OutlinePanel>("Outline", static line => (line.Tint, line.CatchesTouches) = (Colors.Gray300, false));
        outline.Rect.Fill();
        badge = Object.Put<Shape>("Number", static badge =>
        {
            badge.Corners = Corners.Pill;
            badge.Tint = Colors.Gray1300;
            badge.CatchesTouches = false;
        });
        number = badge.Object.Put<Label>("Text", static text =>
        {
            text.Size = 14;
            text.SmallestSize = 4;
            text.Weight = 700;
            text.Wraps = false;
            text.Align = TextAlign.Centre;
            text.Stand = TextStand.Capitals;
            text.Tint = Colors.White;
            text.CatchesTouches = false;
        });
        number.Rect.Fill(1, 1, 1, 1);
    }
}
