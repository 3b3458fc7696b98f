using System.Text;
using System.Text.RegularExpressions;
using SDL;
using static SDL.SDL3;

namespace Engine.Machine;

/// <summary>A small window of the system with some sentences, for when the program cannot open its own.</summary>
public static partial class Notice
{
    /// <summary>Returns when the user has closed the window, or at once if none can be opened.</summary>
    public static unsafe void Show(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, InLines(text), null);

    /// <summary>Returns whether the user has chosen to go on; false if the window was closed, or none can be opened.</summary>
    public static unsafe bool Ask(string title, string text, string goOn, string close)
    {
        fixed (byte* titleBytes = Encoding.UTF8.GetBytes(title + '\0'), textBytes = Encoding.UTF8.GetBytes(InLines(text) + '\0'),
            goOnBytes = Encoding.UTF8.GetBytes(goOn + '\0'), closeBytes = Encoding.UTF8.GetBytes(close + '\0'))
        {
            var buttons = stackalloc SDL_MessageBoxButtonData[]
            {
                new() { buttonID = 0, text = closeBytes, flags = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT },
                new() { buttonID = 1, text = goOnBytes, flags = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT },
            };
            var window = new SDL_MessageBoxData
            {
                flags = SDL_MessageBoxFlags.SDL_MESSAGEBOX_WARNING,
                title = titleBytes,
                message = textBytes,
                numbuttons = 2,
                buttons = buttons,
            };
            var chosen = 0;
            return SDL_ShowMessageBox(&window, &chosen) && chosen == 1;
        }
    }

    /// <summary>Some systems show a paragraph in a single line, even if that is wider than the screen.</summary>
    private static string InLines(string text) => LongLines().Replace(text, "$1\n");

    [GeneratedRegex("(?=.{61})(.{1,59}[ 、。，])")]
    private static partial Regex LongLines();
}
