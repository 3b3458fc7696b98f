using Engine;

namespace Bridges.Permissions;

/// <summary>The API level of the device that the program shows. From 31 on Bluetooth needs no location.</summary>
public static class AndroidVersion
{
    public static int SDK_INT { get; set; } = 33;

    static AndroidVersion() => EngineRun.Cleared += static () => SDK_INT = 33;
}
