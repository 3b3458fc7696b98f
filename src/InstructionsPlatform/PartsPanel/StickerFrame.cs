using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace InstructionsPlatform.PartsPanel;

/// <summary>Goes around the picture of a sticker, with the sticker's number on its sheet.</summary>
public sealed class StickerFrame : Component
{
    private const float Beyond = 6, Badge = 24;

    private Label number = null!;

    public void SetStickerId(string id)
    {
        number.Text = id;
        number.Rect.Parent!.Object.Active = id.Length > 0;
    }

    protected override void Created()
    {
        Rect.Fill(-Beyond, -Beyond, -Beyond, -Beyond);
        var outline = Object.Put<OutlinePanel>("Outline", static line => (line.Tint, line.CatchesTouches) = (Colors.Gray300, false));
        outline.Rect.Fill();
        outline.SetRounding(6);
        outline.SetWidth(2);
        var badge = Object.Put<Shape>("Number", static badge => (badge.Corners, badge.Tint, badge.CatchesTouches) = (Corners.Pill, Colors.Gray1300, false));
        badge.Rect.Pin(new(1, 1), new Vector2(Badge / 2 - 2), new(Badge));
        number = badge.Object.Put<Label>("Text", static text =>
            (text.Size, text.SmallestSize, text.Weight, text.Wraps, text.Align, text.Stand, text.Tint, text.CatchesTouches) = (14, 6, 700, false, TextAlign.Centre, TextStand.Capitals, Colors.White, false));
        number.Rect.Fill(3, 3, 3, 3);
    }
}
