using Newtonsoft.Json;

namespace Foundation.Text;

/// <summary>
/// Finds damaged names in records: these can still be read as a whole, but the value of such a name would silently get lost.
/// </summary>
public static class DamagedNames
{
    /// <summary>
    /// Whether the record has something that the program does not know, in contrast to its copy. Names of older or newer programs stand in
    /// both.
    /// </summary>
    public static bool AreIn<T>(string record, string copy, JsonSerializerSettings? settings = null) =>
        record != copy && Unknown<T>(record, settings) is { Count: > 0 } unknown && !unknown.IsSubsetOf(Unknown<T>(copy, settings));

    private static HashSet<string> Unknown<T>(string text, JsonSerializerSettings? settings)
    {
        var found = new HashSet<string>();
        var strict = new JsonSerializerSettings(settings ?? new()) { MissingMemberHandling = MissingMemberHandling.Error };
        strict.Error += (_, fault) =>
        {
            if (fault.ErrorContext.Member is string name) found.Add(name);
            fault.ErrorContext.Handled = true;
        };
        JsonConvert.DeserializeObject<T>(text, strict);
        return found;
    }
}
