using Analytics.Payloads;

namespace Analytics.Events.ZEKO;

/// <summary>The maker's events: a schema over a small map of data.</summary>
public abstract class ZekoEvent<T>(string schema) : AbstractEvent<T> where T : ZekoEvent<T>
{
    public sealed override IEventType eventType => IEventType.SelfDescribingJson;

    public sealed override T Self() => (T)this;

    public sealed override IPayload GetPayload()
    {
        var data = new TrackerPayload();
        Fill(data);
        return new SelfDescribingJson(schema, data.GetDictionary());
    }

    protected virtual void Fill(TrackerPayload data) { }
}

public class AccountFlowEntryEvent() : ZekoEvent<AccountFlowEntryEvent>(Constants.SCHEMA_ACCOUNT_FLOW_ENTRY)
{
    public bool? adultExperience;
    public string? flow;
    public string? signUpFlow;

    protected override void Fill(TrackerPayload data)
    {
        data.Add(Constants.AFE_ADULT_EXPERIENCE, adultExperience);
        data.Add(Constants.AFE_FLOW, flow);
        data.Add(Constants.AFE_SIGN_UP_FLOW, signUpFlow);
    }
}

public class ContentShareEvent() : ZekoEvent<ContentShareEvent>(Constants.SCHEMA_CONTENT_SHARE);

public class UserContentSaveEvent() : ZekoEvent<UserContentSaveEvent>(Constants.SCHEMA_CONTENT_SAVE);

public class HubConnectionEvent(HubConnectionEvent.Status? status) : ZekoEvent<HubConnectionEvent>(Constants.SCHEMA_HUB_CONNECTION)
{
    private readonly string? status = status;

    public sealed record Status : AbstractStringEnum
    {
        private Status(string value) : base(value) { }

        public static readonly Status Success = new("success");
        public static readonly Status DeviceFailed = new("device_failed");
        public static readonly Status DeviceDisconnected = new("device_disconnected");
        public static readonly Status DeviceLost = new("device_lost");
        public static readonly Status ConnectionPermissionMissing = new("connection_permission_missing");
    }

    public override HubConnectionEvent Build()
    {
        Validator.ValidateString(status, Constants.HC_STATUS, isRequired: true);
        return this;
    }

    protected override void Fill(TrackerPayload data) => data.Add(Constants.HC_STATUS, status);
}

/// <summary>A screen has been opened.</summary>
public class ScreenViewEvent(string? name, string? id) : ZekoEvent<ScreenViewEvent>(Mobile.Constants.SCHEMA_SCREEN_VIEW)
{
    private const string UuidExpression = @"^[0-9a-fA-F]{8}\b-[0-9a-fA-F]{4}\b-[0-9a-fA-F]{4}\b-[0-9a-fA-F]{4}\b-[0-9a-fA-F]{12}$";

    private string? previousName;

    public ScreenViewEvent WithPreviousName(string? name)
    {
        previousName = name;
        return this;
    }

    public override ScreenViewEvent Build()
    {
        Validator.ValidateString(name, Mobile.Constants.SV_NAME, isRequired: true);
        Validator.ValidateString(id, Mobile.Constants.SV_ID, isRequired: true, UuidExpression);
        return this;
    }

    protected override void Fill(TrackerPayload data)
    {
        data.Add(Mobile.Constants.SV_NAME, name);
        data.Add(Mobile.Constants.SV_ID, id);
        data.Add(Mobile.Constants.SV_PREVIOUS_NAME, previousName);
    }
}
