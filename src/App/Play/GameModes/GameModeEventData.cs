using App.Play.Events;
using Engine.Content;
using Engine.Maths;
using Newtonsoft.Json;

namespace App.Play.GameModes;

public static class GameModeConstants
{
    public const int NoGameMode = 0;

    /// <summary>The 16 bits with which a figure refuses a mode.</summary>
    public const int GameModeRequestRejected = 0xFFFF;
}

/// <summary>A mode in which the figures can play.</summary>
/// <param name="GameModeActiveHex">Its code; 0 stands for no game mode.</param>
/// <param name="GameModeRequestHex">The code by which figures report it.</param>
/// <param name="AnalyticsString">Its name in usage statistics.</param>
/// <param name="GameModeViewData">What screens show; none for no game mode.</param>
public sealed record GameModeEventData(
    [property: JsonConverter(typeof(HexNumber))] int GameModeActiveHex, [property: JsonConverter(typeof(HexNumber))] int GameModeRequestHex = 0,
    string AnalyticsString = "", GameModeViewData? GameModeViewData = null)
{
    public override string ToString() => $"{GameModeViewData?.Title.Replace("MOSK_PLAYCHALLENGES/", "", StringComparison.Ordinal)} [{GameModeActiveHex:X4}]";
}

/// <summary>How a game mode looks, and the keys of what is said about it. Pictures are named by their addresses.</summary>
/// <param name="LevelPlayTextTerms">What is called out during a level.</param>
/// <param name="IsPlaceholder">Announced, but not to be played yet.</param>
public sealed record GameModeViewData(
    string SpriteAddressInactive, string SpriteAddressActive,
    [property: JsonConverter(typeof(HexColor))] Color TopGradientColor, [property: JsonConverter(typeof(HexColor))] Color BottomGradientColor,
    [property: JsonConverter(typeof(HexColor))] Color BackgroundColor, [property: JsonConverter(typeof(HexColor))] Color SwirlArmsColor,
    [property: JsonConverter(typeof(HexColor))] Color HandColor,
    string Title, string Description, string LowerTitle, string LowerDescription, IReadOnlyList<string> LevelPlayTextTerms,
    IReadOnlyList<GameModeMediaContent> MediaContents, bool IsHidden = false, bool IsPlaceholder = false);

public sealed record GameModeMediaContent(string ContentAddress, string ThumbnailAddress);

/// <summary>All modes; one of them is none.</summary>
public sealed record GameModeEventDataCollection(IReadOnlyList<GameModeEventData> AllGameModes)
{
    public GameModeEventData? NoGameMode => GetGameModeEventDataFromActiveHex(GameModeConstants.NoGameMode);

    public static GameModeEventDataCollection Load() => new(JsonConvert.DeserializeObject<GameModeEventData[]>(Packaged.Load<string>("GameModes")!)!);

    /// <summary>None for an unknown code.</summary>
    public GameModeEventData? GetGameModeEventDataFromActiveHex(int code) => AllGameModes.SingleOrDefault(mode => mode.GameModeActiveHex == code);

    /// <summary>Figures tell signed numbers, so only the 16 bits count.</summary>
    public GameModeEventData? GetGameModeEventDataFromRequestHex(int code) => AllGameModes.SingleOrDefault(mode => (ushort)mode.GameModeRequestHex == (ushort)code);
}

internal sealed class HexColor : JsonConverter<Color>
{
    public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        Color.Hex((string)reader.Value!);

    public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) => writer.WriteValue(value.ToString());
}
