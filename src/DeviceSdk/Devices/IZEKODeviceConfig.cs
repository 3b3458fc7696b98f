using Foundation.Settings;

namespace DeviceSdk.Devices;

public interface IZEKODeviceConfig
{
    /// <summary>Whether a device counts as ready even when it did not answer everything.</summary>
    bool IgnoreFailedInterrogationEvents { get; }

    /// <summary>Nine ASCII characters without which a hub does not restart into its flash loader.</summary>
    string BootModeGuard { get; }
}

public sealed class ZEKODeviceConfig(bool ignoreFailedInterrogationEvents = false) : IZEKODeviceConfig
{
    /// <summary>What simulated hubs accept.</summary>
    public const string SimulatedBootModeGuard = "SIMULATED";

    public bool IgnoreFailedInterrogationEvents { get; set; } = ignoreFailedInterrogationEvents;

    /// <summary>Real hubs accept only what their owner has entered in the settings as "bootModeGuard".</summary>
    public string BootModeGuard => OwnerSettings.Text("bootModeGuard") ?? SimulatedBootModeGuard;
}
