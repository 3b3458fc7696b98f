using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Moments.Swap;

/// <summary>An animation for waiting: two bricks hop over each other while a third one ducks. It continues where it was stopped.</summary>
public sealed class ClassicSwapAnimation : Component
{
    private const float Side = 8.5f, Raised = 3.333333f;

    private Sequence? sequence;

    [field: Designed] internal UiRect RedBrick { get; set; } = null!;
    [field: Designed] internal UiRect GreenBrick { get; set; } = null!;
    [field: Designed] internal UiRect BlueBrick { get; set; } = null!;

    /// <summary>Creates the animation. It is about 40 units wide; its object can be scaled.</summary>
    public static ClassicSwapAnimation Make(SceneObject parent) => Lifecycle.Build(() =>
    {
        var root = SceneObject.NewUi("SwapAnimation");
        root.MoveUnder(parent);
        var red = MakeBrick(root, "Red", Color.Hex("EA3021"), new(0, -Raised));
        var green = MakeBrick(root, "Green", Color.Hex("009344"), new(Side, Raised));
        var blue = MakeBrick(root, "Blue", Color.Hex("0070B4"), new(-Side, Raised));
        return root.Add<ClassicSwapAnimation>(one => (one.RedBrick, one.GreenBrick, one.BlueBrick) = (red, green, blue));
    });

    protected override void Created()
    {
        sequence = new Sequence();
        Hop(1);
        Hop(-1);
        sequence.Loop(-1).Keep().Paused();
    }

    protected override void Enabled() => sequence?.Play();
    protected override void Disabled() => sequence?.Pause();

    protected override void Destroyed()
    {
        sequence?.Kill();
        sequence = null;
    }

    private static UiRect MakeBrick(SceneObject parent, string name, Color color, Vector2 place)
    {
        var body = parent.Put<Shape>(name, shape => (shape.Tint, shape.Corners, shape.CatchesTouches) = (color, 1, false));
        body.Rect.Pin(new(0.5f), place, new(15, 6.6f));
        foreach (var x in new[] { -3.75f, 3.75f })
            body.Object.Put<Shape>("Knob", shape =>
            {
                shape.Tint = color;
                shape.Corners = 0.5f;
                shape.CatchesTouches = false;
            }).Rect.Pin(new(0.5f, 1), new(x, 1.6f), new(4.5f, 2.4f));
        return body.Rect;
    }

    /// <param name="s">1 swaps the bricks, −1 swaps them back.</param>
    private void Hop(float s)
    {
        var begin = sequence!.LoopLength;
        Y(RedBrick, 0, 1.04, -13, Ease.InOutQuad);
        Y(RedBrick, 1.04, 0.92, -Raised, Ease.InOutQuad);

        X(GreenBrick, 0, 0.56, 13 * s);
        Y(GreenBrick, 0, 0.56, 11.5f, Ease.InOutQuad);
        X(GreenBrick, 0.56, 0.68, -12.5f * s);
        Y(GreenBrick, 0.56, 0.4, 6, Ease.OutQuad);
        Y(GreenBrick, 1.24, 0.28, 10.5f, Ease.InOutQuad);
        X(GreenBrick, 1.52, 0.56, -Side * s);
        Y(GreenBrick, 1.52, 0.56, Raised, Ease.InOutQuad);
        Turns(GreenBrick, (0.16, -10, Ease.InOutQuad), (0.4, 0, Ease.OutBack), (0.52, -10, Ease.InOutQuad), (0.48, 10, Ease.InOutQuad),
            (0.04, 10, Ease.Linear), (0.64, 0, Ease.InOutSine));

        X(BlueBrick, 0, 0.56, -14.5f * s);
        Y(BlueBrick, 0, 0.56, 18.5f, Ease.InOutQuad);
        Y(BlueBrick, 0.56, 0.36, 20, Ease.InOutQuad);
        X(BlueBrick, 0.56, 0.56, 15.5f * s);
        Y(BlueBrick, 1.12, 0.2, 14.5f, Ease.InOutQuad);
        X(BlueBrick, 1.32, 0.68, Side * s);
        Y(BlueBrick, 1.32, 0.68, Raised, Ease.InOutQuad);
        Turns(BlueBrick, (0.24, 20, Ease.InOutQuad), (0.38, -10, Ease.OutBack), (0.46, 10, Ease.OutQuad), (0.56, -15, Ease.InOutQuad),
            (0.26, 0, Ease.InOutQuad));
        sequence.AppendInterval(0.5);

        void X(UiRect brick, double at, double seconds, float to) =>
            sequence!.Insert(begin + at, Tween.To(() => brick.Position2.X, value => brick.Position2 = brick.Position2 with { X = value },
                to, seconds).With(Ease.InOutQuad));

        void Y(UiRect brick, double at, double seconds, float to, Ease ease) =>
            sequence!.Insert(begin + at, Tween.To(() => brick.Position2.Y, value => brick.Position2 = brick.Position2 with { Y = value },
                to, seconds).With(ease));

        void Turns(UiRect brick, params ReadOnlySpan<(double Seconds, float Degrees, Ease Ease)> turns)
        {
            var at = begin;
            foreach (var (seconds, degrees, ease) in turns)
            {
                sequence!.Insert(at, Tween.To(() => AngleOf(brick), value => brick.LocalAngles = new(0, 0, value), degrees * s, seconds)
                    .With(ease));
                at += seconds;
            }
        }
    }

    private static float AngleOf(UiRect brick) => brick.LocalAngles.Z is > 180 and var large ? large - 360 : brick.LocalAngles.Z;
}
