namespace ModelToolkit.AssetEvents;

/// <summary>An event channel between components that do not know each other: designers assign it to both.</summary>
public class AssetEvent<T>
{
    public event Action<T>? EventListeners;

    public void Raise(T item) => EventListeners?.Invoke(item);
}

/// <summary>The value of a channel that carries none.</summary>
public readonly record struct Void;

public sealed class AssetEventVoid : AssetEvent<Void>
{
    public void Raise() => Raise(default);
}
