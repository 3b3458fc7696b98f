namespace Engine;

/// <summary>
/// The program's own files are damaged. The message is a whole sentence, for whoever has installed it.
/// </summary>
public sealed class DamagedProgramException(string message, Exception? reason = null) : Exception(message, reason);
