namespace Foundation.Logging;

public enum LogLevel
{
    /// <summary>No level has been set yet: every record passes.</summary>
    UNDEFINED = -1,
    VERBOSE,
    DEBUG,
    INFO,
    WARN,
    ERROR,
    FATAL,
    OFF,
}
