using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace InstructionsPlatform.Utilities;

/// <summary>
/// The JSON settings for a set's documents: keys are not case-sensitive, unknown keys are skipped, and missing or null values
/// keep the record's defaults.
/// </summary>
public static class ContentJson
{
    private static readonly JsonSerializerSettings settings = new()
    {
        Culture = CultureInfo.InvariantCulture,
        NullValueHandling = NullValueHandling.Ignore,
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,
        ContractResolver = new DefaultContractResolver { NamingStrategy = new CamelCaseNamingStrategy() },
        Converters = { new HexStringColorConverter() },
    };

    /// <summary>Returns null if there is no text.</summary>
    /// <exception cref="JsonException">The text is not a valid document.</exception>
    public static T? Read<T>(string? text) => text is null ? default : JsonConvert.DeserializeObject<T>(text, settings);

    /// <summary>
    /// Writes the record without null values. Keys start with a lower-case letter unless the record defines something else.
    /// </summary>
    public static string Write(object record) => JsonConvert.SerializeObject(record, settings);
}
