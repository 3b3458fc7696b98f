using System.Collections;
using Engine.Time;

namespace App.UI.Buttons;

/// <summary>Runs curves defined from 0 to 1 over a time, one step a frame. The last step may lie slightly outside that range.</summary>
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
