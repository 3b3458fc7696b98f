using System.Runtime.InteropServices;

namespace Engine.Devices;

/// <summary>
/// Without a graphics card, the driver draws with the processor and takes tens of megabytes for each picture. The C library
/// gives them back to the system after each, and to get them anew takes longer than all drawing.
/// </summary>
internal static partial class SoftwareDriver
{
    private const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3; // as the C library numbers its options
    private const int Megabyte = 1024 * 1024;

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
            // Another C library, with other habits.
        }
    }

    /// <summary>What was kept for pictures that nobody takes any more: 200 MB after a large set.</summary>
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
