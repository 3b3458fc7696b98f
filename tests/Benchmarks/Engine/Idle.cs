/*
 * Measures how much processor time a page of 500 unchanging labels takes, and compares it with a
 * thread that only sleeps and wakes. The sleeping is measured first, before the engine starts.
 * Watch then runs alongside the loop, measures five seconds, leaves its results in variables of
 * Run and ends the loop.
 */
using System.Diagnostics;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.Engine;

/// <summary>The load of a page without any input, against a thread that only wakes up as often.</summary>
internal sealed class Idle : IBenchmark
{
    private const double Seconds = 5;

    public void Run()
    {
        var before = Now();
        // Wakes 300 times, 16 ms or more apart, so it takes at least 4.8 s.
        for (var i = 0; i < Seconds * 60; i++) Thread.Sleep(16);
        var bare = ShareSince(before);

        using var run = EngineRun.Start();
        Window.Open("Idle", offscreen: true);
        var canvas = Canvas.New("Canvas");
        // Fills 25 rows of 20, from (-600, -380) to (540, 340).
        for (var i = 0; i < 500; i++)
            canvas.Object.PutLabel("Text", $"Text {i}").Rect.Position2 = new(i % 20 * 60 - 600, i / 20 * 30 - 380);
        var (share, drawn) = (0.0, 0);
        // Started before Play, which returns only after Watch has called Quit.
        Watch().Unawaited();
        run.Play();
        Limits.Check(share <= 2,
            $"  a still page: {share:0.0} % of a core (at most 2), {drawn} pictures; a thread that only wakes up as often: {bare:0.0} %");

        async Task Watch()
        {
            await Frames.RealDelay(1); // all is drawn and compiled
            // Counts the frames for which a redraw is asked, looked at just before the drawing.
            using var counting = Loop.Every(Phase.BeforeDraw, () => drawn += Redraw.IsAsked ? 1 : 0);
            var start = Now();
            await Frames.RealDelay(Seconds);
            share = ShareSince(start);
            Loop.Quit();
        }
    }

    private static (TimeSpan Worked, long At) Now()
    {
        using var process = Process.GetCurrentProcess();
        return (process.TotalProcessorTime, Stopwatch.GetTimestamp());
    }

    /// <summary>
    /// Gives percent of one core for the whole process: 0.1 s of work in 5 s is 2 %. Several busy
    /// threads can add up to more than 100 %.
    /// </summary>
    private static double ShareSince((TimeSpan Worked, long At) start) =>
        (Now().Worked - start.Worked) / Stopwatch.GetElapsedTime(start.At) * 100;
}
