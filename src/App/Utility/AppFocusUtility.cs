/*
 * Turns the engine's focus callback into a flag that can be read and an event that can be listened
 * to. FocusChanged drives both: it stores the new state, then calls the listeners.
 */
using Engine.Injection;
using Engine.Objects;
using Foundation.Logging;

namespace App.Utility;

public interface IAppFocusUtility
{
    bool AppHasFocus { get; }
    void AddFocusListener(Action<bool> listener);
    void RemoveFocusListener(Action<bool> listener);
    void SetWebViewState(bool state);
}

/// <summary>Notifies the app when its window gains or loses the focus.</summary>
public sealed class AppFocusUtility : Component, IAppFocusUtility
{
    private readonly IMoskLogger logger = new MoskLogger<AppFocusUtility>();
    private Action<bool>? focusEvent;

    public bool AppHasFocus { get; private set; } = true;

    public void AddFocusListener(Action<bool> listener) => focusEvent += listener;
    /// <summary>
    /// Delegates are compared by target and method, so pass the same method or stored delegate; a
    /// newly written lambda removes nothing.
    /// </summary>
    public void RemoveFocusListener(Action<bool> listener) => focusEvent -= listener;

    // Does nothing: pages open in the browser, which takes the focus itself.
    public void SetWebViewState(bool state) { }

    protected override void FocusChanged(bool focused)
    {
        logger.Debug($"Focus: {focused}");
        // Set before the event, so that a listener that reads AppHasFocus sees the new value.
        AppHasFocus = focused;
        focusEvent?.Invoke(focused);
    }
}

internal sealed class AppFocusUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<AppFocusUtility>().ToInterfaces().FromNewObject().AtOnce();
}
