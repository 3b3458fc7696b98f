using System.Reflection;
using Engine.Maths;

namespace Engine.Motion;

/// <summary>An easing function: maps the elapsed part of a motion's time to the part of its way, from 0 at 0 to 1 at 1.</summary>
public sealed class Ease
{
    private const float Overshoot = 1.70158f;
    private readonly Func<float, float> way;

    private Ease(string name, Func<float, float> way) => (Name, this.way) = (name, way);

    public string Name { get; }

    public static readonly Ease Linear = new("Linear", static t => t);

    public static readonly Ease InSine = In("InSine", Sine), OutSine = Out("OutSine", Sine), InOutSine = InOut("InOutSine", Sine);
    public static readonly Ease InQuad = In("InQuad", Quad), OutQuad = Out("OutQuad", Quad), InOutQuad = InOut("InOutQuad", Quad);
    public static readonly Ease InCubic = In("InCubic", Cubic), OutCubic = Out("OutCubic", Cubic), InOutCubic = InOut("InOutCubic", Cubic);
    public static readonly Ease InQuart = In("InQuart", Quart), OutQuart = Out("OutQuart", Quart), InOutQuart = InOut("InOutQuart", Quart);
    public static readonly Ease InQuint = In("InQuint", Quint), OutQuint = Out("OutQuint", Quint), InOutQuint = InOut("InOutQuint", Quint);
    public static readonly Ease InExpo = In("InExpo", Expo), OutExpo = Out("OutExpo", Expo), InOutExpo = InOut("InOutExpo", Expo);
    public static readonly Ease InCirc = In("InCirc", Circ), OutCirc = Out("OutCirc", Circ), InOutCirc = InOut("InOutCirc", Circ);
    public static readonly Ease InBack = In("InBack", static t => Back(t, Overshoot)),
        OutBack = Out("OutBack", static t => Back(t, Overshoot)),
        InOutBack = InOut("InOutBack", static t => Back(t, Overshoot * 1.525f));
    public static readonly Ease InElastic = In("InElastic", static t => Elastic(t, 0.3f)),
        OutElastic = Out("OutElastic", static t => Elastic(t, 0.3f)),
        InOutElastic = InOut("InOutElastic", static t => Elastic(t, 0.45f));
    public static readonly Ease InBounce = In("InBounce", Bounce), OutBounce = Out("OutBounce", Bounce),
        InOutBounce = InOut("InOutBounce", Bounce);
    public static readonly Ease Flash = new("Flash", static t => Blink(t, 1)), InFlash = new("InFlash", static t => Blink(t, t)),
        OutFlash = new("OutFlash", static t => Blink(t, 1 - t)),
        InOutFlash = new("InOutFlash", static t => Blink(t, t < 0.5f ? 2 * t : 2 - 2 * t));

    /// <summary>Every named ease, in the order above.</summary>
    public static IReadOnlyList<Ease> All { get; } =
    [
        .. typeof(Ease).GetFields(BindingFlags.Public | BindingFlags.Static)
            .Where(field => field.FieldType == typeof(Ease)).Select(field => (Ease)field.GetValue(null)!),
    ];

    public static Ease Of(Curve curve) => new("Curve", curve.At);

    /// <summary>A cubic Bézier curve from 0,0 to 1,1 with two control points, as in style sheets.</summary>
    public static Ease Bezier(float x1, float y1, float x2, float y2) => new("Bezier", time =>
    {
        if (time is <= 0 or >= 1) return time;
        var (low, high) = (0f, 1f);
        for (var i = 0; i < 20; i++)
        {
            var middle = (low + high) / 2;
            if (Between(x1, x2, middle) < time) low = middle;
            else high = middle;
        }
        return Between(y1, y2, (low + high) / 2);

        static float Between(float a, float b, float t) => 3 * (1 - t) * (1 - t) * t * a + 3 * (1 - t) * t * t * b + t * t * t;
    });

    public float At(float t) => way(t);

    public override string ToString() => Name;

    private static Ease In(string name, Func<float, float> f) => new(name, f);
    private static Ease Out(string name, Func<float, float> f) => new(name, t => 1 - f(1 - t));
    private static Ease InOut(string name, Func<float, float> f) => new(name, t => t < 0.5f ? f(2 * t) / 2 : 1 - f(2 - 2 * t) / 2);

    private static float Sine(float t) => 1 - MathF.Cos(t * MathF.PI / 2);
    private static float Quad(float t) => t * t;
    private static float Cubic(float t) => t * t * t;
    private static float Quart(float t) => t * t * t * t;
    private static float Quint(float t) => t * t * t * t * t;
    private static float Expo(float t) => t <= 0 ? 0 : t >= 1 ? 1 : MathF.Pow(2, 10 * (t - 1));
    private static float Circ(float t) => 1 - MathF.Sqrt(Math.Max(0, 1 - t * t));
    private static float Back(float t, float beyond) => t * t * ((beyond + 1) * t - beyond);
    private static float Elastic(float t, float period) => t is <= 0 or >= 1
        ? t : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - period / 4) * 2 * MathF.PI / period);

    private static float Bounce(float t)
    {
        t = 1 - t;
        const float height = 7.5625f, step = 2.75f;
        return 1 - t switch
        {
            < 1 / step => height * t * t,
            < 2 / step => height * Square(t - 1.5f / step) + 0.75f,
            < 2.5f / step => height * Square(t - 2.25f / step) + 0.9375f,
            _ => height * Square(t - 2.625f / step) + 0.984375f,
        };
        static float Square(float x) => x * x;
    }

    // Alternates between start and end a few times, and finishes at the end.
    private static float Blink(float t, float strength)
    {
        if (t >= 1) return 1;
        const int blinks = 3;
        var part = t * blinks % 1;
        return (part < 0.5f ? part * 2 : 2 - part * 2) * strength;
    }
}
