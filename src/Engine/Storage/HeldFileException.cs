namespace Engine.Storage;

/// <summary>
/// A file or folder with the user's things exists, but cannot be used, so that the program cannot run: whoever went on without it would
/// take it for empty.
/// </summary>
public sealed class HeldFileException(string place, Exception reason) : Exception($"{place} cannot be used: {reason.Message}", reason)
{
    public string Place => place;

    /// <summary>Whether another program has it. Otherwise this one is not allowed to use it.</summary>
    public bool IsInUse { get; } = SafeFile.IsInUse(reason);
}
