using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Engine.Time;

namespace Engine.Motion;

/// <summary>Whether a call also goes to the particles on the objects below.</summary>
public enum Reach { WithChildren, Alone }

/// <summary>A value drawn anew for each particle; both ends can come.</summary>
public readonly record struct Spread(float Low, float High)
{
    public static implicit operator Spread(float both) => new(both, both);

    internal float Draw() => Chance.Between(Low, High);
}

/// <summary>
/// Many small pieces that fly and turn, as confetti does. On a rectangle they start inside it and are flat pictures or
/// plates; elsewhere, or with a mesh, they are solid. Each takes one of the colours at random.
/// </summary>
public sealed class Particles : Component
{
    private enum State { Stopped, Playing, Paused }

    internal const int ColorCount = 16;
    private const float Longest = 0.05f; // a longer step would let pieces jump

    private Piece[] pieces = new Piece[64];
    private int count;
    private State state;
    private float emitted, owed;

    /// <summary>Solid pieces in place of flat ones; without it they are small plates. The material's main colour is set for each.</summary>
    [field: Designed] public Mesh? Mesh { get; set; }
    [field: Designed] public Material? Material { get; set; }

    /// <summary>One of them at random for each flat piece; without any, pieces are small plates.</summary>
    [field: Designed] public Sprite[] Pictures { get; set; } = [];

    /// <summary>The box about the object in which pieces start when it has no rectangle.</summary>
    [field: Designed] public Vector3 Area { get; set; }

    /// <summary>Pieces that come at once when it starts, and again with each round.</summary>
    [field: Designed] public int Burst { get; set; }

    /// <summary>Pieces a second.</summary>
    [field: Designed] public float Rate { get; set; }

    /// <summary>For how long new pieces come, in seconds.</summary>
    [field: Designed] public float Duration { get; set; } = 1;
    [field: Designed] public bool Loops { get; set; }
    [field: Designed] public bool PlaysWhenEnabled { get; set; }

    /// <summary>Seconds that a piece is seen. It fades in the last quarter.</summary>
    [field: Designed] public Spread Lifetime { get; set; } = 2;

    /// <summary>The longer side of a flat piece; the scale of a solid one.</summary>
    [field: Designed] public Spread Size { get; set; } = 12;
    [field: Designed] public Spread Speed { get; set; } = 300;

    /// <summary>Where pieces fly, in degrees from the right, counted to the left.</summary>
    [field: Designed] public Spread Direction { get; set; } = new(0, 360);

    /// <summary>The part of the speed with which they may fly towards the viewer or away.</summary>
    [field: Designed] public float Depth { get; set; }

    /// <summary>Degrees a second.</summary>
    [field: Designed] public Spread Spin { get; set; } = new(-360, 360);
    [field: Designed] public Vector3 Gravity { get; set; } = new(0, -400, 0);

    /// <summary>The part of the speed that the air takes each second.</summary>
    [field: Designed] public float Drag { get; set; } = 0.5f;

    /// <summary>Flat pieces turn over, as paper does. Pictures of solid things should not.</summary>
    [field: Designed] public bool TurnsOver { get; set; } = true;

    /// <summary>The height, drawn for each piece, at which it lands and bounces. Without it pieces fall out of sight.</summary>
    [field: Designed] public Spread? Floor { get; set; }

    [field: Designed] public Gradient Colors { get; set; } = new();

    /// <summary>Until the last piece has gone; not while it pauses.</summary>
    public bool IsPlaying => state == State.Playing && (count > 0 || IsEmitting);
    public bool IsPaused => state == State.Paused;
    public int Count => count;

    internal ReadOnlySpan<Piece> Pieces => pieces.AsSpan(0, count);

    /// <summary>The last piece has gone, and no more will come.</summary>
    public event Action<Particles>? Stopped;

    /// <summary>Starts, or goes on after a pause.</summary>
    public void Play(Reach reach = Reach.WithChildren) => Each(reach, static one =>
    {
        if (one.state == State.Stopped || !one.IsEmitting) one.Begin();
        one.state = State.Playing;
    });

    public void Pause(Reach reach = Reach.WithChildren) => Each(reach, static one =>
    {
        if (one.state == State.Playing) one.state = State.Paused;
    });

