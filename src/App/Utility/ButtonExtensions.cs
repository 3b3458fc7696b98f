using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Utility;

/// <summary>
/// Buttons that take one tap and drop those that come too soon after it: a child who taps "log in" five times starts one
/// login.
/// </summary>
public static class ButtonExtensions
{
    private static readonly IMoskLogger logger = new MoskLogger(typeof(ButtonExtensions));

    /// <summary>The only action of the button from now on; what code added before is removed.</summary>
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

    /// <summary>The seconds between two taps that count.</summary>
    public static void WithTimeLimit(this RateLimiterClickData clickData, float timeLimit) => clickData.SetTimeLimit(timeLimit);

    /// <summary>Drops taps from now on as if one had just been taken.</summary>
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

/// <summary>When a rate-limited button was last used. It counts running seconds: a change of the clock must not lock a button.</summary>
public sealed class RateLimiterClickData : Component
{
    /// <summary>In seconds; 0 lets every tap through.</summary>
    public float TimeLimit { get; private set; }
    public double TimeOfLastClick { get; private set; } = double.NegativeInfinity;

    public void SetClickTime() => TimeOfLastClick = Clock.RealNow;
    public void SetTimeLimit(float timeLimit) => TimeLimit = timeLimit;
}
