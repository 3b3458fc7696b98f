namespace Foundation.Events;

/// <summary>A single subscription that its own handler can end or renew.</summary>
public sealed class EventSubscriptionManager<T>
{
    private readonly Event<T> targetEvent;
    private readonly Action<T> eventHandler;

    public EventSubscriptionManager(Event<T> targetEvent, Action<T, EventSubscriptionManager<T>> eventHandler)
    {
        this.targetEvent = targetEvent;
        this.eventHandler = value => eventHandler(value, this);
    }

    public void Subscribe() => targetEvent.Subscribe(eventHandler);
    public void Unsubscribe() => targetEvent.Unsubscribe(eventHandler);

    public void Resubscribe()
    {
        Unsubscribe();
        Subscribe();
    }
}
