using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.DesignSystem;

/// <summary>
/// The time to create and draw a hundred panels, and a hundred buttons, within one frame, and their cost while nothing
/// changes.
/// </summary>
internal sealed class ManyPanels : IBenchmark
{
    private const int Count = 100;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Panels", offscreen: true);
        var canvas = Canvas.New("Canvas").Object;

        var panels = Measure.Milliseconds(() =>
            Fill(static parent => parent.Put<StylizedPanel>("Panel", static panel => panel.SetRounding(BorderRadius.Md))));
        var buttons = Measure.Milliseconds(
            () => Fill(static parent => ConfigurableButton.GenerateButton(new() { Text = "Next", Icon = Types.Icon.ArrowRight },
                "Button", parent)));
        Limits.Check(panels <= 16 && buttons <= 16,
            $"  {Count} panels: {panels:0.0} ms, {Count} buttons: {buttons:0.0} ms (at most 16 in a frame)");

        Fill(static parent => ConfigurableButton.GenerateButton(new() { Text = "Next" }, "Button", parent));
        HandClock.Advance(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        HandClock.Advance(10);
        Console.WriteLine($"  a frame of their rest takes {(GC.GetAllocatedBytesForCurrentThread() - before) / 600.0:0.0} bytes");

        void Fill<T>(Func<SceneObject, T> make)
        {
            canvas.DestroyNow();
            canvas = Canvas.New("Canvas").Object;
            for (var i = 0; i < Count; i++) make(canvas);
            HandClock.Advance(HandClock.FrameTime);
        }
    }
}
