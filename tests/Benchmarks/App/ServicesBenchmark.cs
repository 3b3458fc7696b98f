using System.Diagnostics;
using App.Audio;
using App.Field.Scanning;
using Engine;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>What the app's services cost the main thread, and how long another thread takes to read a QR code.</summary>
internal sealed class ServicesBenchmark : IBenchmark
{
    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Packaged.Load<string>("whatever the program looks for first");
        Console.WriteLine($"  {FirstTime(() => _ = new UIAudio.Configs()):0} ms to find all sounds of the interface, at the first time");
        var view = Templates.Copy<AudioView>();
        var loop = new AudioConfig("loop", new global::Engine.Media.Sound("loop", new short[44100], 1, 44100)) { Loop = true };
        for (var i = 0; i < 20; i++) view.Play(loop);
        Console.WriteLine(
            $"  {Measure.Milliseconds(() => HandClock.Advance(600 * HandClock.FrameTime)) / 600:0.000} ms a frame with 20 sounds");
        view.Stop(loop);

        var photo = new Texture(1280, 720);
        var code = QrPicture.Draw("https://companion.example/go/371/81201/build/pond", 300);
        photo.Edit(pixels =>
        {
            for (var y = 0; y < code.Height; y++)
                code.Pixels().Slice(y * code.Width, code.Width).CopyTo(pixels.AsSpan((200 + y) * 1280 + 500));
        });
        var decoder = new QrDecoder();
        HandClock.Advance(1);
        var main = Measure.Milliseconds(() => decoder.Decode(() => photo), between: () => HandClock.Advance(0.2));
        var whole = Measure.Milliseconds(() =>
        {
            decoder.Decode(() => photo);
            HandClock.Advance(0.2);
        });
        Console.WriteLine($"  {main:0.0} ms of the main thread for a code in a camera's picture, {whole:0} ms until it is read");
    }

    /// <summary>Measures the first call only, because later ones use what it has read.</summary>
    private static double FirstTime(Action action)
    {
        var start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
