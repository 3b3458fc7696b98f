using System.Globalization;
using App.Configuration;
using Engine.Devices;
using Foundation.Logging;

namespace Desktop;

/// <summary>What the program can be told when it starts.</summary>
public sealed record StartOptions
{
    public const string Usage = """
        ./run [LINK]
          --device tablet|phone     the device on which the app runs (tablet)
          --density 1|2             its pixels a point (2 on a dense monitor, else 1)
          --monitor INCHES          its size from corner to corner, for parts in their real size, where it does not tell itself
          --data FOLDER             where the user's files are kept
          --services FOLDER         where the services on this machine keep theirs; programs with one folder share them
          --log LEVEL               verbose, debug, info, warn, error, fatal or off; Control+L shows it on the device;
                                    debug also measures how fast figures take their updates
          --link ADDRESS            a link for the app to open
          --store NAME              the app store that it counts as installed from: NoStore, GooglePlay, Amazon, TenCent, Huawei, iOS,
                                    iOSChina or AmazonChina (GooglePlay)
          --watch-radio             reports what breaks the rules between the app and its Bluetooth module
          --developer               with the developers' tools: Control+D on the device, a button in the instructions,
                                    and a console that opens at the first warning
          --protected               the same, with instructions from the service that takes edited ones; it asks who you are
          --offscreen               without a window
        """;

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
