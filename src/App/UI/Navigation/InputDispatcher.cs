using Engine;
using Engine.Input;
using Engine.Objects;

namespace App.UI.Navigation;

/// <summary>Lets touches reach the app's user interface while it is switched on. There is one at a time.</summary>
public sealed class InputDispatcher : Component
{
    private static InputDispatcher? current;

    static InputDispatcher() => StaticState.Cleared += static () => current = null;

    public static InputDispatcher? Current => current.Exists() ? current : null;

    protected override void Created() => current = Current ?? this;

    protected override void Enabled()
    {
        current = Current ?? this;
        Pointers.On = true;
    }

    protected override void Disabled()
    {
        if (Current != this) return;
        current = null;
        Pointers.On = false;
    }

    protected override void Destroyed()
    {
        // Without a dispatcher input is on again, so that what follows reacts to touches.
        if (Current is null) Pointers.On = true;
    }
}
