using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Template of the yes/no switch.</summary>
[Template]
internal static class YesNoSwitch
{
    private const float Height = 56, Knob = 48;

    private static ToggleAnimator Make()
    {
        var made = SceneObject.NewUi(nameof(YesNoSwitch));
        made.Rect.ExtraSize = new(2 * Height, Height);
        var track = made.Add<Shape>(shape => shape.Corners = Corners.Pill);
        var text = made.PutLabel("Text", "", 18, 700);
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        text.Align = TextAlign.Centre;
        text.Tint = Color.White;
        text.Rect.ExtraSize = new(0, Height);
        var knob = made.Put<Shape>("Knob", shape => shape.Corners = Corners.Pill);
        knob.Rect.Pin(new(0, 0.5f), Vector2.Zero, new(Knob));
        made.Add<ButtonAudio>().Type = ButtonAudio.AudioType.TogglePressed;
        return made.Add<ToggleAnimator>(animator =>
        {
            animator.Toggle = made.Add<Toggle>();
            animator.Image = track;
            animator.KnobRectTransform = knob.Rect;
            animator.TextLabelComponent = text;
        });
    }
}
