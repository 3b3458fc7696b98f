namespace ModelToolkit.AssetEvents;

/// <summary>A channel between things that do not know each other: designers hand it to both sides.</summary>
public class AssetEvent<T>
{
    public event Action<T>? EventListeners;

    public void Raise(T item) => EventListeners?.Invoke(item);
}

/// <summary>What a channel without a value carries.</summary>
public readonly record struct Void;

public sealed class AssetEventVoid : AssetEvent<Void>
{
    public void Raise() => Raise(default);
}
