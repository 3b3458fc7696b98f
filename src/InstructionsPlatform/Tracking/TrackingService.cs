/*
 * Sends events together with the contexts that apply to the whole experience. SetContext registers
 * a context under its type, and TrackEvent raises the TrackingEvent event with the given record
 * and the registered contexts. UpdateScreen keeps ScreenState and the registered ScreenContext in
 * step and reports the change as a ScreenView. NoTrackingService offers the same interface but
 * does nothing, so agents need no check for whether tracking is on.
 */
using System.Diagnostics.CodeAnalysis;

namespace InstructionsPlatform.Tracking;

/// <summary>The tracking service of one experience.</summary>
public sealed class TrackingService : ITrackingService, IDisposable
{
    /// <summary>
    /// The key is the type, so there is at most one context of each type. Replacing one keeps its
    /// place in the order.
    /// </summary>
    private readonly OrderedDictionary<Type, ITrackingContext> experienceWideContexts = [];

    /// <param name="cameFrom">The host's screen from which the experience was opened, if it reports its screens.</param>
    public TrackingService(TrackingScreen? cameFrom = null)
    {
        // Without a screen from the host no ScreenContext is registered, which UpdateScreen checks
        // for.
        if (cameFrom is null) return;
        ScreenState.PreviousScreen = cameFrom;
        SetContext(new ScreenContext { Id = cameFrom.Id, Name = cameFrom.Name });
    }

    public event Action<TrackingEvent>? TrackingEvent;

    public ScreenState ScreenState { get; } = new();
    /// <summary>
    /// A live view, not a copy: it follows later calls of SetContext and RemoveContext.
    /// </summary>
    public IReadOnlyCollection<ITrackingContext> AllContexts => experienceWideContexts.Values;

    /// <summary>
    /// Subscribers run before this returns. Without any, nothing happens and the event is not kept
    /// for later.
    /// </summary>
    public void TrackEvent(ITrackingContext eventContext) => TrackingEvent?.Invoke(new(eventContext, AllContexts));

    /// <summary>
    /// The key is the type argument and not the object's run-time type, so setting, finding and
    /// removing a context must use the same T.
    /// </summary>
    public void SetContext<T>(T trackingContext) where T : class, ITrackingContext => experienceWideContexts[typeof(T)] = trackingContext;
    public void RemoveContext<T>() where T : class, ITrackingContext => experienceWideContexts.Remove(typeof(T));

    public bool TryGetContext<T>([NotNullWhen(true)] out T? trackingContext) where T : class, ITrackingContext
    {
        trackingContext = experienceWideContexts.GetValueOrDefault(typeof(T)) as T;
        return trackingContext is not null;
    }

    public void UpdateScreen(string screen)
    {
        if (!TryGetContext<ScreenContext>(out var context))
        {
            SetContext(new ScreenContext { Id = screen });
            return;
        }
        // The new GUID tells two visits to the same screen apart.
        var (now, before) = (new TrackingScreen(screen, $"{Guid.NewGuid()}"), ScreenState.PreviousScreen);
        ScreenState.CurrentScreen = now;
        // Subscribers run here, while PreviousScreen and the registered ScreenContext still
        // describe the screen being left. They are updated only afterwards, so the order of these
        // steps matters.
        TrackEvent(new ScreenView { Id = now.Id, Name = now.Name, PreviousId = before?.Id, PreviousName = before?.Name });
        ScreenState.PreviousScreen = now;
        (context.Id, context.Name) = (now.Id, now.Name);
    }

    public void Dispose()
    {
        // The service owns the contexts it still holds at this point and disposes those that can
        // be disposed.
        foreach (var context in experienceWideContexts.Values) (context as IDisposable)?.Dispose();
    }
}

/// <summary>Used by agents outside of an experience, whose events are not tracked.</summary>
public sealed class NoTrackingService : ITrackingService
{
    event Action<TrackingEvent>? ITrackingService.TrackingEvent
    {
        // Subscribers are not stored, since no event is ever raised.
        add { }
        remove { }
    }

    public ScreenState ScreenState { get; } = new();
    public IReadOnlyCollection<ITrackingContext> AllContexts => [];

    public void TrackEvent(ITrackingContext eventContext) { }
    public void SetContext<T>(T trackingContext) where T : class, ITrackingContext { }
    public void RemoveContext<T>() where T : class, ITrackingContext { }
    public void UpdateScreen(string screen) { }

    /// <summary>
    /// Callers always take their branch for a missing context, even after SetContext.
    /// </summary>
    public bool TryGetContext<T>([NotNullWhen(true)] out T? trackingContext) where T : class, ITrackingContext
    {
        trackingContext = null;
        return false;
    }
}
