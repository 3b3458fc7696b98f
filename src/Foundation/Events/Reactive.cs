namespace Foundation.Events;

/// <summary>A value that tells its listeners when it really changes; they read the new one from it.</summary>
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
