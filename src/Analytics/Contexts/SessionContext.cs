using Analytics.Payloads;

namespace Analytics.Contexts;

/// <summary>The session in which an event happened.</summary>
public sealed class SessionContext : AbstractContext<SessionContext>
{
    protected override string Schema => Constants.SCHEMA_SESSION;

    public SessionContext SetUserId(string? userId) => DoAdd(Constants.SESSION_USER_ID, userId);
    public SessionContext SetSessionId(string? sessionId) => DoAdd(Constants.SESSION_ID, sessionId);

    /// <summary>The first session says that it has no previous one.</summary>
    public SessionContext SetPreviousSessionId(string? previousId) => DoAdd(Constants.SESSION_PREVIOUS_ID, previousId, force: true);
    public SessionContext SetSessionIndex(int index) => DoAdd(Constants.SESSION_INDEX, index);
    public SessionContext SetStorageMechanism(StorageMechanism? mechanism) => DoAdd(Constants.SESSION_STORAGE, mechanism?.Value);
    public SessionContext SetFirstEventId(string? eventId) => DoAdd(Constants.SESSION_FIRST_ID, eventId);

    protected override void Check() => Require("Session Context", Constants.SESSION_USER_ID, Constants.SESSION_ID,
        Constants.SESSION_INDEX, Constants.SESSION_PREVIOUS_ID, Constants.SESSION_STORAGE);
}
