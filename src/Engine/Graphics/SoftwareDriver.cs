using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine.Graphics;

/// <summary>
/// Without a graphics card, Mesa's driver renders on the processor and allocates tens of megabytes for each frame. By default the C library
/// returns them to the system after each frame, and allocating them again takes longer than the drawing itself.
/// </summary>
internal static partial class SoftwareDriver
{
    private const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3; // option numbers of the C library
    private const int Megabyte = 1024 * 1024;

    /// <summary>Makes Mesa draw on the processor, for all that this process draws from now on.</summary>
    public static void Choose()
    {
        SDL_setenv_unsafe("LIBGL_ALWAYS_SOFTWARE", "1", 1);
        SDL_setenv_unsafe("GALLIUM_DRIVER", "llvmpipe", 1);
        SDL_setenv_unsafe("__GLX_VENDOR_LIBRARY_NAME", "mesa", 1); // in place of a graphics card's own driver
    }

    public static void KeepMemory(string renderer)
    {
        if (!OperatingSystem.IsLinux() || !renderer.Contains("llvmpipe", StringComparison.Ordinal)) return;
        try
        {
            SetOption(MapThreshold, 32 * Megabyte);
            SetOption(TrimThreshold, 512 * Megabyte);
            SetOption(TopPad, 64 * Megabyte);
        }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException)
        {
            // Another C library, whose allocator behaves differently.
        }
    }

    /// <summary>Returns the memory kept for frames that are no longer needed to the system: 200 MB after a large set.</summary>
    public static void GiveMemoryBack()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = Trim(0); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keep);
}
