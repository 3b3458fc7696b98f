using System.Globalization;
using Engine.Content;
using Newtonsoft.Json;

namespace App.Toys.Levels;

/// <summary>The display data of one kind of event.</summary>
/// <param name="CoinEventHex">The number that figures report for the event.</param>
/// <param name="Sprite">The name of the event's picture.</param>
/// <param name="UseBigSpriteSize">Whether the picture is shown larger, because its details would be lost otherwise.</param>
public sealed record GamePlayEventData([property: JsonConverter(typeof(HexNumber))] int CoinEventHex, GameEvent GameEvent, string Sprite,
    bool UseBigSpriteSize = false)
{
    public override string ToString() => $"[{GameEvent}: {CoinEventHex:X2}]";
}

/// <summary>The events of one place; the title is its name.</summary>
public sealed record GamePlayEventDataCategory(string Title, IReadOnlyList<GamePlayEventData> Events);

/// <summary>All events that give coins. Duplicate numbers or kinds are errors in the table and throw when they are looked up.</summary>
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
        new(Packaged.Need("GamePlayEvents", JsonConvert.DeserializeObject<GamePlayEventDataCategory[]>));

    /// <summary>Returns null for an unknown number.</summary>
    public GamePlayEventData? GetGameEventData(int coinCode) => byCode[coinCode].SingleOrDefault();
    public GamePlayEventData? GetGameEventData(GameEvent gameEvent) => byEvent[gameEvent].SingleOrDefault();
}

/// <summary>Reads hexadecimal numbers such as "01F0", which is how the figures' documentation writes them.</summary>
internal sealed class HexNumber : JsonConverter<int>
{
    public override int ReadJson(JsonReader reader, Type objectType, int existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        int.Parse((string)reader.Value!, NumberStyles.HexNumber, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, int value, JsonSerializer serializer) =>
        writer.WriteValue(value.ToString("X4", CultureInfo.InvariantCulture));
}
