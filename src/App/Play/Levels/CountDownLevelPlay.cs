using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.Levels;

/// <summary>Counts down from three before a race.</summary>
public sealed class CountDownLevelPlay : Component
{
    private const int Steps = 3;

    private Tween? animation;

    [field: Designed] public Label Number { get; set; } = null!;

    public void StartAnimation()
    {
        DisableAnimation();
        Object.Active = true;
        var sequence = new Sequence();
        for (var number = Steps; number > 0; number--)
        {
            var shown = number;
            sequence.AppendCall(() => Number.Text = $"{shown}")
                .Append(Tween.Over(1, done => Rect.LocalScale = new(1 - 0.3f * done, 1 - 0.3f * done, 1)));
        }
        animation = sequence.WhenCompleted(() => Object.Active = false).On(this);
    }

    public void DisableAnimation()
    {
        animation?.Kill();
        Object.Active = false;
    }

    internal static CountDownLevelPlay Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var size = Device.IsTablet ? 320 : 180;
        var disc = parent.Put<Shape>("CountDown", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 8));
        disc.Rect.Pin(new(0.5f), default, new(size));
        disc.Rect.Pivot = new(0.5f);
        var label = disc.Object.PutLabel("Number", "3", size * 0.6f, 700);
        (label.Tint, label.Align, label.Stand) = (ColorLibrary.DarkBlue, TextAlign.Centre, TextStand.Capitals);
        label.Rect.Fill();
        disc.Object.Active = false;
        return disc.Object.Add<CountDownLevelPlay>(count => count.Number = label);
    });
}
