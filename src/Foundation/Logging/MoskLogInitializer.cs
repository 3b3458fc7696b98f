using Engine;
using Engine.Objects;

namespace Foundation.Logging;

/// <summary>Switches the log off when the app's first scene starts; to see log records, raise the level after that.</summary>
public sealed class MoskLogInitializer : Component
{
    private readonly IMoskLogger logger = new MoskLogger<MoskLogInitializer>();

    protected override void Created()
    {
        LogManager.RootLevel = LogLevel.OFF;
        Engine.Time.Settlement.Unhandled += OnPromiseUnhandledException;
    }

    protected override void Destroyed() => Engine.Time.Settlement.Unhandled -= OnPromiseUnhandledException;

    private void OnPromiseUnhandledException(Exception error)
    {
        logger.Error(error.Message);
        EngineLog.Error($"{nameof(OnPromiseUnhandledException)}: {error.Message}");
    }
}
