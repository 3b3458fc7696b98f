using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Queries;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Moments.Bags;

/// <summary>The bricks in a bag: they lie in random poses, move now and then, and fly out when the bag is torn open.</summary>
internal sealed class BagBricks : Component
{
    /// <summary>The highest number of bricks in the picture; more make no visible difference.</summary>
    public const int Most = 100;

    /// <summary>Half of the bag's inner width and height, in centimetres.</summary>
    public static readonly Vector2 HalfSize = new(5, 5.4f);

    // Times in seconds, lengths in centimetres, for the small movements and for the burst.
    private const float Stir = 0.4f, StirEach = 1.6f, Farthest = 0.25f, Gravity = -40, Push = 11, ToViewer = 5, Spin = 320,
        Nearest = 14, Deepest = 24, FirstGone = 1.2f, LastGone = 1.45f;

    /// <summary>How far a camera with a field of view of 60° sees downwards, relative to the depth.</summary>
    private const float Below = 0.58f;

    private readonly List<Piece> pieces = [];
    private bool areFlying;
    private double filledAt;

    /// <summary>Selects the bricks to show. Those in rare colours come first, so that each colour is included.</summary>
    public static IEnumerable<BrickInfo> Choose(IEnumerable<BrickInfo> bricks) => bricks.Where(static info => !info.Brick.IsStickerBrick())
        .GroupBy(static info => info.Brick.GetColorIdentifier()).OrderBy(static same => same.Count()).SelectMany(static same => same)
        .Take(Most);

    public void Fill(IEnumerable<BrickInfo> bricks)
    {
        filledAt = Clock.Now;
        foreach (var info in Choose(bricks))
        {
            if (SceneBrickFactory.CreateBrick(info.Draft, info.Brick, Object, $"{info.Brick.Design.Id}-{pieces.Count}", null,
                useFirstPart: true, useDefaultGeometry: false, buildCollisionVolumes: false) is not { } brick) continue;
            brick.SetVisibility(SceneBrickVisibility.Visible, force: true);
            brick.SetLayers(RenderConstants.OPAQUE_LAYER, RenderConstants.SIMPLE_TRANSPARENT_LAYER);
            // The brick is tilted towards the viewer, so that its knobs are visible, and then rolled at random.
            brick.Place.Rotation = Turn.FromAngles(0, 0, Chance.Between(-60, 60)) * Turn.FromAngles(Chance.Between(-70, -25), 0, 0)
                * Turn.FromAngles(0, Chance.Between(0, 360), 0);
            pieces.Add(new(brick));
        }
        var depth = 0f;
        for (var i = pieces.Count - 1; i >= 0; i--)
        {
            var box = pieces[i].Measure();
            var room = HalfSize - box.HalfSize.AsVector2();
            if (room.X < 0 || room.Y < 0)
            {
                pieces[i].Brick.Object.DestroyNow();
                pieces.RemoveAt(i);
                continue;
            }
            // The bricks are spread over the four quarters of the bag in turn.
            var quarter = new Vector2(i % 2 == 0 ? -0.5f : 0.5f, i / 2 % 2 == 0 ? 0.5f : -0.5f) * HalfSize;
            var at = Vector2.Clamp(quarter + new Vector2(Chance.Between(-0.5f, 0.5f), Chance.Between(-0.5f, 0.5f)) * HalfSize, -room, room);
            depth += box.HalfSize.Z;
            pieces[i].Brick.Place.Position += Place.PointToWorld(new(at, depth)) - box.Center;
            pieces[i].Home = pieces[i].Brick.Place.LocalPosition;
            depth += box.HalfSize.Z;
        }
    }

    /// <summary>
    /// Lets the bricks fly apart in front of a camera in the scene's origin. Each one rises as fast as it can and still fall out of the
    /// picture before the model comes back.
    /// </summary>
    public void Burst()
    {
        areFlying = true;
        foreach (var piece in pieces)
        {
            var place = piece.Brick.Place;
            place.Position = place.Position with { Z = Chance.Between(Nearest, Deepest) };
            var aside = Near.Unit(new Vector3(place.Position.X, place.Position.Y + HalfSize.Y, 0)).X;
            var (gone, near) = (Chance.Between(FirstGone, LastGone), Chance.Between(0, 1) * ToViewer);
            var fall = place.Position.Y + (place.Position.Z - near * gone) * Below + piece.Measure().HalfSize.Length();
            piece.Speed = new(aside * Chance.Between(0.5f, 1) * Push, -fall / gone - Gravity * gone / 2, -near);
            piece.Axis = Near.Unit(new Vector3(Chance.Between(-1, 1), Chance.Between(-1, 1), Chance.Between(-1, 1)));
            piece.Turning = Chance.Between(0.3f, 1) * Spin;
        }
    }

    protected override void EachFrame()
    {
        var (seconds, now) = (Clock.Delta, (float)(Clock.Now - filledAt));
        foreach (var piece in pieces)
        {
            var place = piece.Brick.Place;
            if (!areFlying)
            {
                var part = (now + piece.Late) % StirEach / Stir;
                place.LocalPosition = piece.Home + (part < 1 ? piece.Stirring * MathF.Sin(part * MathF.PI) : Vector3.Zero);
                continue;
            }
            piece.Speed += new Vector3(0, Gravity * seconds, 0);
            place.Position += piece.Speed * seconds;
            place.Rotation = Turn.About(piece.Axis, piece.Turning * seconds) * place.Rotation;
        }
    }

    private sealed class Piece(SceneBrick brick)
    {
        public SceneBrick Brick => brick;
        public Vector3 Stirring { get; } = new(Chance.Between(-Farthest, Farthest), Chance.Between(0, Farthest), 0);
        public float Late { get; } = Chance.Between(0, StirEach);
        public Vector3 Home, Speed, Axis;
        public float Turning;

        public Bounds Measure() => BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true) ?? default;
    }
}
