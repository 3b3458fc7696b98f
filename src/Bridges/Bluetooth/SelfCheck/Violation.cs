/*
 * EngineLog still shows the violation while the given log is switched off.
 */
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth.SelfCheck;

internal static class Violation
{
    public static void Report(ILog log, string text)
    {
        log.Error(text);
        EngineLog.Error(text);
    }
}
