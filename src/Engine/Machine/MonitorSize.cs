using System.Numerics;

namespace Engine.Machine;

/// <summary>The size of a monitor, as it reports it to the system. Projectors and virtual monitors often report nothing useful.</summary>
internal readonly record struct MonitorSize(Vector2 Pixels, Vector2 Millimetres)
{
    private const string Connectors = "/sys/class/drm";
    private const float Smallest = 50, Largest = 3000;

    /// <summary>Returns the pixels per inch; null if no monitor reports its size, or if it is unclear which monitor is meant.</summary>
    /// <param name="shown">The resolution that the system uses on the monitor; it tells the monitor from others.</param>
    public static float? DpiOf(Vector2 shown, string connectors = Connectors)
    {
        if (shown.X <= 0 || !Directory.Exists(connectors)) return null;
        var all = Directory.EnumerateDirectories(connectors).Select(static folder => Read(Path.Combine(folder, "edid")))
            .OfType<MonitorSize>().ToArray();
        if (all.Length > 1) all = [.. all.Where(one => one.Pixels == shown || one.Pixels == new Vector2(shown.Y, shown.X))];
        var found = all.Select(one => MathF.Max(shown.X, shown.Y) * 25.4f / MathF.Max(one.Millimetres.X, one.Millimetres.Y)).ToArray();
        return found.Length > 0 && found.Max() - found.Min() < 1 ? found[0] : null;
    }

    /// <summary>Reads a monitor's description; null if it is missing or makes no sense.</summary>
    public static MonitorSize? Read(ReadOnlySpan<byte> description)
    {
        if (description.Length < 128 || !description[..8].SequenceEqual<byte>([0, 255, 255, 255, 255, 255, 255, 0])) return null;
        var sum = 0;
        foreach (var one in description[..128]) sum += one;
        var timing = description[54..72]; // of the monitor's preferred resolution
        if (sum % 256 != 0 || (timing[0], timing[1]) == (0, 0)) return null;
        var pixels = new Vector2(timing[2] | (timing[4] & 0xF0) << 4, timing[5] | (timing[7] & 0xF0) << 4);
        var size = new Vector2(timing[12] | (timing[14] & 0xF0) << 4, timing[13] | (timing[14] & 0x0F) << 8);
        // Some monitors give an aspect ratio here instead of a size. The size in whole centimetres is stored elsewhere.
        if (size.X < Smallest || size.Y < Smallest) size = new Vector2(description[21], description[22]) * 10;
        return size is { X: >= Smallest and <= Largest, Y: >= Smallest and <= Largest } && pixels is { X: > 0, Y: > 0 }
            ? new(pixels, size)
            : null;
    }

    private static MonitorSize? Read(string file)
    {
        try { return File.Exists(file) ? Read(File.ReadAllBytes(file)) : null; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }
}
