using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Decorations;

/// <summary>Arms that turn slowly about their common middle.</summary>
[Template]
public sealed class Swirl : Component
{
    private const int ArmCount = 8;
    private const float SecondsARound = 60;

    [field: Designed] public StateAnimator Animator { get; set; } = null!;
    [field: Designed] public List<Element> Arms { get; set; } = [];

    public void SetColors(Color swirlArmColor)
    {
        foreach (var arm in Arms) arm.Tint = swirlArmColor;
    }

    public void SetActiveAnimation(bool animationOn) => Animator.On = animationOn;

    private static Swirl Make()
    {
        var made = SceneObject.NewUi(nameof(Swirl));
        made.Rect.ExtraSize = new(1000);
        var turning = new StateTable().State("Turning", new Clip("Turning", SecondsARound, loops: true)
            .Pose(static (swirl, time) => swirl.Place.LocalRotation = Turn.FromAngles(0, 0, -360 * time / SecondsARound)));
        return made.Add<Swirl>(swirl =>
        {
            swirl.Animator = made.Add<StateAnimator>(animator => animator.Table = turning);
            for (var i = 0; i < ArmCount; i++)
            {
                var arm = made.Put<SwirlArm>("Arm", arm => arm.CatchesTouches = false);
                arm.Rect.Fill();
                arm.Rect.LocalRotation = Turn.FromAngles(0, 0, 360f / ArmCount * i);
                swirl.Arms.Add(arm);
            }
        });
    }
}
