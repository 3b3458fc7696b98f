using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tracking.Sessions;

public interface IAppEvents
{
    /// <summary>Raised with true when the app goes to the background, and with false when it comes back.</summary>
    event Action<bool>? OnAppPause;

    /// <summary>Raised in every frame in which a key, a finger or a mouse button is down.</summary>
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

    /// <summary>The program ends. Sessions that still listen are treated as paused, so that they are saved.</summary>
    protected override void Destroyed() => OnAppPause?.Invoke(true);

    private static bool IsTouched()
    {
        foreach (var pointer in Pointers.All)
            if (pointer.IsDown) return true;
        return false;
    }
}
