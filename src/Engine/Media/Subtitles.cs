using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine.Media;

/// <summary>One text of a subtitle track, with its start and end in seconds.</summary>
internal readonly record struct Subtitle(double From, double Until, string Text);

internal static partial class Subtitles
{
    public static Subtitle[] Read(string path, MediaTrack track)
    {
        using var process = VideoProgram.Start("ffmpeg",
            ["-v", "quiet", "-protocol_whitelist", "file", "-i", "file:" + path, "-map", $"0:{track.Index}", "-f", "webvtt", "pipe:1"]);
        if (process is null) return [];
        process.StandardInput.Close();
        return Parse(process.StandardOutput.ReadToEnd());
    }

    /// <summary>Parses blocks separated by empty lines, each with a line of two times and lines of text.</summary>
    internal static Subtitle[] Parse(string text)
    {
        var found = new List<Subtitle>();
        foreach (var block in text.ReplaceLineEndings("\n").Split("\n\n"))
        {
            var lines = block.Trim('\n').Split('\n');
            var times = Array.FindIndex(lines, line => line.Contains("-->"));
            if (times < 0 || lines[times].Split("-->") is not [var from, var until]) continue;
            if (Seconds(from) is not { } begin || Seconds(until.Trim().Split(' ')[0]) is not { } end) continue;
            found.Add(new(begin, end, Tag().Replace(string.Join('\n', lines[(times + 1)..]), "")));
        }
        return [.. found];
    }

    private static double? Seconds(string time)
    {
        var seconds = 0.0;
        foreach (var part in time.Trim().Split(':'))
        {
            if (!double.TryParse(part, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number)) return null;
            seconds = seconds * 60 + number;
        }
        return seconds;
    }

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tag();
}
