namespace InstructionsLibrary.Reading;

/// <summary>The file is newer or older than what can be read.</summary>
public sealed class VersionException(int major, int minor)
    : Exception(FormattableString.Invariant($"Unsupported QBXF version {major}.{minor}"));
