/*
 * Turns story JSON into typed records, and lets a lone value stand where a list is expected. The
 * shared base loads an object, reads its type name, asks the subclass for an empty record of that
 * class, fills it from the same JSON and hands it to a last hook that may replace it. The
 * converters only read; writing falls to the serializer's default handling.
 */
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace InstructionsPlatform.Sets;

internal static class StoryTypes
{
    /// <summary>The one key whose letter case counts.</summary>
    public const string Key = "Type";
}

/// <summary>
/// Reads records whose class is given by the key "Type". Only known names are accepted, so that a document cannot create other
/// classes.
/// </summary>
public abstract class StoryBaseConverter<T> : JsonConverter where T : class
{
    public override bool CanWrite => false;
    protected abstract string UnknownTypeMessage { get; }

    public override bool CanConvert(Type objectType) => objectType.IsAssignableTo(typeof(T));

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        // Buffers the whole object, because the type name may come after other keys and the
        // contents are read a second time below.
        var json = JObject.Load(reader);
        var type = (string?)json[StoryTypes.Key];
        if (Create(type) is not { } record)
        {
            ZEKOLogger.LogError(ZORVPlatformLogCategories.Glimt, UnknownTypeMessage);
            throw new JsonSerializationException($"{UnknownTypeMessage}: {type}");
        }
        using var contents = json.CreateReader();
        // Fills the existing record. Deserializing to the abstract type here would select this
        // converter again and recurse without end.
        serializer.Populate(contents, record);
        return Finish(record);
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

    /// <summary>Creates a record of the class with this name, or returns null if the name is unknown.</summary>
    protected abstract T? Create(string? type);

    /// <summary>
    /// Runs after the record is filled; a null result becomes the value that was read.
    /// </summary>
    protected virtual T? Finish(T record) => record;
}

public sealed class StoryItemConverter : StoryBaseConverter<StoryItemData>
{
    protected override string UnknownTypeMessage => "Story item type not recognized";

    protected override StoryItemData? Create(string? type) => type switch
    {
        "Video" => new VideoMediaData(),
        "Image" => new ImageMediaData(),
        "BagOpening" => new BagOpeningData(),
        "StepRange" => new StepRangesData(),
        _ => null,
    };
}

public sealed class StoryItemAugmentationConverter : StoryBaseConverter<StoryItemAugmentationData>
{
    protected override string UnknownTypeMessage => "Story item augmentation type not recognized";

    protected override StoryItemAugmentationData? Create(string? type) => type switch
    {
        "Headline" => new StoryItemAugmentationHeadline(),
        "NavigationButtons" => new StoryItemAugmentationNavigationButtons(),
        "Popups" => new StoryItemAugmentationPopup(),
        _ => null,
    };

    /// <summary>
    /// Emptiness can be judged only now, since a new record has nothing set. A "Headline" with
    /// neither text nor subtitle becomes null, so a list of augmentations can hold null entries.
    /// </summary>
    protected override StoryItemAugmentationData? Finish(StoryItemAugmentationData record) => record.IsEmpty ? null : record;
}

/// <summary>Accepts a single value in place of a list.</summary>
public sealed class SingleOrArrayConverter<T> : JsonConverter<List<T>>
{
    public override bool CanWrite => false;

    /// <summary>
    /// An array is read as it is, a single object gives a list of one, and an explicit null gives
    /// an empty list. If the key is absent, this doesn't run and the property keeps its initial
    /// value.
    /// </summary>
    public override List<T>? ReadJson(JsonReader reader, Type objectType, List<T>? existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        var token = JToken.Load(reader);
        return token.Type switch
        {
            JTokenType.Array => token.ToObject<List<T>>(serializer),
            JTokenType.Null => [],
            _ => token.ToObject<T>(serializer) is { } one ? [one] : [],
        };
    }

    public override void WriteJson(JsonWriter writer, List<T>? value, JsonSerializer serializer) => throw new NotSupportedException();
}
