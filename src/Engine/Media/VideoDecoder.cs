using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Pictures;

namespace Engine.Media;

/// <summary>Decodes a video from a given frame on, staying a few frames ahead of the player.</summary>
internal sealed class VideoDecoder : IDisposable
{
    private const int MostAhead = 8;

    private readonly BlockingCollection<Pixel[]> ready = new(MostAhead);
    private readonly ConcurrentBag<Pixel[]> free = [];
    private readonly CancellationTokenSource ending = new();
    private readonly Process? process;

    public VideoDecoder(VideoFile file, long from)
    {
        Next = from;
        process = VideoProgram.Start("ffmpeg",
        [
            "-v", "quiet", "-protocol_whitelist", "file", "-ss",
            FormattableString.Invariant($"{Math.Max(from - 0.25, 0) / file.FrameRate:0.######}"),
            "-i", "file:" + file.Path, "-map", "0:v:0", "-vf",
            FormattableString.Invariant($"fps={file.FrameRate:0.######},scale={file.Width}:{file.Height},vflip"),
            "-f", "rawvideo", "-pix_fmt", "rgba", "pipe:1",
        ]);
        if (process is null) ready.CompleteAdding();
        else new Thread(() => Read(process, file.Width * file.Height)) { IsBackground = true, Name = "Video" }.Start();
    }

    /// <summary>The number of the frame that the next <see cref="TryTake"/> returns.</summary>
    public long Next { get; private set; }

    /// <summary>Whether the last frame has been taken or decoding has ended.</summary>
    public bool IsOver => ready.IsCompleted;

    /// <summary>
    /// Returns the pixels of the next frame, row by row from the bottom. Arrays that are no longer needed go to <see cref="Return"/>.
    /// </summary>
    public bool TryTake(out Pixel[] pixels, TimeSpan patience)
    {
        if (!ready.TryTake(out pixels!, patience)) return false;
        Next++;
        return true;
    }

    public void Return(Pixel[] pixels) => free.Add(pixels);

    public void Dispose()
    {
        if (process is not null) VideoProgram.Stop(process); // first, as the reading thread lets go of it at its end
        ending.Cancel();
    }

    private void Read(Process from, int size)
    {
        try
        {
            var stream = from.StandardOutput.BaseStream;
            while (true)
            {
                var pixels = free.TryTake(out var used) ? used : new Pixel[size];
                var bytes = MemoryMarshal.AsBytes(pixels.AsSpan());
                if (stream.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false) < bytes.Length) break;
                ready.Add(pixels, ending.Token);
            }
        }
        catch (Exception error) when (error is OperationCanceledException or IOException or ObjectDisposedException) { }
        finally
        {
            ready.CompleteAdding();
            from.Dispose();
        }
    }
}
