using System.Globalization;
using Engine.Content;
using Newtonsoft.Json;

namespace App.Play.Events;

/// <summary>How the app shows one kind of event.</summary>
/// <param name="CoinEventHex">The number by which figures tell it.</param>
/// <param name="Sprite">The name of its picture.</param>
/// <param name="UseBigSpriteSize">It needs room to be recognised.</param>
public sealed record GamePlayEventData([property: JsonConverter(typeof(HexNumber))] int CoinEventHex, GameEvent GameEvent, string Sprite, bool UseBigSpriteSize = false)
{
    public override string ToString() => $"[{GameEvent}: {CoinEventHex:X2}]";
}

/// <summary>The events of one place, by its title.</summary>
public sealed record GamePlayEventDataCategory(string Title, IReadOnlyList<GamePlayEventData> Events);

/// <summary>All events that bring coins. Two with one number, or of one kind, are a mistake in the table and fail when they are looked up.</summary>
public sealed class GamePlayEventDataCollection
{
    private readonly ILookup<int, GamePlayEventData> byCode;
    private readonly ILookup<GameEvent, GamePlayEventData> byEvent;

    public GamePlayEventDataCollection(IReadOnlyList<GamePlayEventDataCategory> categories)
    {
        GamePlayEventDataCategories = categories;
        AllGamePlayEvents = [.. categories.SelectMany(static category => category.Events)];
        byCode = AllGamePlayEvents.ToLookup(static data => data.CoinEventHex);
        byEvent = AllGamePlayEvents.ToLookup(static data => data.GameEvent);
    }

    public IReadOnlyList<GamePlayEventDataCategory> GamePlayEventDataCategories { get; }
    public IReadOnlyList<GamePlayEventData> AllGamePlayEvents { get; }

    public static GamePlayEventDataCollection Load() =>
        new(JsonConvert.DeserializeObject<GamePlayEventDataCategory[]>(Packaged.Load<string>("GamePlayEvents")!)!);

    /// <summary>None for a number that the table lacks.</summary>
    public GamePlayEventData? GetGameEventData(int coinCode) => byCode[coinCode].SingleOrDefault();
    public GamePlayEventData? GetGameEventData(GameEvent gameEvent) => byEvent[gameEvent].SingleOrDefault();
}

/// <summary>Numbers that stand in our tables as figures' makers write them: "01F0".</summary>
internal sealed class HexNumber : JsonConverter<int>
{
    public override int ReadJson(JsonReader reader, Type objectType, int existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        int.Parse((string)reader.Value!, NumberStyles.HexNumber, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, int value, JsonSerializer serializer) => writer.WriteValue(value.ToString("X4", CultureInfo.InvariantCulture));
}
