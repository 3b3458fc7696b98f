using Bridges.Permissions;
using Engine.Objects;

namespace FigureSimulator.Radio;

/// <summary>
/// Stands in for the native permissions module: every permission is granted, and Bluetooth is on when the simulated adapter
/// is.
/// </summary>
internal sealed class SimulatedPermissions(BluetoothModule bluetooth) : IPermissionsFragment
{
    public bool Grants { get; set; } = true;

    public bool hasPermissions(string[] permissions) => Grants;

    public void requestPermission(string[] permissions) => Tell($"OnPermissionChanged|{string.Join(',', permissions)}|{Grants}");

    public bool hasFeature(string identifier) => identifier != FeatureTypeExtensions.BLUETOOTH_IDENTIFIER || bluetooth.IsSwitchedOn;

    public void requestFeature(string identifier)
    {
        if (identifier == FeatureTypeExtensions.BLUETOOTH_IDENTIFIER) bluetooth.IsSwitchedOn = true;
        TellFeature(identifier);
    }

    public void TellFeature(string identifier) => Tell($"OnFeatureChanged|{identifier}|{hasFeature(identifier)}");

    private static void Tell(string text) => Scenes.Tell("NativeCallbackReceiver", "OnNativeMessageReceived", text);
}
