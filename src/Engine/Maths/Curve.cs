namespace Engine.Maths;

/// <summary>A point of a curve. An infinite tangent keeps the value constant until the next key.</summary>
public readonly record struct CurveKey(float Time, float Value, float In = 0, float Out = 0);

/// <summary>Cubic Hermite segments between keys; before the first and after the last key the value is constant.</summary>
public sealed class Curve
{
    private readonly CurveKey[] keys;

    public Curve(params ReadOnlySpan<CurveKey> keys)
    {
        this.keys = keys.ToArray();
        Array.Sort(this.keys, (a, b) => a.Time.CompareTo(b.Time));
    }

    public IReadOnlyList<CurveKey> Keys => keys;
    public CurveKey First => keys[0];
    public CurveKey Last => keys[^1];
    public float Length => keys.Length == 0 ? 0 : Last.Time;

    public static Curve Line(float fromTime = 0, float from = 0, float toTime = 1, float to = 1)
    {
        var slope = toTime == fromTime ? 0 : (to - from) / (toTime - fromTime);
        return new(new CurveKey(fromTime, from, slope, slope), new CurveKey(toTime, to, slope, slope));
    }

    /// <summary>A curve that starts and ends with a slope of 0.</summary>
    public static Curve Smooth(float fromTime = 0, float from = 0, float toTime = 1, float to = 1) =>
        new(new CurveKey(fromTime, from), new CurveKey(toTime, to));

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (!(time > First.Time)) return First.Value;
        if (time >= Last.Time) return Last.Value;

        var next = 1;
        while (keys[next].Time <= time) next++;
        var (a, b) = (keys[next - 1], keys[next]);
        if (float.IsInfinity(a.Out) || float.IsInfinity(b.In)) return a.Value;

        var length = b.Time - a.Time;
        var t = (time - a.Time) / length;
        var (t2, t3) = (t * t, t * t * t);
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.Out
             + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * b.In;
    }
}
