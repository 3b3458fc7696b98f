using Engine;
using Engine.Controls;
using Engine.Time;

namespace App.Utility;

/// <summary>Takes one tap and then none for a while. The button does not hear those either, but looks as ever.</summary>
/// <param name="button">None where only the answer counts.</param>
/// <param name="limitDuration">In seconds.</param>
public sealed class ButtonClickRateLimiter(Button? button, float limitDuration)
{
    private double lastInputTime = double.NegativeInfinity;

    /// <summary>Whether this tap counts.</summary>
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
