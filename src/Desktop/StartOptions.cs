using System.Globalization;
using App.Configuration;
using Engine.Devices;
using Foundation.Logging;

namespace Desktop;

/// <summary>What the program can be told when it starts.</summary>
public sealed record StartOptions
{
    /// <summary>What stands in Usage.txt, which ./run shows without building the program.</summary>
    public static string Usage
    {
        get
        {
            using var text = new StreamReader(typeof(StartOptions).Assembly.GetManifestResourceStream("Usage.txt")!);
            return text.ReadToEnd();
        }
    }

    public DeviceModel Device { get; init; } = DeviceModel.Tablet;

    /// <summary>Null takes the monitor's own.</summary>
    public int? Density { get; init; }

    /// <summary>The monitor's diagonal in inches.</summary>
    public float? Monitor { get; init; }
    public string? Data { get; init; }

    /// <summary>Null for the folder that all programs of this account share.</summary>
    public string? Services { get; init; }
    public LogLevel? Log { get; init; }
    public string Link { get; init; } = "";

    /// <summary>Null for the device's own store.</summary>
    public AppStoreType? Store { get; init; }

    /// <summary>The address of the bus with the Bluetooth service; null for the machine's own.</summary>
    public string? RadioBus { get; init; }
    public bool WatchesRadio { get; init; }
    public bool IsOffscreen { get; init; }
    public bool IsForDevelopers { get; init; }
    public bool IsContentProtected { get; init; }

    /// <summary>Null if an argument is not understood; the fault is then a sentence that says why.</summary>
    public static StartOptions? Read(IReadOnlyList<string> words, out string fault)
    {
        var options = new StartOptions();
        fault = "";
        for (var i = 0; i < words.Count; i++)
        {
            var (word, next) = (words[i], i + 1 < words.Count ? words[i + 1] : "");
            var read = word switch
            {
                "--offscreen" => options with { IsOffscreen = true },
                "--watch-radio" => options with { WatchesRadio = true },
                "--developer" => options with { IsForDevelopers = true },
                "--protected" => options with { IsForDevelopers = true, IsContentProtected = true },
                "--device" => DeviceModel.ByName(next) is { } device ? options with { Device = device } : null,
                "--density" => next is "1" or "2" ? options with { Density = next[0] - '0' } : null,
                // Read before the program's culture is set, and people write 13.3 or 13,3.
                "--monitor" => float.TryParse(next.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out var inches)
                    && inches is >= 3 and <= 200 ? options with { Monitor = inches } : null,
                "--data" => next.Length > 0 ? options with { Data = next } : null,
                "--services" => next.Length > 0 ? options with { Services = next } : null,
                "--log" => Named<LogLevel>(next) is { } level and not LogLevel.UNDEFINED ? options with { Log = level } : null,
                "--store" => Named<AppStoreType>(next) is { } store ? options with { Store = store } : null,
                "--link" => next.Length > 0 ? options with { Link = next } : null,
                ['-', ..] => null,
                _ => options with { Link = word },
            };
            if (read is null)
            {
                fault = word is not ("--device" or "--density" or "--monitor" or "--data" or "--services" or "--log" or "--store"
                    or "--link")
                    ? $"There is no option {word}."
                    : next.Length == 0 ? $"{word} needs a value."
                    : $"{word} does not know \"{next}\".";
                return null;
            }
            options = read;
            if (word is not ("--offscreen" or "--watch-radio" or "--developer" or "--protected") && word.StartsWith('-')) i++;
        }
        return options;
    }

    /// <summary>Returns the value with this name, and null for anything else, such as a number.</summary>
    private static T? Named<T>(string name) where T : struct, Enum =>
        Enum.TryParse<T>(name, ignoreCase: true, out var value) && name.Equals($"{value}", StringComparison.OrdinalIgnoreCase)
            ? value : null;
}
