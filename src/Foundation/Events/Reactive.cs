namespace Foundation.Events;

/// <summary>A value that notifies its listeners when it has really changed; they read the new value from it.</summary>
public sealed class Reactive<T>(T value, params IEnumerable<Action> onChangedCallbacks)
{
    public event Action? OnChanged = (Action?)Delegate.Combine([.. onChangedCallbacks]);

    public T Value { get; private set; } = value;

    public void SetValue(T value)
    {
        if (EqualityComparer<T>.Default.Equals(Value, value)) return;
        Value = value;
        OnChanged?.Invoke();
    }
}
