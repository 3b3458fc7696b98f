using Engine.Maths;

namespace App.Sets;

/// <summary>The lessons of a set.</summary>
public sealed record MoskTrainingData(MoskLessonData[] Lessons)
{
    public static readonly MoskTrainingData Empty = new([]);
}

public sealed record MoskLessonData(int lessonUid, string LocalizationTag, MoskExerciseData[] Exercises) : IContentData
{
    public int GetUID() => lessonUid;
}

public sealed record MoskExerciseData(int exerciseUid) : IContentData
{
    public string? IconAddress { get; init; }
    public ExerciseType ExerciseType { get; init; }

    /// <summary>
    /// The target that the exercise opens. For building instructions: the set's number, the sub-model and the path, separated
    /// by semicolons.
    /// </summary>
    public string? ExerciseAddress { get; init; }
    public string? SetCombinationAddresses { get; init; }
    public Color SetCombinationColor { get; init; }
    public Color SetCombinationIconColor { get; init; }

    /// <summary>How many are built. For a shortcut to the roster, how many figures are connected.</summary>
    public int BuildCount { get; init; }
    public string? DeepLinkingId { get; init; }
    public string LocalisationKey { get; init; } = "";

    /// <summary>Transparent if the title has no colour of its own.</summary>
    public Color TitleLabelColor { get; init; }

    public int GetUID() => exerciseUid;
}
