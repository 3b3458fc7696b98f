using Engine;
using Engine.Objects;

namespace Bridges.Bluetooth.SelfCheck;

/// <summary>Runs the self-check's routines. Its object survives changes of the scene.</summary>
internal sealed class BleRoutineRunner : Component
{
    private static BleRoutineRunner? runner;

    static BleRoutineRunner() => StaticState.Cleared += static () => runner = null;

    public static BleRoutineRunner GetDefault()
    {
        if (runner.Exists()) return runner;
        var home = new SceneObject(nameof(BleRoutineRunner));
        Scenes.Keep(home);
        return runner = home.Add<BleRoutineRunner>();
    }
}
