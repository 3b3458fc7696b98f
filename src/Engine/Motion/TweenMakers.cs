using System.Numerics;
using Engine.Maths;

namespace Engine.Motion;

public abstract partial class Tween
{
    /// <summary>
    /// Changes the value that <paramref name="set"/> writes to <paramref name="end"/>; the start value is read at the first step.
    /// </summary>
    public static Tween To(Func<float> get, Action<float> set, float end, double seconds) =>
        new ValueTween<float>(get, set, end, seconds, Blends.Number);
    public static Tween To(Func<Vector2> get, Action<Vector2> set, Vector2 end, double seconds) =>
        new ValueTween<Vector2>(get, set, end, seconds, Blends.Vector2);
    public static Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 end, double seconds) =>
        new ValueTween<Vector3>(get, set, end, seconds, Blends.Vector3);
    public static Tween To(Func<Color> get, Action<Color> set, Color end, double seconds) =>
        new ValueTween<Color>(get, set, end, seconds, Blends.Color);
    public static Tween To(Func<Quaternion> get, Action<Quaternion> set, Quaternion end, double seconds) =>
        new ValueTween<Quaternion>(get, set, end, seconds, Blends.Rotation);

    /// <summary>Calls <paramref name="show"/> with values from 0 to 1.</summary>
    public static Tween Over(double seconds, Action<float> show) => new StepTween(static () => { }, show, seconds);

    /// <summary>
    /// Calls <paramref name="show"/> with values from 0 to 1; <paramref name="begin"/> reads the start values before the first step.
    /// </summary>
    public static Tween Over(double seconds, Action begin, Action<float> show) => new StepTween(begin, show, seconds);

    /// <summary>A tween that changes nothing, for the calls at its start and end.</summary>
    public static Tween Nothing(double seconds) => new StepTween(static () => { }, static _ => { }, seconds);

    /// <summary>Runs the action once, after some seconds.</summary>
    public static Tween Later(double seconds, Action action) => Nothing(0).After(seconds).WhenCompleted(action);

    /// <summary>Wraps a setter so that it gets whole numbers; halves are rounded to even.</summary>
    public static Action<float> Whole(Action<float> set) => value => set(MathF.Round(value));
    public static Action<Vector2> Whole(Action<Vector2> set) => value => set(new(MathF.Round(value.X), MathF.Round(value.Y)));
    public static Action<Vector3> Whole(Action<Vector3> set) =>
        value => set(new(MathF.Round(value.X), MathF.Round(value.Y), MathF.Round(value.Z)));

    /// <summary>Adds <paramref name="way"/> to a value over time; several such tweens on one value add up.</summary>
    public static Tween By(Func<Vector3> get, Action<Vector3> set, Vector3 way, double seconds)
    {
        var gone = Vector3.Zero;
        return new StepTween(static () => { }, part =>
        {
            set(get() + way * part - gone);
            gone = way * part;
        }, seconds);
    }

    public static Tween By(Func<Color> get, Action<Color> set, Func<Color> end, double seconds)
    {
        var (way, gone) = (Vector4.Zero, Vector4.Zero);
        return new StepTween(() => way = end().AsVector - get().AsVector, part =>
        {
            set(Color.From(get().AsVector + way * part - gone));
            gone = way * part;
        }, seconds);
    }

    /// <summary>Adds a rotation, in degrees about the fixed axes; several such tweens add up.</summary>
    public static Tween TurnBy(Func<Quaternion> get, Action<Quaternion> set, Vector3 degrees, double seconds,
        TurnKind kind = TurnKind.AddInWorld)
    {
        var gone = Quaternion.Identity;
        return new StepTween(static () => { }, part =>
        {
            var now = Turn.FromAngles(degrees * part);
            set(kind == TurnKind.AddLocally
                ? get() * Quaternion.Inverse(gone) * now
                : now * Quaternion.Inverse(gone) * get());
            gone = now;
        }, seconds);
    }

    /// <summary>Rotates to angles in degrees, by the short or the whole way, or adds the angles.</summary>
    public static Tween Angles(Func<Quaternion> get, Action<Quaternion> set, Vector3 degrees, double seconds,
        TurnKind kind = TurnKind.ShortWay)
    {
        if (kind is TurnKind.AddInWorld or TurnKind.AddLocally) return TurnBy(get, set, degrees, seconds, kind);
        var (start, way) = (Vector3.Zero, Vector3.Zero);
        return new StepTween(
            () =>
            {
                start = Turn.ToAngles(get());
                way = degrees - start;
                if (kind == TurnKind.ShortWay) way = new(Short(way.X), Short(way.Y), Short(way.Z));
            },
            part => set(Turn.FromAngles(start + way * part)), seconds);

        static float Short(float angle) => MathF.IEEERemainder(angle, 360);
    }

    /// <summary>Swings the value out, back past its start, and lets it come to rest there.</summary>
    public static Tween Punch(Func<Vector3> get, Action<Vector3> set, Vector3 strength, double seconds, int vibrato = 10,
        float elasticity = 1)
    {
        var swings = Math.Max(2, (int)(vibrato * seconds));
        var start = Vector3.Zero;
        return new StepTween(() => start = get(), part =>
        {
            if (part is <= 0 or >= 1)
            {
                set(start);
                return;
            }
            var swing = part * swings;
            var side = (int)swing % 2 == 0 ? 1 : -Math.Clamp(elasticity, 0, 1);
            set(start + strength * (side * (1 - part) * MathF.Sin(swing % 1 * MathF.PI)));
        }, seconds).With(Ease.Linear);
    }

    /// <summary>
    /// Shakes the value about its start; <paramref name="randomness"/> is the largest deviation of each step from the line, in degrees.
    /// </summary>
    public static Tween Shake(Func<Vector3> get, Action<Vector3> set, Vector3 strength, double seconds, int vibrato = 10,
        float randomness = 90, bool fadeOut = true, bool flat = false)
    {
        var count = Math.Max(2, (int)(vibrato * seconds));
        var points = new Vector3[count + 1];
        var start = Vector3.Zero;
        return new StepTween(() =>
        {
            start = get();
            var angle = Random.Shared.NextSingle() * 360;
            for (var i = 1; i < count; i++)
            {
                angle += 180 + (Random.Shared.NextSingle() * 2 - 1) * randomness;
                var lift = flat ? 0 : (Random.Shared.NextSingle() * 2 - 1) * randomness;
                var direction = Vector3.Transform(Vector3.UnitX, Turn.FromAngles(0, lift, angle));
                points[i] = direction * strength * (fadeOut ? 1 - (float)i / count : 1);
            }
        }, part =>
        {
            var step = Math.Clamp(part, 0, 1) * count;
            var i = Math.Min((int)step, count - 1);
            set(part is <= 0 or >= 1 ? start : start + Vector3.Lerp(points[i], points[i + 1], step - i));
        }, seconds).With(Ease.Linear);
    }

    /// <summary>Moves to the end in jumps.</summary>
    public static Sequence Jump(Func<Vector3> get, Action<Vector3> set, Vector3 end, float height, int jumps, double seconds)
    {
        var start = Vector3.Zero;
        jumps = Math.Max(1, jumps);
        return new Sequence().Append(new StepTween(() => start = get(), part =>
        {
            var jump = part * jumps % 1;
            set(part >= 1 ? end : Vector3.Lerp(start, end, part) + Vector3.UnitY * (height * 4 * jump * (1 - jump)));
        }, seconds).With(Ease.Linear));
    }
}

public enum TurnKind
{
    /// <summary>The shortest way: at most half a turn about each axis.</summary>
    ShortWay,

    /// <summary>The whole difference between the angles, which may be several turns.</summary>
    WholeWay,

    /// <summary>Adds the angles, about the world's axes.</summary>
    AddInWorld,

    /// <summary>Adds the angles, about the object's own axes.</summary>
    AddLocally,
}
