using static SDL.SDL3;

namespace Engine.Machine;

/// <summary>A small window of the system with a sentence, for when the program cannot open its own.</summary>
public static class Notice
{
    /// <summary>Returns when the user has closed the window, or at once if none can be opened.</summary>
    public static unsafe void Show(string title, string sentence) =>
        SDL_ShowSimpleMessageBox(SDL.SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, sentence, null);
}
