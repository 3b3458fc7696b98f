namespace Foundation.Versions;

public static class VersionUtil
{
    private const long HighestCode = 2_100_000_000;

    /// <summary>The whole number by which app stores order versions. Parts above 9 run into the next one.</summary>
    public static int GetBundleIdentifierCode(Version version)
    {
        var identifierCode = CeilToZero(version.Major) * 1000 + CeilToZero(version.Minor) * 100 + CeilToZero(version.Build) * 10 + CeilToZero(version.Revision);
        if (identifierCode > HighestCode)
            throw new ArgumentOutOfRangeException(nameof(identifierCode), identifierCode, "Identifier code is above the absolute google play store limit.");
        return (int)identifierCode;
    }

    // A part that a version does not name counts as -1.
    private static long CeilToZero(int value) => Math.Max(value, 0);
}
