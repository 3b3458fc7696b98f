using Engine.Maths;
using Newtonsoft.Json;

namespace InstructionsPlatform.Chrome;

/// <summary>A colour as RRGGBBAA. An empty text is no colour, and what cannot be read is one that nobody sees.</summary>
public sealed class HexStringColorConverter : JsonConverter<Color>
{
    public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return existingValue;
        var text = reader.Value as string ?? throw new JsonSerializationException($"A colour is a text, not {reader.TokenType}.");
        if (text == "") return existingValue;
        // Short forms give each digit twice.
        if (text.TrimStart('#') is { Length: 3 or 4 } shortForm) text = string.Concat(shortForm.Select(static digit => new string(digit, 2)));
        return Color.TryHex(text, out var color) ? color : Color.Clear;
    }

    public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) =>
        writer.WriteValue(value.AsVector.LengthSquared() < 1e-10f ? "" : value.ToString());
}
