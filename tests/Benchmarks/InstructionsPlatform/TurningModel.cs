/*
 * Measures how smoothly a model of up to 1000 bricks turns under a finger, and how little it works
 * once it stands still. The base class loads the set and calls Turn, which builds the step view,
 * shows the bricks and drags the finger for six seconds with one check for each. Then it lets go,
 * waits, and compares processor time with elapsed time.
 */
using System.Diagnostics;
using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using RenderingCore.Quality;

namespace Benchmarks.InstructionsPlatform;

/// <summary>A finger turns the largest set, by the machine's clock.</summary>
internal sealed class TurningModel() : TurningView("81501")
{
    private const int Seconds = 6, Bricks = 1000;

    protected override async Task Turn(TimelineContext timeline)
    {
        var view = new ControlFactory(this, this)
            .Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full), new(),
                Canvas.New("Experience").Rect);
        var info = timeline.TimelineData.Steps[^1].MainView;
        view.Setup(timeline.TimelineData.SceneBricksList);
        view.HideBricks(0);
        var bricks = timeline.TimelineData.SceneBricksList.Take(Bricks).ToArray();
        view.ShowBricks(bricks, 0);
        view.SetGesturesReferenceCameraData(info.CameraData!);
        view.MoveCamera(info.CameraData!, 0);
        await Frames.Delay(1);

        var (at, pictures, times) = (new Vector2(300, 300), 0, new List<double>());
        Hand.Press(at);
        for (var second = 0; second < Seconds; second++)
        {
            pictures = 0;
            var (begun, work) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
            while (Stopwatch.GetElapsedTime(begun).TotalSeconds < 1)
            {
                // The finger moves 4 units a frame and turns back every second, so it stays near
                // its start instead of wandering off.
                Hand.Move(at += new Vector2(second % 2 == 0 ? 4 : -4, 0));
                await Frames.Next();
                pictures++;
            }
            // The last frame ends a little after the second is over, so the real duration is used:
            // 31 pictures in 1.02 s are 30.4 a second.
            times.Add(pictures / Stopwatch.GetElapsedTime(begun).TotalSeconds);
            Limits.Check(times[^1] >= 30,
                $"  {bricks.Length} bricks: {times[^1]:0} pictures a second (wanted: 30), " +
                    $"{(Environment.CpuUsage.TotalTime - work).TotalMilliseconds / pictures:0} ms of all processors each, " +
                    $"{QualityManager.MovingTier}");
        }
        Hand.Release(at);

        await Frames.RealDelay(6); // until the model has stopped and its picture is refined
        var (still, before) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
        await Frames.RealDelay(Seconds);
        // Processor time over elapsed time: 0.12 s of work in 6 s is 0.02, just within the limit.
        var share = (Environment.CpuUsage.TotalTime - before) / Stopwatch.GetElapsedTime(still);
        Limits.Check(share <= 0.02,
            $"  standing still: {share:P1} of a core (at most 2 %)");
    }
}
