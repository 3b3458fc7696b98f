using Engine;
using Engine.Controls;
using Engine.Time;

namespace App.Utility;

/// <summary>
/// Accepts one tap and ignores further ones for some time. The button is blocked during that time, but does not look
/// disabled.
/// </summary>
/// <param name="button">The button to block; null if only the result of <see cref="RegisterClick"/> is used.</param>
/// <param name="limitDuration">The time in seconds.</param>
public sealed class ButtonClickRateLimiter(Button? button, float limitDuration)
{
    private double lastInputTime = double.NegativeInfinity;

    /// <summary>Returns whether the tap is accepted.</summary>
    public bool RegisterClick()
    {
        if (Clock.RealNow - lastInputTime < limitDuration) return false;
        lastInputTime = Clock.RealNow;
        if (button is not null) Pause(button).Unawaited();
        return true;
    }

    private async Task Pause(Button paused)
    {
        paused.On = false;
        await Frames.RealDelay(limitDuration);
        if (paused.Exists()) paused.On = true;
    }
}
