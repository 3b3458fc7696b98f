using Engine;

namespace Foundation.Events;

/// <summary>
/// An event for the main thread. Handlers run in the order of subscription, on a copy of the list from when publishing began. An exception
/// in a handler ends the call and reaches the publisher. A handler that is subscribed twice is called twice. An event belongs to the
/// program, in a static field; its subscriptions end with the run, for they would keep all that the run has made.
/// </summary>
public abstract class EventOf<THandler> where THandler : Delegate
{
    private protected EventOf() => StaticState.Cleared += () => Handlers = null;

    private protected THandler? Handlers { get; private set; }

    /// <summary>Subscribes a handler. Disposing of the result ends the subscription, so a component can own it.</summary>
    public IDisposable Subscribe(THandler action)
    {
        Handlers = (THandler)Delegate.Combine(Handlers, action);
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(THandler action) => Handlers = (THandler?)Delegate.Remove(Handlers, action);
}

/// <inheritdoc/>
public sealed class Event : EventOf<Action>
{
    public void Publish() => Handlers?.Invoke();
}

/// <inheritdoc/>
public sealed class Event<T> : EventOf<Action<T>>
{
    public void Publish(T parameter) => Handlers?.Invoke(parameter);
}

/// <inheritdoc/>
public sealed class Event<T, TU> : EventOf<Action<T, TU>>
{
    public void Publish(T parameter1, TU parameter2) => Handlers?.Invoke(parameter1, parameter2);
}

/// <inheritdoc/>
public sealed class Event<T, TU, TR> : EventOf<Action<T, TU, TR>>
{
    public void Publish(T parameter1, TU parameter2, TR parameter3) => Handlers?.Invoke(parameter1, parameter2, parameter3);
}

/// <inheritdoc/>
public sealed class Event<T, TU, TR, TS> : EventOf<Action<T, TU, TR, TS>>
{
    public void Publish(T parameter1, TU parameter2, TR parameter3, TS parameter4) =>
        Handlers?.Invoke(parameter1, parameter2, parameter3, parameter4);
}

internal sealed class Subscription(Action end) : IDisposable
{
    private Action? end = end;

    public void Dispose()
    {
        end?.Invoke();
        end = null;
    }
}
