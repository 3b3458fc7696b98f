using SDL;
using Silk.NET.Core.Loader;
using Silk.NET.OpenGL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Devices;

/// <summary>The one OpenGL context and Skia's use of it. There is none without a window.</summary>
internal static unsafe class Gpu
{
    private static GL? gl;
    private static GRContext? skia;
    private static GRGlInterface? functions;

    public static bool IsThere => gl is not null;
    public static GL Gl => gl ?? throw new InvalidOperationException("There is no window to draw with.");
    public static GRContext Skia => skia ?? throw new InvalidOperationException("There is no window to draw with.");

    /// <summary>Tells Skia that others have used the context since it drew last.</summary>
    public static void BackToSkia() => Skia.ResetContext();

    public static void Open()
    {
        gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        // Skia takes names with "egl" for functions of the display and crashes on what it then finds.
        functions = GRGlInterface.CreateOpenGl(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        skia = GRContext.CreateGl(functions) ?? throw new InvalidOperationException("The graphics driver is too old: OpenGL 4.5 is needed.");
    }

    public static void Close()
    {
        skia?.Dispose();
        functions?.Dispose();
        gl?.Dispose();
        (skia, functions, gl) = (null, null, null);
    }
}
