using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace InstructionsPlatform.Services.Tracking;

/// <summary>
/// Takes what is worth counting, and adds the circumstances that hold for the whole experience. Who counts is the host's
/// matter; without one nothing is put together.
/// </summary>
public interface ITrackingService
{
    event Action<TrackingEvent>? TrackingEvent;

    ScreenState ScreenState { get; }

    /// <summary>Live: what is set later shows in it.</summary>
    IReadOnlyCollection<ITrackingContext> AllContexts { get; }

    void TrackEvent(ITrackingContext eventContext);

    /// <summary>One context for each type, known by the type that is named here.</summary>
    void SetContext<T>(T trackingContext) where T : class, ITrackingContext;
    bool TryGetContext<T>([NotNullWhen(true)] out T? trackingContext) where T : class, ITrackingContext;
    void RemoveContext<T>() where T : class, ITrackingContext;

    /// <summary>For hosts that report their own screens.</summary>
    void UpdateScreen(string screen);
}

/// <summary>Something happened, while all this was so.</summary>
public sealed record TrackingEvent(ITrackingContext Event, IEnumerable<ITrackingContext> TrackingContexts);

public sealed record TrackingScreen(string Name, string Id);

public sealed class ScreenState
{
    public TrackingScreen? CurrentScreen { get; internal set; }
    public TrackingScreen? PreviousScreen { get; internal set; }
}

public static class TrackingServiceExtensions
{
    /// <summary>Something that the builder does in a step: told with the set, the path and the step's number.</summary>
    /// <param name="more">What else is to be said.</param>
    public static void TrackInStep(this ITrackingService tracking, string identifier, params ReadOnlySpan<(string Key, object? Value)> more)
    {
        if (!tracking.TryGetContext<ProductTrackingContext>(out var product) || !tracking.TryGetContext<TimelineTrackingContext>(out var timeline)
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
