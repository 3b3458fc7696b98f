using Engine.Motion;

namespace App.UI.TweenSequencer;

public static partial class TweenExtensions
{
    public static Tween SetEase(this Tween tween, EaseSettings ease) => ease.SetEase(tween);
}
