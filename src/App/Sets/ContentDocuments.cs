using Engine.Maths;
using Newtonsoft.Json;

namespace App.Sets;

// The documents that describe the sets. Keys are case-insensitive; missing values keep their defaults.

/// <summary>The common part of the documents of sets, bundles, costumes and tutorials.</summary>
public record BaseDataTransferObject
{
    public int Uid { get; init; }
    public ContentType ContentType { get; init; }
    public float SuggestedRetailPrice { get; init; }
    public string LocalizationTag { get; init; } = "";
}

public record SkuDataTransferObject : BaseDataTransferObject
{
    public int SkuNumber { get; init; }
    public int Wave { get; init; }
    public DateTime ReleaseDate { get; init; }
    public DateTime RetirementDate { get; init; }
}

public sealed record ExpansionDataTransferObject : SkuDataTransferObject
{
    public int UnlockTag { get; init; }

    /// <summary>The address of the exercise that unlocks the set.</summary>
    public string? ZorvAddress { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
}

public sealed record CharacterBundleDataTransferObject : SkuDataTransferObject;

/// <summary>A collectible of a bundle. Its number, wave and dates are those of the bundle.</summary>
public sealed record CharacterDataTransferObject : BaseDataTransferObject
{
    /// <summary>The position in the bundle.</summary>
    public int CollectableNumber { get; init; }
    public int UnlockTag { get; init; }
    public string? ZorvAddress { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
}

public sealed record StarterCourseDataTransferObject : SkuDataTransferObject
{
    public BiomeType BiomeType { get; init; }
}

public sealed record CostumeDataTransferObject : SkuDataTransferObject
{
    public int UnlockTag { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
}

public sealed record TutorialDataTransferObject : BaseDataTransferObject
{
    public string ContentIdentifier { get; init; } = "";
    public int Wave { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
}

public sealed record TrainingDataTransferObject
{
    [JsonProperty(Required = Required.Always)] public LessonDataTransferObject[] Lessons { get; init; } = [];
}

public sealed record LessonDataTransferObject
{
    public int LessonId { get; init; }
    public string LocalizationTag { get; init; } = "";
    [JsonProperty(Required = Required.Always)] public ExerciseDataTransferObject[] Exercises { get; init; } = [];
}

public sealed record ExerciseDataTransferObject
{
    public int ExerciseId { get; init; }
    public string? IconAddress { get; init; }
    public ExerciseType ExerciseType { get; init; }
    public string? ZorvAddress { get; init; }
    public int BuildCount { get; init; }
    public SetCombinationDataTransferObject? SetCombinationData { get; init; }
    public string? DeepLinkingId { get; init; }
    public string? LocalisationKey { get; init; }
    public ColorDataTransferObject? TitleLabelColor { get; init; }
}

public sealed record SetCombinationDataTransferObject
{
    public string? SetCombinationAddresses { get; init; }
    public ColorDataTransferObject? SetCombinationColor { get; init; }
    public ColorDataTransferObject? SetCombinationIconColor { get; init; }
}

public sealed record ColorDataTransferObject(float R, float G, float B, float A)
{
    public Color ToColor() => new(R, G, B, A);
}
