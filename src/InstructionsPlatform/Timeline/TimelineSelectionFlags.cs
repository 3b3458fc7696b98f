namespace InstructionsPlatform.Timeline;

/// <summary>Which path is chosen: by its sub-build, or by its name.</summary>
public sealed record TimelineSelectionFlags(string? SubBuildId, string? TimelineName);
