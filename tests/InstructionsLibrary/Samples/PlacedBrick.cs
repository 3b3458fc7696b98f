using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Tests.Samples;

/// <summary>The space that a brick takes, in half studs and whole plates: integers can be compared exactly.</summary>
internal sealed record PlacedBrick(Brick Brick, BrickTable.Kind Kind, int Left, int Bottom, int Back, int Width, int Depth)
{
    private const int Half = 2;

    public int Top => Bottom + Kind.Height;

    public static PlacedBrick Of(Brick brick)
    {
        var kind = BrickTable.Kinds[brick.Parts[0].Design.Id];
        var pose = brick.Parts[0].Bones[0].Transformation;
        var (place, turn) = (pose.Position.PlovoValue, pose.Rotation.PlovoValue);
        var sideways = Math.Abs(turn.Y) is > 0.7f and < 0.72f;
        var (width, depth) = sideways ? (kind.Depth, kind.Width) : (kind.Width, kind.Depth);
        return new(brick, kind,
            Whole((place.X / BrickTable.Stud - width / 2f) * Half), Whole(place.Y / BrickTable.Plate),
            Whole((place.Z / BrickTable.Stud - depth / 2f) * Half),
            width * Half, depth * Half);
    }

    public bool Overlaps(PlacedBrick other) => IsOverOrUnder(other) && Bottom < other.Top && other.Bottom < Top;

    public bool IsOverOrUnder(PlacedBrick other) =>
        Left < other.Left + other.Width && other.Left < Left + Width && Back < other.Back + other.Depth && other.Back < Back + Depth;

    /// <summary>
    /// Whether this brick is held by a knob of the lower one. Knobs fit below the middle of a stud, and into the tubes between
    /// studs.
    /// </summary>
    public bool StandsOn(PlacedBrick lower)
    {
        if (Bottom != lower.Top) return false;
        var knobs = lower.Knobs().Where(knob => knob.X > Left && knob.X < Left + Width && knob.Z > Back && knob.Z < Back + Depth).ToList();
        Assert.All(knobs,
            knob => Assert.True((knob.X - Left) % Half == (knob.Z - Back) % Half,
                $"{Brick.PersistentId} stands between the knobs of {lower.Brick.PersistentId}"));
        return knobs.Count > 0;
    }

    private IEnumerable<(int X, int Z)> Knobs() => Kind.Knobs switch
    {
        "none" => [],
        "middle" => [(Left + Width / 2, Back + Depth / 2)],
        _ => from x in Enumerable.Range(0, Width / Half)
             from z in Enumerable.Range(0, Depth / Half)
             select (Left + 1 + x * Half, Back + 1 + z * Half),
    };

    private static int Whole(float value)
    {
        Assert.Equal(MathF.Round(value), value, 0.01f);
        return (int)MathF.Round(value);
    }
}
