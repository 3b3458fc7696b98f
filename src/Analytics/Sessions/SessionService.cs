using System.Collections;
using Analytics.Contexts;
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;
using Engine.Storage;
using Engine.Time;

namespace Analytics.Sessions;

public interface ISessionService
{
    SessionContext GetSessionContext(string eventId);
    void StopChecker();
}

/// <summary>
/// Gives events their session. One ends when nothing has been tracked for a while, sooner in the background; every
/// start begins a new one. Events ask from several threads; a context that was handed out never changes.
/// </summary>
public abstract class AbstractSessionService : ISessionService
{
    public const string SESSION_DEFAULT_PATH = "tracker_session.dict";

    private readonly Lock changing = new();
    private readonly string? sessionPath;
    private readonly long foregroundTimeout, backgroundTimeout, checkInterval;
    private readonly string userId;
    private string? previousSessionId, currentSessionId, firstEventId;
    private int sessionIndex;
    private long accessedLast;
    private bool background;
    private SessionContext sessionContext = null!;
    private Routine? checker;

    /// <summary>Time-outs and interval are seconds.</summary>
    protected AbstractSessionService(string? sessionPath, long foregroundTimeout, long backgroundTimeout, long checkInterval)
    {
        this.sessionPath = sessionPath;
        this.foregroundTimeout = foregroundTimeout * 1000;
        this.backgroundTimeout = backgroundTimeout * 1000;
        this.checkInterval = checkInterval;
        var stored = ReadSessionDictionary(GetSessionPath());
        userId = TextIn(stored, Constants.SESSION_USER_ID) ?? Utils.GetGUID();
        currentSessionId = TextIn(stored, Constants.SESSION_ID);
        previousSessionId = TextIn(stored, Constants.SESSION_PREVIOUS_ID);
        sessionIndex = stored?.GetValueOrDefault(Constants.SESSION_INDEX) is long index ? (int)index : 0;
        BeginSession();
    }

    public virtual SessionContext GetSessionContext(string eventId)
    {
        lock (changing)
        {
            accessedLast = Utils.GetTimestamp();
            if (firstEventId is null)
            {
                firstEventId = eventId;
                sessionContext = MakeContext();
            }
            return sessionContext;
        }
    }

    public virtual void StartChecker() => checker ??= Routine.Start(Check());

    public virtual void StopChecker()
    {
        checker?.Stop();
        checker = null;
    }

    public virtual void SetBackground(bool truth)
    {
        lock (changing) background = truth;
    }

    public abstract void ClearSessionData();
    protected abstract bool WriteSessionDictionary(OrderedDictionary<string, object?> map);
    protected abstract OrderedDictionary<string, object?>? ReadSessionDictionary(string path);
    protected virtual string GetSessionPath() => sessionPath ?? SESSION_DEFAULT_PATH;

    internal void CheckSession()
    {
        lock (changing)
        {
            var patience = background ? backgroundTimeout : foregroundTimeout;
            if (Utils.GetTimestamp() - patience >= accessedLast) BeginSession();
        }
    }

    private IEnumerator Check()
    {
        var interval = Wait.RealSeconds(checkInterval);
        while (true)
        {
            yield return interval;
            CheckSession();
        }
    }

    private void BeginSession()
    {
        (previousSessionId, currentSessionId, firstEventId) = (currentSessionId, Utils.GetGUID(), null);
        sessionIndex++;
        accessedLast = Utils.GetTimestamp();
        sessionContext = MakeContext();
        WriteSessionDictionary(sessionContext.GetData());
    }

    private SessionContext MakeContext()
    {
        var context = new SessionContext().SetUserId(userId).SetSessionId(currentSessionId).SetPreviousSessionId(previousSessionId)
            .SetSessionIndex(sessionIndex).SetStorageMechanism(StorageMechanism.LocalStorage);
        return context.SetFirstEventId(firstEventId).Build();
    }

    private static string? TextIn(OrderedDictionary<string, object?>? map, string key) => map?.GetValueOrDefault(key) as string;
}

/// <summary>Keeps the session in a file.</summary>
public class SessionService(string? sessionPath, long foregroundTimeout, long backgroundTimeout, long checkInterval)
    : AbstractSessionService(sessionPath, foregroundTimeout, backgroundTimeout, checkInterval)
{
    public override void ClearSessionData()
    {
        try { File.Delete(GetSessionPath()); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Debug($"Utils: Error deleting file: {error.StackTrace}");
        }
    }

    protected override bool WriteSessionDictionary(OrderedDictionary<string, object?> map)
    {
        try { SafeFile.Write(GetSessionPath(), JsonSerializer.Serialize(map)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Debug($"Utils: Error writing dictionary to file: {error.StackTrace}");
            return false;
        }
        return true;
    }

    protected override OrderedDictionary<string, object?>? ReadSessionDictionary(string path) => SafeFile.TryRead(path, static bytes =>
    {
        try
        {
            return JsonSerializer.DeSerialize<OrderedDictionary<string, object?>>(System.Text.Encoding.UTF8.GetString(bytes))
                ?? throw new FormatException("The file holds no session.");
        }
        catch (Exception error)
        {
            Console.WriteLine($"EventStore: Error de-serializing byte array: {error.Message}");
            throw;
        }
    });
}

/// <summary>Keeps the session file among the app's data.</summary>
public sealed class PlovoSessionService(string? sessionPath, long foregroundTimeout, long backgroundTimeout, long checkInterval)
    : SessionService(sessionPath, foregroundTimeout, backgroundTimeout, checkInterval)
{
    protected override string GetSessionPath() => Path.Combine(Folders.Data, base.GetSessionPath());
}
