using Engine;

namespace App.Configuration;

/// <summary>Developer options that are set on the command line. Users have the defaults.</summary>
public static class DeveloperMode
{
    /// <summary>The store of the virtual device's system.</summary>
    private const AppStoreType DeviceStore = AppStoreType.GooglePlay;

    static DeveloperMode() => StaticState.Cleared += static () => (IsOn, IsContentProtected, Store) = (false, false, DeviceStore);

    /// <summary>Whether developer tools are shown over the app and the building instructions.</summary>
    public static bool IsOn { get; set; }

    /// <summary>Whether instructions come from the protected service, which accepts edited ones.</summary>
    public static bool IsContentProtected { get; set; }

    /// <summary>The store from which the app counts as installed. It has to be set before the app's first scene opens.</summary>
    public static AppStoreType Store { get; set; } = DeviceStore;
}
