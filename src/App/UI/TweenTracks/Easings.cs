namespace App.UI.TweenTracks;

/// <summary>
/// The eases of timeline clips, which map the fraction of the time to the fraction of the motion. Inputs and results are not clamped.
/// </summary>
public static class Easings
{
    public enum Functions
    {
        Linear, QuadraticEaseIn, QuadraticEaseOut, QuadraticEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut, QuarticEaseIn,
        QuarticEaseOut, QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut, QuinticEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut,
        CircularEaseIn, CircularEaseOut, CircularEaseInOut, ExponentialEaseIn, ExponentialEaseOut, ExponentialEaseInOut, ElasticEaseIn,
        ElasticEaseOut, ElasticEaseInOut, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut, BounceEaseInOut,
    }

    public const float PI = MathF.PI, HALFPI = MathF.PI / 2;
    private const float Swings = 13 * HALFPI;

    // In the order of <see cref="Functions"/>.
    private static readonly Func<float, float>[] functions =
    [
        Linear, QuadraticEaseIn, QuadraticEaseOut, QuadraticEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut, QuarticEaseIn,
        QuarticEaseOut, QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut, QuinticEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut,
        CircularEaseIn, CircularEaseOut, CircularEaseInOut, ExponentialEaseIn, ExponentialEaseOut, ExponentialEaseInOut, ElasticEaseIn,
        ElasticEaseOut, ElasticEaseInOut, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut, BounceEaseInOut,
    ];

    public static float Interpolate(float p, Functions function) => (uint)function < functions.Length ? functions[(int)function](p) : p;

    public static float Linear(float p) => p;

    public static float QuadraticEaseIn(float p) => p * p;
    public static float QuadraticEaseOut(float p) => -p * (p - 2);
    public static float QuadraticEaseInOut(float p) => p < 0.5f ? 2 * p * p : -2 * p * p + 4 * p - 1;

    public static float CubicEaseIn(float p) => Power(p, 3);
    public static float CubicEaseOut(float p) => Power(p - 1, 3) + 1;
    public static float CubicEaseInOut(float p) => p < 0.5f ? 4 * Power(p, 3) : 0.5f * Power(2 * p - 2, 3) + 1;

    public static float QuarticEaseIn(float p) => Power(p, 4);
    public static float QuarticEaseOut(float p) => Power(p - 1, 3) * (1 - p) + 1;
    public static float QuarticEaseInOut(float p) => p < 0.5f ? 8 * Power(p, 4) : -8 * Power(p - 1, 4) + 1;

    public static float QuinticEaseIn(float p) => Power(p, 5);
    public static float QuinticEaseOut(float p) => Power(p - 1, 5) + 1;
    public static float QuinticEaseInOut(float p) => p < 0.5f ? 16 * Power(p, 5) : 0.5f * Power(2 * p - 2, 5) + 1;

    public static float SineEaseIn(float p) => MathF.Sin((p - 1) * HALFPI) + 1;
    public static float SineEaseOut(float p) => MathF.Sin(p * HALFPI);
    public static float SineEaseInOut(float p) => 0.5f * (1 - MathF.Cos(p * PI));

    public static float CircularEaseIn(float p) => 1 - MathF.Sqrt(1 - p * p);
    public static float CircularEaseOut(float p) => MathF.Sqrt((2 - p) * p);
    public static float CircularEaseInOut(float p) =>
        p < 0.5f ? 0.5f * (1 - MathF.Sqrt(1 - 4 * p * p)) : 0.5f * (MathF.Sqrt(-(2 * p - 3) * (2 * p - 1)) + 1);

    public static float ExponentialEaseIn(float p) => p == 0 ? p : MathF.Pow(2, 10 * (p - 1));
    public static float ExponentialEaseOut(float p) => p == 1 ? p : 1 - MathF.Pow(2, -10 * p);
    public static float ExponentialEaseInOut(float p) =>
        p is 0 or 1 ? p : p < 0.5f ? 0.5f * MathF.Pow(2, 20 * p - 10) : -0.5f * MathF.Pow(2, -20 * p + 10) + 1;

    public static float ElasticEaseIn(float p) => MathF.Sin(Swings * p) * MathF.Pow(2, 10 * (p - 1));
    public static float ElasticEaseOut(float p) => MathF.Sin(-Swings * (p + 1)) * MathF.Pow(2, -10 * p) + 1;
    public static float ElasticEaseInOut(float p) => p < 0.5f ? 0.5f * ElasticEaseIn(2 * p) : 0.5f * ElasticEaseOut(2 * p - 1) + 0.5f;

    public static float BackEaseIn(float p) => Power(p, 3) - p * MathF.Sin(p * PI);
    public static float BackEaseOut(float p) => 1 - BackEaseIn(1 - p);
    public static float BackEaseInOut(float p) => p < 0.5f ? 0.5f * BackEaseIn(2 * p) : 0.5f * BackEaseOut(2 * p - 1) + 0.5f;

    public static float BounceEaseIn(float p) => 1 - BounceEaseOut(1 - p);
    public static float BounceEaseOut(float p) => p switch
    {
        < 4 / 11f => 121 * p * p / 16,
        < 8 / 11f => 363 / 40f * p * p - 99 / 10f * p + 17 / 5f,
        < 9 / 10f => 4356 / 361f * p * p - 35442 / 1805f * p + 16061 / 1805f,
        _ => 54 / 5f * p * p - 513 / 25f * p + 268 / 25f,
    };
    public static float BounceEaseInOut(float p) => p < 0.5f ? 0.5f * BounceEaseIn(2 * p) : 0.5f * BounceEaseOut(2 * p - 1) + 0.5f;

    private static float Power(float p, int times)
    {
        var power = p;
        while (--times > 0) power *= p;
        return power;
    }
}
