using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Engine.Time;

namespace Engine.Motion;

/// <summary>Whether a call also affects the particles on the objects below.</summary>
public enum Reach { WithChildren, Alone }

/// <summary>A range from which a random value is drawn for each particle, both ends included.</summary>
public readonly record struct Spread(float Low, float High)
{
    public static implicit operator Spread(float both) => new(both, both);

    internal float Draw() => Chance.Between(Low, High);
}

/// <summary>
/// Many small pieces that fly and turn, such as confetti. On a rectangle they start inside it and are flat pictures or small rectangles;
/// elsewhere, or with a mesh, they are solid. Each piece gets one of the colours at random.
/// </summary>
public sealed class Particles : Component
{
    private enum State { Stopped, Playing, Paused }

    internal const int ColorCount = 16;
    private const float Longest = 0.05f; // longer steps would make pieces jump

    private Piece[] pieces = new Piece[64];
    private int count;
    private State state;
    private float emitted, owed;

    /// <summary>
    /// The mesh of solid pieces, which replace flat ones; if null, pieces are small rectangles. Each piece sets the main colour of its
    /// material.
    /// </summary>
    [field: Designed] public Mesh? Mesh { get; set; }
    [field: Designed] public Material? Material { get; set; }

    /// <summary>The pictures from which one is chosen at random for each flat piece; if empty, pieces are small rectangles.</summary>
    [field: Designed] public Sprite[] Pictures { get; set; } = [];

    /// <summary>The size of the box around the object in which pieces start if the object has no rectangle.</summary>
    [field: Designed] public Vector3 Area { get; set; }

    /// <summary>The number of pieces that appear at once at the start, and again with each loop.</summary>
    [field: Designed] public int Burst { get; set; }

    /// <summary>New pieces per second.</summary>
    [field: Designed] public float Rate { get; set; }

    /// <summary>The time in seconds during which new pieces appear.</summary>
    [field: Designed] public float Duration { get; set; } = 1;
    [field: Designed] public bool Loops { get; set; }
    [field: Designed] public bool PlaysWhenEnabled { get; set; }

    /// <summary>The lifetime of a piece in seconds. It fades out in the last quarter.</summary>
    [field: Designed] public Spread Lifetime { get; set; } = 2;

    /// <summary>The longer side of a flat piece, or the scale of a solid one.</summary>
    [field: Designed] public Spread Size { get; set; } = 12;
    [field: Designed] public Spread Speed { get; set; } = 300;

    /// <summary>The direction in which pieces fly, in degrees counter-clockwise from the right.</summary>
    [field: Designed] public Spread Direction { get; set; } = new(0, 360);

    /// <summary>The part of the speed with which pieces may fly towards the viewer or away.</summary>
    [field: Designed] public float Depth { get; set; }

    /// <summary>The rotation in degrees per second.</summary>
    [field: Designed] public Spread Spin { get; set; } = new(-360, 360);
    [field: Designed] public Vector3 Gravity { get; set; } = new(0, -400, 0);

    /// <summary>The part of the speed that air resistance takes away each second.</summary>
    [field: Designed] public float Drag { get; set; } = 0.5f;

    /// <summary>Whether flat pieces also turn over in depth, like paper. Switch it off for pictures of solid things.</summary>
    [field: Designed] public bool TurnsOver { get; set; } = true;

    /// <summary>The height at which pieces land and bounce, drawn for each piece. If null, pieces fall out of sight.</summary>
    [field: Designed] public Spread? Floor { get; set; }

    [field: Designed] public Gradient Colors { get; set; } = new();

    /// <summary>True until the last piece has disappeared; false while paused.</summary>
    public bool IsPlaying => state == State.Playing && (count > 0 || IsEmitting);
    public bool IsPaused => state == State.Paused;
    public int Count => count;

    internal ReadOnlySpan<Piece> Pieces => pieces.AsSpan(0, count);

    /// <summary>Raised when the last piece has disappeared and no more will appear.</summary>
    public event Action<Particles>? Stopped;

    /// <summary>Starts the particles, or resumes them after a pause.</summary>
    public void Play(Reach reach = Reach.WithChildren) => Each(reach, static one =>
    {
        if (one.state == State.Stopped || !one.IsEmitting) one.Begin();
        one.state = State.Playing;
    });

    public void Pause(Reach reach = Reach.WithChildren) => Each(reach, static one =>
    {
        if (one.state == State.Playing) one.state = State.Paused;
    });

    /// <summary>Stops new pieces from appearing; existing ones fly on.</summary>
    public void Stop(Reach reach = Reach.WithChildren) => Each(reach, static one => one.emitted = float.PositiveInfinity);

    /// <summary>Removes all pieces.</summary>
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
