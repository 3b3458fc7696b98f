using Engine;
using Engine.Controls;
using Engine.Time;

namespace ServiceSdk.Native;

/// <summary>Questions that the device's system asks.</summary>
public sealed class DialogViewBridge
{
    public void ShowDialog(string title, string message, string yesText, string noText, Action? yesAction, Action? noAction)
    {
        Ask().Unawaited();

        async Task Ask() => (await Dialog.Ask(title, message, noText, yesText) == 1 ? yesAction : noAction)?.Invoke();
    }

    /// <summary>
    /// Opens the page on which the device's user changes what the app may do. The virtual device allows everything and has
    /// none.
    /// </summary>
    public void OpenSettings() => EngineLog.Warning("This device has no settings of its own.");
}
