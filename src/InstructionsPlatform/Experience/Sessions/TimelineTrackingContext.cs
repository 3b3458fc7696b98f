using ModelToolkit.Utilities;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace InstructionsPlatform.Experience.Sessions;

/// <summary>How somebody has stopped to build.</summary>
public enum ExitType { NotDetermined, BackgroundIdle, ForegroundIdle, AppClosed, ManualExit }

/// <summary>What is known of one time of building, as it is kept while the app is away.</summary>
public sealed class TimelineTrackingContext
{
    public string SKUId { get; set; } = "";
    public string SubModel { get; set; } = "";
    public string? SubModelVxid { get; set; }
    public string PathName { get; set; } = "";
    public string StartStepId { get; set; } = "";

    /// <summary>−1 before the first step.</summary>
    public int StartStepIndex { get; set; } = -1;

    /// <summary>The last step's name, where it has one.</summary>
    public string? ExitStepId { get; set; }
    public int ExitStepIndex { get; set; }
    public int TotalStepsInTimeline { get; set; }

    /// <summary>From 0 to 1, as that at the last touch.</summary>
    public float StartBatteryLevel { get; set; }
    public float ExitBatteryLevel { get; set; }

    [JsonConverter(typeof(StringEnumConverter))] public ExitType ExitType { get; set; }
    public DateTime StartTime { get; set; }

    /// <summary>Of the last change.</summary>
    public DateTime EndTime { get; set; }

    /// <summary>The same for all building between a start of the app and its end.</summary>
    public string? AppSession { get; set; }
    public DateTime LastTouch { get; set; }
}

public interface ITimelineSessionPersistence
{
    void Save(TimelineTrackingContext record);

    /// <summary>A fresh record, and false, if there is none or it cannot be read.</summary>
    bool TryLoad(out TimelineTrackingContext record);
    void Clear();
}

/// <summary>In the user's preferences.</summary>
public sealed class PrefsTimelineSessionPersistence : ITimelineSessionPersistence
{
    private const string PrefsKey = "ZORV_BuildSession";

    public void Save(TimelineTrackingContext record) => PrefsSerializer.Save(PrefsKey, record);

    public bool TryLoad(out TimelineTrackingContext record)
    {
        var kept = PrefsSerializer.Load<TimelineTrackingContext>(PrefsKey);
        record = kept ?? new();
        return kept is not null;
    }

    public void Clear() => Engine.Storage.SavedValues.Delete(PrefsKey);
}
