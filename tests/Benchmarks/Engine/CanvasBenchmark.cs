/*
 * Times the engine's canvas against direct Skia calls for the same picture, once on a surface in
 * memory and once on one of the graphics card. Compare lays out the elements, draws them by hand,
 * then moves and draws them through the canvas, and checks the ratio. Both ways draw 20 frames a
 * run and end each with Finish.
 */
using System.Numerics;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Graphics;
using Engine.Layout;
using Engine.Machine;
using SkiaSharp;

namespace Benchmarks.Engine;

/// <summary>500 shapes and texts, 100 of them moving, against the same drawn by hand.</summary>
internal sealed class CanvasBenchmark : IBenchmark
{
    private const int Count = 500, Moving = 100, Frames = 20;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Benchmark", offscreen: true);
        var info = new SKImageInfo(1280, 800, SKColorType.Rgba8888, SKAlphaType.Premul);
        using (var memory = SKSurface.Create(info)) Compare("in memory", memory);
        using (var card = SKSurface.Create(Gpu.Skia, false, info)) Compare("with OpenGL", card);
    }

    private static void Compare(string name, SKSurface surface)
    {
        var canvas = Canvas.New("screen");
        var elements = new Element[Count];
        var places = new Vector2[Count];
        for (var i = 0; i < Count; i++)
        {
            // Makes 20 rows of 25. The last one, 499, lies at (1200, 722), so with its size of 44
            // × 30 and a shift of up to 29 it stays within 1280 × 800.
            places[i] = new(i % 25 * 50, i / 25 * 38);
            // Every third element is a text: 167 texts and 333 shapes, and 34 texts among the 100
            // that move.
            elements[i] = i % 3 == 0
                ? canvas.Object.Put<Label>($"{i}", label => (label.Text, label.Wraps) = ($"Text {i}", false))
                : canvas.Object.Put<Shape>($"{i}", shape => (shape.Corners, shape.Tint) = (8, ColorLibrary.Blue));
            elements[i].Rect.Pin(Vector2.Zero, places[i], new(44, 30));
        }

        using var font = new SKFont(SKFontManager.Default.MatchFamily("Quicksand Medium"), 20)
        {
            Subpixel = true,
            Hinting = SKFontHinting.None,
        };
        using var paint = new SKPaint { IsAntialias = true };
        // Made ahead, so that the drawing by hand doesn't pay for laying out text in each frame.
        var texts = Enumerable.Range(0, Count).Select(i => SKTextBlob.Create($"Text {i}", font)).ToArray();
        var tick = 0;

        var bare = Measure.Milliseconds(() =>
        {
            for (var frame = 0; frame < Frames; frame++)
            {
                tick++;
                surface.Canvas.Clear(SKColors.White);
                for (var i = 0; i < Count; i++)
                {
                    // The canvas counts y upwards from the bottom, Skia downwards from the top. An
                    // element 30 high at y = 0 therefore starts at 800 - 30 = 770.
                    var (x, y) = (places[i].X + (i < Moving ? tick % 30 : 0), 770 - places[i].Y);
                    paint.Color = i % 3 == 0 ? new SKColor(0xFF333333) : new SKColor(0xFF0070B4);
                    if (i % 3 == 0) surface.Canvas.DrawText(texts[i]!, x, y + 22.5f, paint);
                    else surface.Canvas.DrawRoundRect(x, y, 44, 30, 8, 8, paint);
                }
                Finish(surface);
            }
        });
        var bytes = 0L;
        var ours = Measure.Milliseconds(() =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var frame = 0; frame < Frames; frame++)
            {
                tick++;
                // Only the first 100 get a new position; the shift runs from 0 to 29 and starts
                // over, as in the drawing by hand.
                for (var i = 0; i < Moving; i++) elements[i].Rect.Position2 = places[i] + new Vector2(tick % 30, 0);
                surface.Canvas.Clear(SKColors.White);
                // The update has to come before the drawing, which is to show the new positions.
                Canvas.UpdateAll();
                Canvases.DrawAll(surface.Canvas);
                Finish(surface);
            }
            // Keeps the bytes of the last run, for all 20 frames together.
            bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        });
        Limits.Check(ours / bare <= 1.5,
            $"  {name}: {ours / Frames:0.00} ms a frame, {bare / Frames:0.00} by hand, " +
                $"{ours / bare:0.00} times as long (wanted: 1.5 at most); {bytes / Frames} bytes allocated a frame");
        foreach (var text in texts) text?.Dispose();
        // DrawAll would otherwise draw these elements too when the next surface is measured.
        canvas.Object.DestroyNow();
    }

    /// <summary>
    /// Waits until the graphics card has done the work, so that a frame's time includes it.
    /// </summary>
    private static void Finish(SKSurface surface)
    {
        surface.Flush();
        Gpu.Skia.Submit(synchronous: true);
    }
}
