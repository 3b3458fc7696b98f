using System.Text;
using Engine.Content;
using Engine.Storage;

namespace Foundation.Versions;

public static class VersionUtil
{
    private const long HighestCode = 2_100_000_000;
    private const string ResourcesLoadVersionFilePath = "Versioning/Version";

    /// <summary>Returns the program's own version, or the one in another packaged text; 0.0.0.0 if none can be read.</summary>
    public static Version Load(string? resourcePath = null) =>
        Packaged.Read(string.IsNullOrEmpty(resourcePath) ? ResourcesLoadVersionFilePath : resourcePath, Version.Parse) ?? new(0, 0, 0, 0);

    /// <summary>Writes a version file, for the tools that build the program.</summary>
    public static void Save(Version version, string path)
    {
        if (!Path.HasExtension(path)) throw new FormatException($"Expected an absolute path including file extension. Received: {path}");
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        SafeFile.Write(path, [.. Encoding.UTF8.Preamble, .. Encoding.UTF8.GetBytes(version.ToString())]);
    }

    /// <summary>Returns the number by which app stores order versions. Parts above 9 overflow into the next one.</summary>
    public static int GetBundleIdentifierCode(Version version)
    {
        var identifierCode = CeilToZero(version.Major) * 1000 + CeilToZero(version.Minor) * 100 + CeilToZero(version.Build) * 10
            + CeilToZero(version.Revision);
        if (identifierCode > HighestCode)
            throw new ArgumentOutOfRangeException(nameof(identifierCode), identifierCode,
                "Identifier code is above the absolute google play store limit.");
        return (int)identifierCode;
    }

    // A part that a version does not specify is −1.
    private static long CeilToZero(int value) => Math.Max(value, 0);
}