    /// <summary>No new pieces come; those in the air fly on.</summary>
    public void Stop(Reach reach = Reach.WithChildren) => Each(reach, static one => one.emitted = float.PositiveInfinity);

    /// <summary>Takes all pieces out of the air.</summary>
    public void Clear(Reach reach = Reach.WithChildren) => Each(reach, static one =>
    {
        one.count = 0;
        Redraw.Ask();
    });

    protected override void Created()
    {
        if (Mesh is null && Place is UiRect) Object.GetOrAdd<FlatPieces>().Source = this;
        else Object.GetOrAdd<SolidPieces>().Source = this;
    }

    protected override void Enabled()
    {
        if (PlaysWhenEnabled) Play(Reach.Alone);
    }

    protected override void Disabled() => (state, count) = (State.Stopped, 0);

    protected override void EachFrame()
    {
        if (state != State.Playing) return;
        Redraw.Ask();
        for (var left = Clock.Delta; left > 0; left -= Longest) Step(MathF.Min(left, Longest));
        if (count > 0 || IsEmitting) return;
        state = State.Stopped;
        Stopped.Call(this, this);
    }

    private bool IsEmitting => emitted < Duration || Loops && float.IsFinite(emitted);

    private void Begin()
    {
        (emitted, owed) = (0, 0);
        for (var i = 0; i < Burst; i++) Emit();
    }

    private void Step(float time)
    {
        for (var i = count - 1; i >= 0; i--)
        {
            ref var piece = ref pieces[i];
            piece.Left -= time;
            if (piece.Left <= 0)
            {
                piece = pieces[--count];
                continue;
            }
            piece.Motion = (piece.Motion + Gravity * time) * MathF.Pow(1 - Math.Clamp(Drag, 0, 0.999f), time);
            piece.At += piece.Motion * time;
            piece.Angle += piece.Spin * time;
            if (piece.At.Y < piece.Floor && piece.Motion.Y < 0) piece.Land();
        }
        if (!IsEmitting) return;
        emitted += time;
        if (emitted >= Duration && Loops)
        {
            emitted -= Duration;
            for (var i = 0; i < Burst; i++) Emit();
        }
        for (owed += Rate * time; owed >= 1; owed--) Emit();
    }

    private void Emit()
    {
        if (count == pieces.Length) Array.Resize(ref pieces, count * 2);
        var (low, high) = Place is UiRect rect ? (new Vector3(rect.Min, 0), new Vector3(rect.Max, 0)) : (-Area / 2, Area / 2);
        var (sin, cos) = MathF.SinCos(Direction.Draw() * Turn.ToRadians);
        var life = Lifetime.Draw();
        pieces[count++] = new()
        {
            At = new(Chance.Between(low.X, high.X), Chance.Between(low.Y, high.Y), Chance.Between(low.Z, high.Z)),
            Motion = new Vector3(cos, sin, Chance.Between(-Depth, Depth)) * Speed.Draw(),
            Axis = Near.Unit(new Vector3(Chance.Between(-1, 1), Chance.Between(-1, 1), Chance.Between(-1, 1))),
            Angle = Chance.Between(0, 360),
            Spin = Spin.Draw(),
            Size = Size.Draw(),
            Floor = Floor?.Draw() ?? float.NegativeInfinity,
            Life = life,
            Left = life,
            Color = Chance.Below(ColorCount),
            Picture = Pictures.Length > 0 ? Chance.OneOf(Pictures) : null,
        };
    }

    internal Color ColorAt(int index) => Colors[index / (ColorCount - 1f)];

    private void Each(Reach reach, Action<Particles> call)
    {
        call(this);
        if (reach == Reach.Alone) return;
        foreach (var below in Object.AllBelow<Particles>())
            if (below != this) call(below);
    }

    internal struct Piece
    {
        public Vector3 At, Motion, Axis;
        public float Angle, Spin, Size, Floor, Life, Left;
        public int Color;
        public Sprite? Picture;

        public void Land()
        {
            At.Y = Floor;
            Motion *= new Vector3(0.6f, -0.4f, 0.6f);
            Spin *= -0.4f;
        }
    }
}
