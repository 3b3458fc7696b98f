namespace Foundation.Logging;

public enum LogLevel
{
    /// <summary>Not decided yet: everything passes.</summary>
    UNDEFINED = -1,
    VERBOSE,
    DEBUG,
    INFO,
    WARN,
    ERROR,
    FATAL,
    OFF,
}
