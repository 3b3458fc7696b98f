using Engine;

namespace Foundation.Events;

/// <summary>
/// An event for the main thread. Handlers run in the order of subscription, on a copy of the list from when publishing began. An exception
/// in a handler ends the call and reaches the publisher. A handler that is subscribed twice is called twice. An event belongs to the
/// program, in a static field; its subscriptions end with the run, for they would keep all that the run has made.
/// </summary>
public sealed class Event
{
    private Action? actions;

    public Event() => StaticState.Cleared += () => actions = null;

    /// <summary>Subscribes a handler. Disposing of the result ends the subscription, so a component can own it.</summary>
    public IDisposable Subscribe(Action action)
    {
        actions += action;
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(Action action) => actions -= action;
    public void Publish() => actions?.Invoke();
}

/// <inheritdoc cref="Event"/>
public sealed class Event<T>
{
    private Action<T>? actions;

    public Event() => StaticState.Cleared += () => actions = null;

    public IDisposable Subscribe(Action<T> action)
    {
        actions += action;
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(Action<T> action) => actions -= action;
    public void Publish(T parameter) => actions?.Invoke(parameter);
}

/// <inheritdoc cref="Event"/>
public sealed class Event<T, TU>
{
    private Action<T, TU>? actions;

    public Event() => StaticState.Cleared += () => actions = null;

    public IDisposable Subscribe(Action<T, TU> action)
    {
        actions += action;
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(Action<T, TU> action) => actions -= action;
    public void Publish(T parameter1, TU parameter2) => actions?.Invoke(parameter1, parameter2);
}

/// <inheritdoc cref="Event"/>
public sealed class Event<T, TU, TR>
{
    private Action<T, TU, TR>? actions;

    public Event() => StaticState.Cleared += () => actions = null;

    public IDisposable Subscribe(Action<T, TU, TR> action)
    {
        actions += action;
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(Action<T, TU, TR> action) => actions -= action;
    public void Publish(T parameter1, TU parameter2, TR parameter3) => actions?.Invoke(parameter1, parameter2, parameter3);
}

/// <inheritdoc cref="Event"/>
public sealed class Event<T, TU, TR, TS>
{
    private Action<T, TU, TR, TS>? actions;

    public Event() => StaticState.Cleared += () => actions = null;

    public IDisposable Subscribe(Action<T, TU, TR, TS> action)
    {
        actions += action;
        return new Subscription(() => Unsubscribe(action));
    }

    public void Unsubscribe(Action<T, TU, TR, TS> action) => actions -= action;

    public void Publish(T parameter1, TU parameter2, TR parameter3, TS parameter4) =>
        actions?.Invoke(parameter1, parameter2, parameter3, parameter4);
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
