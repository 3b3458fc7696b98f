using System.Text;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// Questions that were asked and not yet answered. Each answer that leaves some open is minor progress; the last one is
/// major progress and brings the result. While suspended, the list waits for more questions.
/// </summary>
internal abstract class CheckListBase<TKey, TValue, TResult>(Action onMinorProgress, Action<TResult> onMajorProgress)
    where TKey : notnull
{
    private static readonly ILog log = LogManager.GetLogger<CheckListBase<TKey, TValue, TResult>>();

    private readonly OrderedDictionary<TKey, TValue> waitingFor = [];

    public IReadOnlyDictionary<TKey, TValue> WaitingFor => waitingFor;
    public bool IsStable => waitingFor.Count == 0 && !Suspended;

    public bool Suspended
    {
        get;
        set
        {
            field = value;
            if (!value) CheckWhetherStable();
        }
    }

    public void MarkAsPending(TKey key, TValue value) => waitingFor.Add(key, value);

    /// <summary>Waits for the new value instead of an older one of that key.</summary>
    protected void Replace(TKey key, TValue value) => waitingFor[key] = value;

    /// <summary>Whether the key is awaited; only then is anything done.</summary>
    public bool OnPendingDo(TKey key, Action<TValue> action)
    {
        if (!waitingFor.TryGetValue(key, out var value)) return false;
        action(value);
        return true;
    }

    public void CheckOff(TKey key)
    {
        if (!waitingFor.Remove(key)) return;
        log.Debug($"Checking off {key}; still waiting for {waitingFor.Count}");
        CheckWhetherStable();
    }

    protected void MinorProgressDidHappen() => onMinorProgress();

    protected abstract TResult Result();
    protected virtual void DidBecomeStable() { }

    /// <summary>Asks again for everything that is still open.</summary>
    public virtual void ResendMissing() { }

    public void ReportMissing(StringBuilder report)
    {
        if (waitingFor.Count == 0) return;
        report.Append("Missing: {\n");
        foreach (var (key, value) in waitingFor)
        {
            report.Append("- ").Append(key);
            ReportMissingDetails(report, key, value);
            report.Append('\n');
        }
        report.Append('}');
    }

    protected virtual void ReportMissingDetails(StringBuilder report, TKey key, TValue value) { }

    private void CheckWhetherStable()
    {
        if (!IsStable)
        {
            onMinorProgress();
            return;
        }
        DidBecomeStable();
        onMajorProgress(Result());
    }
}
