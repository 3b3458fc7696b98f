using Newtonsoft.Json;

namespace App.Data.Serialization;

/// <summary>Reads JSON and skips all null values, so that neither lists nor records contain any.</summary>
internal sealed class WithoutNulls(JsonReader text) : JsonReader
{
    private bool isAhead;

    public static T? Read<T>(string text, JsonSerializerSettings settings) where T : class
    {
        using var reader = Over(text);
        return JsonSerializer.Create(settings).Deserialize<T>(reader);
    }

    public static void Fill(object record, string text, JsonSerializerSettings settings)
    {
        using var reader = Over(text);
        JsonSerializer.Create(settings).Populate(reader, record);
    }

    public override bool Read()
    {
        while (isAhead || text.Read())
        {
            isAhead = false;
            var (token, value) = (text.TokenType, text.Value);
            if (token == JsonToken.Null) continue;
            if (token == JsonToken.PropertyName)
            {
                isAhead = text.Read(); // false if the text ends after the name
                if (isAhead && text.TokenType == JsonToken.Null) continue;
            }
            SetToken(token, value);
            return true;
        }
        SetToken(JsonToken.None);
        return false;
    }

    private static WithoutNulls Over(string text) =>
        new(new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None });
}
