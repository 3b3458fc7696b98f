using System.Collections;
using Engine.Layout;
using Engine.Maths;
using Engine.Time;

namespace ModelToolkit.Utilities;

public static class UiGroupExtensions
{
    /// <summary>Fades the group along the curve; at once if there is no time.</summary>
    public static IEnumerator AnimateAlpha(this UiGroup group, float startValue, float endValue, Curve animationCurve, float animationTime)
    {
        for (var elapsed = 0f; elapsed < animationTime; elapsed += Clock.Delta)
        {
            group.Opacity = startValue + (endValue - startValue) * animationCurve.At(elapsed / animationTime);
            yield return null;
        }
        group.Opacity = endValue;
    }
}
