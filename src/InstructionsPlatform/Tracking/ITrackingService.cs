using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Tracking;

/// <summary>
/// Receives events for tracking and adds the contexts that apply to the whole experience. The host processes the events; without
/// a listener no data are collected.
/// </summary>
public interface ITrackingService
{
    event Action<TrackingEvent>? TrackingEvent;

    ScreenState ScreenState { get; }

    /// <summary>A live view, which includes contexts that are set later.</summary>
    IReadOnlyCollection<ITrackingContext> AllContexts { get; }

    void TrackEvent(ITrackingContext eventContext);

    /// <summary>Sets a context. There is one context for each type, identified by <typeparamref name="T"/>.</summary>
    void SetContext<T>(T trackingContext) where T : class, ITrackingContext;
    bool TryGetContext<T>([NotNullWhen(true)] out T? trackingContext) where T : class, ITrackingContext;
    void RemoveContext<T>() where T : class, ITrackingContext;

    /// <summary>Sets the current screen, for hosts that report their own screens.</summary>
    void UpdateScreen(string screen);
}

/// <summary>An event together with the contexts at that time.</summary>
public sealed record TrackingEvent(ITrackingContext Event, IEnumerable<ITrackingContext> TrackingContexts);

public sealed record TrackingScreen(string Name, string Id);

public sealed class ScreenState
{
    public TrackingScreen? CurrentScreen { get; internal set; }
    public TrackingScreen? PreviousScreen { get; internal set; }
}

public static class TrackingServiceExtensions
{
    extension(AgentParts made)
    {
        /// <summary>The tracking service; without an experience, one that ignores all events.</summary>
        public ITrackingService Tracking => made.FindService<ITrackingService>() ?? new NoTrackingService();
    }

    /// <summary>Tracks an action of the builder in a step, with the set, the path and the number of the step.</summary>
    /// <param name="more">Further details.</param>
    public static void TrackInStep(this ITrackingService tracking, string identifier, params ReadOnlySpan<(string Key, object? Value)> more)
    {
        if (!tracking.TryGetContext<ProductTrackingContext>(out var product)
            || !tracking.TryGetContext<TimelineTrackingContext>(out var timeline)
            || !tracking.TryGetContext<StepTrackingContext>(out var step)) return;
        step.Refresh();
        var arguments = new Dictionary<string, object?>
        {
            [TrackingArgumentConstants.SkuIdentifier] = product.Sku,
            [TrackingArgumentConstants.SubModelIdentifier] = product.SubModel,
            [TrackingArgumentConstants.PathIdentifier] = timeline.TimelineName,
            [TrackingArgumentConstants.StepIndexIdentifier] = step.Index.ToString(CultureInfo.InvariantCulture),
        };
        foreach (var (key, value) in more) arguments[key] = value;
        tracking.TrackEvent(new GenericEventContext(identifier, hasFullIdentifier: false, arguments));
    }
}
