using Engine;

namespace Bridges.Permissions;

/// <summary>
/// The native permissions module. It sends the user's decisions to the object "NativeCallbackReceiver", method "OnNativeMessageReceived",
/// as text: "OnPermissionChanged|name,name|true" or "OnFeatureChanged|identifier|false".
/// </summary>
public interface IPermissionsFragment
{
    bool hasPermissions(string[] permissions);
    void requestPermission(string[] permissions);
    bool hasFeature(string identifier);
    void requestFeature(string identifier);
}

public static class PermissionsFragment
{
    private static IPermissionsFragment? installed;

    static PermissionsFragment() => StaticState.Cleared += static () => installed = null;

    /// <summary>The module in use. The program sets it at start-up, before permissions are first requested.</summary>
    public static IPermissionsFragment instance
    {
        get => installed ?? throw new InvalidOperationException("No native permissions module is installed.");
        set => installed = value;
    }
}
