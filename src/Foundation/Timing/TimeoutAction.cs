namespace Foundation.Timing;

/// <summary>The action of a time-out, which is cancelled by a success.</summary>
public sealed class TimeoutAction
{
    private Action? timeoutAction;

    public void Set(Action timeoutAction) => this.timeoutAction = timeoutAction;
    public void Invoke() => timeoutAction?.Invoke();
    public void Reset() => timeoutAction = null;
}
