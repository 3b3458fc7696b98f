using App.UI;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;

namespace Benchmarks.UiTools;

/// <summary>What far more animations than any screen has add to the time of a frame.</summary>
internal sealed class AnimationsBenchmark : IBenchmark
{
    private const int Animations = 500, Frames = 600;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        for (var i = 0; i < Animations; i++)
        {
            var element = SceneObject.NewUi("element").Add<Shape>();
            element.Object.Add<TweenAnimationController>(controller =>
            {
                controller.LoopType = LoopKind.Yoyo;
                controller.Parts =
                [
                    new RectTransformAnchorPosTweenAction { Target = element.Rect, EndValue = new(50, 50), Ease = MotionStyle.SlideEase },
                    new TransformLocalRotateTweenAction { Target = element.Place, EndValue = new(0, 0, 90) },
                    new TweenSequencePart
                    {
                        Operation = ABaseTweenSequencePart.AdditionOperation.Join,
                        Action = new GraphicColorTweenAction { Target = element, EndColor = ColorLibrary.Red },
                    },
                ];
            });
        }
        for (var start = Environment.TickCount64; Environment.TickCount64 - start < 600;) HandClock.Advance(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var time = Measure.Milliseconds(() => HandClock.Advance(Frames * HandClock.FrameTime)) / Frames;
        Limits.Check(time <= 16.7,
            $"  {Animations} animations take {time:0.00} ms of a frame's 16.7 and " +
                $"{(GC.GetAllocatedBytesForCurrentThread() - before) / Frames} bytes");
    }
}
