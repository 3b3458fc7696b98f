namespace InstructionsPlatform.Timeline;

/// <summary>Which steps of a path one walks through: the whole way, or only some of it.</summary>
public enum TimelineType { Modular, Deep, Shallow, Swap }

/// <summary>Which path is chosen, by its sub-build or by its name, and how it is walked through.</summary>
public sealed record TimelineSelectionFlags(string? SubBuildId, string? TimelineName, TimelineType Type = TimelineType.Deep)
{
    /// <summary>Of <see cref="TimelineType.Swap"/>: the name of the step with which the wanted variant ends.</summary>
    public string? SwapConfigurationName { get; init; }
}

/// <summary>Variants that a part of the builders sees.</summary>
public sealed class TimelineAbTestingFlags
{
    public bool IncreaseTransitionSpeedExperiment { get; set; }
}
