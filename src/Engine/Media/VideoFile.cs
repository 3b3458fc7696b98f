using System.Globalization;
using System.Text.Json;
using Engine.Devices;

namespace Engine.Media;

public enum TrackKind { Audio, Text }

/// <summary>One of a video's sound or subtitle tracks.</summary>
public sealed record MediaTrack(TrackKind Kind, int Index, string Language, string Name);

/// <summary>The properties that a video file reports.</summary>
/// <param name="Width">That of its pictures in memory, which are no finer than the device can show them.</param>
internal sealed record VideoFile(string Path, int Width, int Height, double FrameRate, long FrameCount, MediaTrack[] Tracks)
{
    private const int LongestSide = 2880;

    /// <summary>Replaces every video if no decoder is installed: a still picture that lasts as long as a short clip.</summary>
    public static VideoFile Still(string path) => new(path, 16, 9, 30, 150, []);

    public bool IsStill => Width == 16;

    /// <summary>Reads the file's properties; null if it contains no video.</summary>
    public static VideoFile? Read(string path)
    {
        using var process = VideoProgram.Start("ffprobe",
            ["-v", "quiet", "-protocol_whitelist", "file", "-of", "json", "-show_streams", "-show_format", "file:" + path]);
        if (process is null) return Still(path);
        process.StandardInput.Close();
        var answer = process.StandardOutput.ReadToEnd();
        try
        {
            using var json = JsonDocument.Parse(answer);
            var streams = json.RootElement.TryGetProperty("streams", out var list) ? list.EnumerateArray().ToArray() : [];
            var picture = streams.FirstOrDefault(stream => Text(stream, "codec_type") == "video");
            if (picture.ValueKind != JsonValueKind.Object) return null;
            var (width, height) = (picture.GetProperty("width").GetInt32(), picture.GetProperty("height").GetInt32());
            var rate = Ratio(Text(picture, "avg_frame_rate"));
            if (width <= 0 || height <= 0 || rate is <= 0 or > 240) return null;
            var covering = Math.Max(Device.Pixels.X / width, Device.Pixels.Y / height);
            var scale = Math.Min(Math.Min(1, covering), (double)LongestSide / Math.Max(width, height));
            var seconds = json.RootElement.TryGetProperty("format", out var format) ? Number(Text(format, "duration")) : 0;
            if (seconds <= 0) seconds = Measure(path);
            var frames = (long)Number(Text(picture, "nb_frames"));
            if (frames <= 0) frames = Math.Max(1, (long)Math.Round(seconds * rate));
            return new(path, (int)Math.Round(width * scale), (int)Math.Round(height * scale), rate, frames,
                [.. streams.Select(Track).OfType<MediaTrack>()]);
        }
        catch (Exception error) when (error is JsonException or KeyNotFoundException or InvalidOperationException or FormatException)
        {
            return null;
        }
    }

    /// <summary>Measures the length in seconds by the times of all frames. Live recordings do not report it.</summary>
    private static double Measure(string path)
    {
        using var process = VideoProgram.Start("ffprobe",
        [
            "-v", "quiet", "-protocol_whitelist", "file", "-select_streams", "v:0", "-show_entries", "packet=pts_time,duration_time",
            "-of", "csv=p=0", "file:" + path,
        ]);
        if (process is null) return 0;
        process.StandardInput.Close();
        var (first, end) = (double.MaxValue, 0.0);
        while (process.StandardOutput.ReadLine() is { } line)
        {
            if (line.Split(',') is not [var at, var lasts, ..] || !double.TryParse(at, CultureInfo.InvariantCulture, out var time))
                continue;
            first = Math.Min(first, time);
            end = Math.Max(end, time + Number(lasts));
        }
        return Math.Max(end - first, 0);
    }

    private static MediaTrack? Track(JsonElement stream)
    {
        TrackKind? kind = Text(stream, "codec_type") switch { "audio" => TrackKind.Audio, "subtitle" => TrackKind.Text, _ => null };
        if (kind is null) return null;
        var tags = stream.TryGetProperty("tags", out var found) ? found : default;
        return new(kind.Value, stream.GetProperty("index").GetInt32(), Text(tags, "language"), Text(tags, "title"));
    }

    private static string Text(JsonElement from, string name) =>
        from.ValueKind == JsonValueKind.Object && from.TryGetProperty(name, out var value) ? value.ToString() : "";

    private static double Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    private static double Ratio(string text) =>
        text.Split('/') is [var whole, var part] && Number(part) > 0 ? Number(whole) / Number(part) : 0;
}
