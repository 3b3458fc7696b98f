using ModelToolkit.Utilities;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace InstructionsPlatform.Tracking.Sessions;

/// <summary>How a building session has ended.</summary>
public enum ExitType { NotDetermined, BackgroundIdle, ForegroundIdle, AppClosed, ManualExit }

/// <summary>The data of one building session, as they are saved while the app is in the background.</summary>
public sealed class TimelineTrackingContext
{
    public string SKUId { get; set; } = "";
    public string SubModel { get; set; } = "";
    public string? SubModelVxid { get; set; }
    public string PathName { get; set; } = "";
    public string StartStepId { get; set; } = "";

    /// <summary>−1 before the first step.</summary>
    public int StartStepIndex { get; set; } = -1;

    /// <summary>The name of the last step, if it has one.</summary>
    public string? ExitStepId { get; set; }
    public int ExitStepIndex { get; set; }
    public int TotalStepsInTimeline { get; set; }

    /// <summary>From 0 to 1, like the level at the last touch.</summary>
    public float StartBatteryLevel { get; set; }
    public float ExitBatteryLevel { get; set; }

    [JsonConverter(typeof(StringEnumConverter))] public ExitType ExitType { get; set; }
    public DateTime StartTime { get; set; }

    /// <summary>The time of the last change.</summary>
    public DateTime EndTime { get; set; }

    /// <summary>Identifies the run of the app; all its sessions share it.</summary>
    public string? AppSession { get; set; }
    public DateTime LastTouch { get; set; }
}

public interface ITimelineSessionPersistence
{
    void Save(TimelineTrackingContext record);

    /// <summary>Returns false and an empty record if none is stored or it cannot be read.</summary>
    bool TryLoad(out TimelineTrackingContext record);
    void Clear();
}

/// <summary>Stores the session in the user's preferences.</summary>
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
