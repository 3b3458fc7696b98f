using static SDL.SDL3;

namespace Engine.Machine;

/// <summary>The system's clipboard; without a window, a clipboard of the program's own.</summary>
public static class Clipboard
{
    private static string own = "";

    static Clipboard() => StaticState.Cleared += static () => own = "";

    public static string Text
    {
        get => Window.IsOpen ? SDL_GetClipboardText() ?? "" : own;
        set
        {
            own = value;
            if (Window.IsOpen) SDL_SetClipboardText(value);
        }
    }
}
