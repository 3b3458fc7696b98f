using Analytics.Payloads;

namespace Analytics.Tracking;

/// <summary>The user that events are about.</summary>
public sealed class Subject
{
    private readonly TrackerPayload standardDict = new();

    public void SetUserId(string? userId) => standardDict.Add(Constants.UID, userId);

    public OrderedDictionary<string, object?> GetPayload() => standardDict.GetDictionary();
}
