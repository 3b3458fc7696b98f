namespace InstructionsPlatform.Timeline;

/// <summary>Determines which steps of a path belong to the timeline.</summary>
public enum TimelineType { Modular, Deep, Shallow, Swap }

/// <summary>Selects a path by its sub-build or by its name, and the type of its timeline.</summary>
public sealed record TimelineSelectionFlags(string? SubBuildId, string? TimelineName, TimelineType Type = TimelineType.Deep)
{
    /// <summary>For <see cref="TimelineType.Swap"/>: the name of the last step of the chosen model.</summary>
    public string? SwapConfigurationName { get; init; }
}

/// <summary>Variants that are tested with some of the builders.</summary>
public sealed class TimelineAbTestingFlags
{
    public bool IncreaseTransitionSpeedExperiment { get; set; }
}
