using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Experience.Sessions;

public interface IAppEvents
{
    /// <summary>True when the app goes to the background, false when it comes back.</summary>
    event Action<bool>? OnAppPause;

    /// <summary>Every frame while a key, a finger or a button is down.</summary>
    event Action? ReceivedInput;
}

public sealed class TimelineSessionAppEvents : Component, IAppEvents, IDisposable
{
    public event Action<bool>? OnAppPause;
    public event Action? ReceivedInput;

    public void Dispose() => Object.Destroy();

    protected override void EachFrame()
    {
        if (Keys.AnyHeld || ExternalInput.AnyKey || IsTouched()) ReceivedInput?.Invoke();
    }

    protected override void Paused(bool paused) => OnAppPause?.Invoke(paused);

    /// <summary>Whoever still listens was building when the program ended: it does not come back.</summary>
    protected override void Destroyed() => OnAppPause?.Invoke(true);

    private static bool IsTouched()
    {
        foreach (var pointer in Pointers.All)
            if (pointer.IsDown) return true;
        return false;
    }
}
