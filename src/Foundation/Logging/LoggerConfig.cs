/*
 * Supplies the root level that LogManager uses until one is set; LogManager treats a null result
 * of Load as UNDEFINED.
 */
using Engine.Content;
using Newtonsoft.Json;

namespace Foundation.Logging;

/// <summary>The initial level, from the packaged "Logger Config".</summary>
public sealed class LoggerConfig
{
    private const string ResourceName = "Logger Config";

    /// <summary>
    /// Remains ERROR if the JSON was read but has no such property.
    /// </summary>
    [JsonProperty("defaultLogLevel")] private readonly LogLevel defaultLogLevel = LogLevel.ERROR;

    public LogLevel GetDefaultLogLevel => defaultLogLevel;

    internal static LoggerConfig? Load() =>
        Packaged.Read(ResourceName, JsonConvert.DeserializeObject<LoggerConfig>);
}
