using System.Collections;
using Engine.Time;

namespace App.UI.Buttons;

/// <summary>Follows curves that were drawn from 0 to 1, one step a frame. The last step may be just outside.</summary>
internal static class CurveTimer
{
    public static IEnumerator Forward(float length, Action<float> evaluate)
    {
        for (var t = 0f; t <= length;)
        {
            t += Clock.Delta;
            evaluate(t / length);
            yield return null;
        }
    }

    public static IEnumerator Backward(float length, Action<float> evaluate)
    {
        for (var t = length; t >= 0;)
        {
            t -= Clock.Delta;
            evaluate(t / length);
            yield return null;
        }
    }
}
