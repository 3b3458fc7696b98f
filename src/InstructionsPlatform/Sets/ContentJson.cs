using System.Globalization;
using InstructionsPlatform.Chrome;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace InstructionsPlatform.Sets;

/// <summary>
/// The dialect of a set's documents: letter case does not matter in keys, unknown keys are skipped, and what is missing or
/// null leaves the record's own default.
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

    /// <summary>None when the text is empty.</summary>
    /// <exception cref="JsonException">The text is no such document.</exception>
    public static T? Read<T>(string? text) => text is null ? default : JsonConvert.DeserializeObject<T>(text, settings);

    /// <summary>Without nulls; keys begin in lower case unless the record says otherwise.</summary>
    public static string Write(object record) => JsonConvert.SerializeObject(record, settings);
}
