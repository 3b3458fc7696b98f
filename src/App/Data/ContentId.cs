using App.Sets;

namespace App.Data;

/// <summary>Identifies a content record by one of its several keys.</summary>
public abstract class ContentId
{
    public abstract MoskContentData? GetMoskContentData(ContentIndex contents);
}

public sealed class ContentIdMosk(int moskContentDataUid) : ContentId
{
    public override MoskContentData? GetMoskContentData(ContentIndex contents) =>
        contents.All.GetValueOrDefault(moskContentDataUid);
}

public sealed class ContentIdDeepLink(string deepLinkContentIdentifier, string? deepLinkNavigateToExerciseId) : ContentId
{
    /// <summary>The exercise to highlight; may be empty.</summary>
    public string DeepLinkNavigateToExerciseId { get; } = deepLinkNavigateToExerciseId ?? "";

    public override MoskContentData? GetMoskContentData(ContentIndex contents) =>
        contents.FindLast(deepLinkContentIdentifier);
}
