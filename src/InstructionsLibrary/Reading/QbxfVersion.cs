namespace InstructionsLibrary.Reading;

/// <summary>The version of the exchange format that a file's root element gives.</summary>
public readonly record struct QbxfVersion(int Major, int Minor)
{
    internal static QbxfVersion Read(Element root) => new(root.ReadInt("versionMajor"), root.ReadInt("versionMinor"));

    internal bool IsAtLeast(int major, int minor) => Major > major || Major == major && Minor >= minor;
}
