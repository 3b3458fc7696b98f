namespace Foundation.Timing;

/// <summary>What a time-out will do, as long as no success has disarmed it.</summary>
public sealed class TimeoutAction
{
    private Action? timeoutAction;

    public void Set(Action timeoutAction) => this.timeoutAction = timeoutAction;
    public void Invoke() => timeoutAction?.Invoke();
    public void Reset() => timeoutAction = null;
}
