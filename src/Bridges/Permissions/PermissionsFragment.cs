using Engine;

namespace Bridges.Permissions;

/// <summary>
/// The native permissions module. What the user decides it tells the object "NativeCallbackReceiver", method
/// "OnNativeMessageReceived", as a text: "OnPermissionChanged|name,name|true" or "OnFeatureChanged|identifier|false".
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

    static PermissionsFragment() => EngineRun.Cleared += static () => installed = null;

    /// <summary>Whoever puts the program together sets it before permissions are first asked for.</summary>
    public static IPermissionsFragment instance
    {
        get => installed ?? throw new InvalidOperationException("No native permissions module is installed.");
        set => installed = value;
    }
}
