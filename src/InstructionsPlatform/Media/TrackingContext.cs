namespace InstructionsPlatform.Media;

/// <summary>How much somebody has seen of one film.</summary>
public sealed class TrackingContext
{
    public required string TrackingId { get; init; }

    /// <summary>What kept it from being played.</summary>
    public string Error { get; set; } = "";
    public required DateTime Show { get; init; }

    /// <summary>None if it never began.</summary>
    public DateTime? PlaybackStart { get; set; }
    public DateTime Exit { get; set; }

    /// <summary>Seconds.</summary>
    public float VideoLength { get; set; }
    public float WatchDuration { get; set; }

    /// <summary>The part of the whole, from 0 to 1.</summary>
    public float WatchDurationNormalized => VideoLength > 0 ? WatchDuration / VideoLength : 0;
}
