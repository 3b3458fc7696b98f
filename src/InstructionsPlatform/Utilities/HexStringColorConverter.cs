using Engine.Maths;
using Newtonsoft.Json;

namespace InstructionsPlatform.Utilities;

/// <summary>Reads and writes a colour as RRGGBBAA. An empty text is null; an invalid one becomes a transparent colour.</summary>
public sealed class HexStringColorConverter : JsonConverter<Color>
{
    public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return existingValue;
        var text = reader.Value as string ?? throw new JsonSerializationException($"A colour is a text, not {reader.TokenType}.");
        if (text == "") return existingValue;
        // Short forms have one digit per channel, which is doubled.
        if (text.TrimStart('#') is { Length: 3 or 4 } shortForm)
            text = string.Concat(shortForm.Select(static digit => new string(digit, 2)));
        return Color.TryHex(text, out var color) ? color : Color.Clear;
    }

    public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) =>
        writer.WriteValue(value.AsVector.LengthSquared() < 1e-10f ? "" : value.ToString());
}
