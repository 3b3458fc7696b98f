using Engine;
using Engine.Storage;

namespace Foundation.Logging.Appenders;

/// <summary>
/// Writes a new file in each run and keeps a copy of the previous one. Only the user can read it, because it contains device addresses.
/// </summary>
public sealed class FileLogAppender : ILogAppender, IDisposable
{
    private readonly Lock writing = new();
    private StreamWriter? writer;

    public FileLogAppender(string filenamePrefix)
    {
        LogFileName = Path.Combine(Folders.Data, filenamePrefix + ".log");
        LogFileNamePrevious = Path.Combine(Folders.Data, filenamePrefix + "-previous.log");
        try
        {
            if (File.Exists(LogFileName)) File.Copy(LogFileName, LogFileNamePrevious, overwrite: true);
            writer = Open(FileMode.Create);
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { EngineLog.Warning($"No log can be written: {error.Message}"); }
    }

    public string LogFileName { get; }
    public string LogFileNamePrevious { get; }
    public LogLevel LevelFilter { get; set; } = LogLevel.VERBOSE;

    public void Print(LogMessage message)
    {
        if (message.Level < LevelFilter) return;
        var line = message.Exception is { } exception
            ? SecretSegment.Hide($"{exception}\n{exception.StackTrace}")
            : $"{message.Level}: {LogLine.Of(message)}";
        lock (writing)
        {
            try
            {
                writer?.WriteLine(line);
                writer?.Flush();
            }
            catch (IOException) { } // on a full disk only the log line is lost
        }
    }

    public void CloseLogFile()
    {
        lock (writing)
        {
            try { writer?.Dispose(); }
            catch (IOException) { }
            writer = null;
        }
    }

    /// <summary>Opens the file again and appends to it. While another program has locked it, nothing is written.</summary>
    public void ReOpenLogFile()
    {
        lock (writing)
        {
            writer?.Dispose();
            writer = null;
            try { writer = Open(FileMode.Append); }
            catch (IOException error) when (SafeFile.IsInUse(error)) { }
        }
    }

    public void Dispose() => CloseLogFile();

    private StreamWriter Open(FileMode mode)
    {
        var options = new FileStreamOptions { Mode = mode, Access = FileAccess.Write, Share = FileShare.Read };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new StreamWriter(LogFileName, options);
    }
}
