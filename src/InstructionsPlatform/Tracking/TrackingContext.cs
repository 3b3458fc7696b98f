namespace InstructionsPlatform.Tracking;

/// <summary>Tells how much of a film the user has watched.</summary>
public sealed class TrackingContext
{
    public required string TrackingId { get; init; }

    /// <summary>The error that prevented the film from being played.</summary>
    public string Error { get; set; } = "";
    public required DateTime Show { get; init; }

    /// <summary>Null if the film never started.</summary>
    public DateTime? PlaybackStart { get; set; }
    public DateTime Exit { get; set; }

    /// <summary>In seconds.</summary>
    public float VideoLength { get; set; }
    public float WatchDuration { get; set; }

    /// <summary>The watched share of the film, from 0 to 1.</summary>
    public float WatchDurationNormalized => VideoLength > 0 ? WatchDuration / VideoLength : 0;
}
