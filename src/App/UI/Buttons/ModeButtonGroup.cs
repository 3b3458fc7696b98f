using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Buttons that can be shown and hidden as a group. The animator defines how; it follows the flag "IsOn".</summary>
public sealed class ModeButtonGroup : Component
{
    private const string IsOn = "IsOn";

    /// <summary>The buttons rise from the lowest one and sink back behind it.</summary>
    public static readonly StateTable Rising = new StateTable()
        .State("Closed", new Clip("Closed", 0.01f).Pose(static (group, _) => Show(group, 0)))
        .State("Opening", new Clip("Opening", MotionStyle.Slide)
            .Pose(static (group, time) => Show(group, MotionStyle.SlideEase.At(time / MotionStyle.Slide))))
        .State("Closing", new Clip("Closing", MotionStyle.PopOut).Pose(static (group, time) => Show(group, 1 - time / MotionStyle.PopOut)))
        .Go("Closed", "Opening", Condition.On(IsOn))
        .GoAtEnd("Opening", "Closing", Condition.Off(IsOn))
        .GoAtEnd("Closing", "Opening", Condition.On(IsOn));

    private bool isOn;

    [field: Designed] public StateAnimator ButtonGroupAnimator { get; set; } = null!;

    public void TurnOn() => Set(true);
    public void TurnOff() => Set(false);
    public void Toggle() => Set(!isOn);

    protected override void Enabled() => TurnOff();

    private static void Show(SceneObject group, float part)
    {
        for (var i = 0; i < group.ChildCount; i++)
        {
            var button = group.Children[i];
            button.Active = part > 0;
            button.Rect.Position2 = new(0, part * (i + 1) * (Button.Height + Button.Lip + 10));
        }
    }

    private void Set(bool on)
    {
        isOn = on;
        ButtonGroupAnimator.SetFlag(IsOn, on);
    }
}
