using DeviceSdk.Figures;
using Engine.Content;
using Engine.Maths;
using Newtonsoft.Json;

namespace App.Toys.Levels;

public static class GameModeConstants
{
    public const int NoGameMode = GameModeCodes.None;

    /// <summary>The value with which a figure rejects a mode.</summary>
    public const int GameModeRequestRejected = 0xFFFF;
}

/// <summary>A game mode for the figures.</summary>
/// <param name="GameModeActiveHex">The mode's code; 0 means no game mode.</param>
/// <param name="GameModeRequestHex">The code that figures report for the mode.</param>
/// <param name="AnalyticsString">The mode's name in the usage statistics.</param>
/// <param name="GameModeViewData">The display data; null if there is no game mode.</param>
public sealed record GameModeEventData(
    [property: JsonConverter(typeof(HexNumber))] int GameModeActiveHex,
    [property: JsonConverter(typeof(HexNumber))] int GameModeRequestHex = 0,
    string AnalyticsString = "", GameModeViewData? GameModeViewData = null)
{
    public override string ToString() =>
        $"{GameModeViewData?.Title.Replace("MOSK_PLAYCHALLENGES/", "", StringComparison.Ordinal)} [{GameModeActiveHex:X4}]";
}

/// <summary>The display data of a game mode: the addresses of its pictures and the keys of its texts.</summary>
/// <param name="LevelPlayTextTerms">The keys of the texts that are shown during a level.</param>
/// <param name="IsPlaceholder">Whether the mode is announced but cannot be played yet.</param>
public sealed record GameModeViewData(
    string SpriteAddressInactive, string SpriteAddressActive,
    [property: JsonConverter(typeof(HexColor))] Color TopGradientColor,
    [property: JsonConverter(typeof(HexColor))] Color BottomGradientColor,
    [property: JsonConverter(typeof(HexColor))] Color BackgroundColor, [property: JsonConverter(typeof(HexColor))] Color SwirlArmsColor,
    [property: JsonConverter(typeof(HexColor))] Color HandColor,
    string Title, string Description, string LowerTitle, string LowerDescription, IReadOnlyList<string> LevelPlayTextTerms,
    IReadOnlyList<GameModeMediaContent> MediaContents, bool IsHidden = false, bool IsPlaceholder = false);

public sealed record GameModeMediaContent(string ContentAddress, string ThumbnailAddress);

/// <summary>All game modes, including the entry for no game mode.</summary>
public sealed record GameModeEventDataCollection(IReadOnlyList<GameModeEventData> AllGameModes)
{
    public GameModeEventData? NoGameMode => GetGameModeEventDataFromActiveHex(GameModeConstants.NoGameMode);

    public static GameModeEventDataCollection Load() =>
        new(Packaged.Need("GameModes", JsonConvert.DeserializeObject<GameModeEventData[]>));

    /// <summary>Returns null for an unknown code.</summary>
    public GameModeEventData? GetGameModeEventDataFromActiveHex(int code) =>
        AllGameModes.SingleOrDefault(mode => mode.GameModeActiveHex == code);

    /// <summary>Compares only the lowest 16 bits, because figures report signed numbers.</summary>
    public GameModeEventData? GetGameModeEventDataFromRequestHex(int code) =>
        AllGameModes.SingleOrDefault(mode => (ushort)mode.GameModeRequestHex == (ushort)code);
}

internal sealed class HexColor : JsonConverter<Color>
{
    public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue,
        JsonSerializer serializer) =>
        Color.Hex((string)reader.Value!);

    public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) => writer.WriteValue(value.ToString());
}
