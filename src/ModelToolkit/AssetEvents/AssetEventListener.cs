using Engine.Objects;

namespace ModelToolkit.AssetEvents;

/// <summary>Answers a channel with the responses that a designer gave it, while it is on.</summary>
public class AssetEventListener<T> : Component
{
    [Designed] private AssetEvent<T>? assetEvent;
    [Designed] private Action<T>? eventResponse;

    public AssetEvent<T>? AssetEvent { get => assetEvent; set => assetEvent = value; }
    public Action<T>? EventResponse { get => eventResponse; set => eventResponse = value; }

    public void TriggerResponses(T val) => eventResponse?.Invoke(val);

    protected override void Enabled()
    {
        if (assetEvent is not null) assetEvent.EventListeners += TriggerResponses;
    }

    protected override void Disabled()
    {
        if (assetEvent is not null) assetEvent.EventListeners -= TriggerResponses;
    }
}

public sealed class AssetEventListenerVoid : AssetEventListener<Void>;
