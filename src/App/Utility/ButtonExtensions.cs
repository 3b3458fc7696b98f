using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Utility;

/// <summary>Limits the rate of a button's taps: a child who taps "log in" five times starts only one login.</summary>
public static class ButtonExtensions
{
    private static readonly IMoskLogger logger = new MoskLogger(typeof(ButtonExtensions));

    /// <summary>Sets the only action of the button; all earlier ones are removed.</summary>
    public static RateLimiterClickData OnClick(this Button button, Action action)
    {
        if (button.Object.TryGet<RateLimiterClickData>(out var known))
        {
            logger.Error("Button already has Rate Limiter Click Data. Has OnClick been called more than once?");
            return known;
        }
        var clickData = button.Object.Add<RateLimiterClickData>();
        button.SetClick(() => ActionWithRateLimit(clickData, action));
        return clickData;
    }

    /// <summary>Sets the minimum number of seconds between two accepted taps.</summary>
    public static void WithTimeLimit(this RateLimiterClickData clickData, float timeLimit) => clickData.SetTimeLimit(timeLimit);

    /// <summary>Ignores taps from now on, as if one had just been accepted.</summary>
    public static void Limit(this Button button)
    {
        if (!button.Object.TryGet<RateLimiterClickData>(out var clickData))
        {
            logger.Error("You are trying to limit a button which was never setup with any limiting. Call OnClick first.");
            return;
        }
        logger.Verbose($"Limiting button. Time limit: {clickData.TimeLimit}.");
        clickData.SetClickTime();
    }

    private static void ActionWithRateLimit(RateLimiterClickData clickData, Action action)
    {
        var remaining = (clickData.TimeOfLastClick + clickData.TimeLimit - Clock.RealNow) * 1000;
        if (remaining > 0)
        {
            logger.Verbose($"Button is rate limited. Milliseconds remaining: {remaining}.");
            return;
        }
        logger.Debug($"Calling action: {action.Method.Name}.");
        clickData.SetClickTime();
        action();
    }
}

/// <summary>
/// The time at which a rate-limited button was last used. It is measured as running time, so that a change of the clock
/// cannot block a button.
/// </summary>
public sealed class RateLimiterClickData : Component
{
    /// <summary>The limit in seconds; 0 accepts every tap.</summary>
    public float TimeLimit { get; private set; }
    public double TimeOfLastClick { get; private set; } = double.NegativeInfinity;

    public void SetClickTime() => TimeOfLastClick = Clock.RealNow;
    public void SetTimeLimit(float timeLimit) => TimeLimit = timeLimit;
}
