using System.Reflection;
using Engine;
using Engine.Content;
using Engine.Devices;
using Engine.Objects;
using Engine.Web;
using ModelToolkit.Utilities;

namespace ModelToolkit.Providers;

/// <summary>The base of a program that shows models: its version, and what the content services know it by.</summary>
public abstract class ZEKOApplication : Component
{
    public const string PlatformTag = "android";

    private const int SmallestMemory = 512, LargestMemory = 2048;
    private static readonly TimeSpan probePatience = TimeSpan.FromSeconds(5);

    [Designed] public AppPreferencesSO? AppPreferences;

    protected AssetProvider? provider;

    public static bool StandaloneMode { get; set; }

    static ZEKOApplication() => StaticState.Cleared += static () => StandaloneMode = false;

    /// <summary>Where the program keeps its bundles.</summary>
    public BundleCache? AppCache { get; set; }

    /// <summary>The device's class: 512, 1024 or 2048 megabytes.</summary>
    public static int MemorySize => DeviceUtils.NearestPowerOfTwo(Math.Clamp(Device.MemoryMegabytes, SmallestMemory, LargestMemory));

    /// <summary>Asks the probe's address. The caller waits for it, 5 seconds at most.</summary>
    public static bool HasInternetConnection
    {
        get
        {
            if (Utils.ConnectivityProbe is "") return false;
            var call = WebCall.Get(Utils.ConnectivityProbe);
            var hasEnded = Task.Run(call.Send).Wait(probePatience);
            if (!hasEnded) call.Abort();
            return hasEnded && call.Result == WebResult.Success;
        }
    }

    public abstract string AppName { get; }
    public virtual AssetProvider? Provider => provider;
    public Version AppVersion { get; private set; } = new(0, 0);

    protected override void Created() => AppVersion = Version.Parse(
        AppPreferences?.AppVersion
        ?? (Packaged.Load<string>(AppName + "/Prefs") is { } preferences ? new Preferences(preferences).GetPrefAsString("Version") : null)
        ?? Assembly.GetEntryAssembly()?.GetName().Version?.ToString() ?? "1.0");
}

/// <summary>Preferences that the program's author sets.</summary>
public abstract class AppPreferencesSO
{
    public virtual string? AppVersion { get; set; }
}

public sealed class ModelSDKPreferencesSO : AppPreferencesSO;
