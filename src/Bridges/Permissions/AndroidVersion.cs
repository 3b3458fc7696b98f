using Engine;

namespace Bridges.Permissions;

/// <summary>The API level of the virtual device. From 31 on Bluetooth does not need the location permission.</summary>
public static class AndroidVersion
{
    public static int SDK_INT { get; set; } = 33;

    static AndroidVersion() => StaticState.Cleared += static () => SDK_INT = 33;
}
