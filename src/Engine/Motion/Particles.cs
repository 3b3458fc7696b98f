using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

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
/// Many small pieces that fly and turn, as confetti does. They start in the rectangle and are measured in its units; each
/// takes one of the colours at random.
/// </summary>
public sealed class Particles : Element
{
    private enum State { Stopped, Playing, Paused }

    private const int Colors = 16;
    private const float Longest = 0.05f; // a longer step would let pieces jump

    [Designed] private Gradient colors = new();
    [Designed] private Sprite[] pictures = [];

    private readonly SKColorFilter?[] filters = new SKColorFilter?[Colors];
    private Color filtersTint = Color.White;
    private Piece[] pieces = new Piece[64];
    private int count;
    private State state;
    private float emitted, owed;

    public Particles() => CatchesTouches = false;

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

    /// <summary>The longer side of a piece.</summary>
    [field: Designed] public Spread Size { get; set; } = 12;
    [field: Designed] public Spread Speed { get; set; } = 300;

    /// <summary>Where pieces fly, in degrees from the right, counted to the left.</summary>
    [field: Designed] public Spread Direction { get; set; } = new(0, 360);

    /// <summary>Degrees a second.</summary>
    [field: Designed] public Spread Spin { get; set; } = new(-360, 360);
    [field: Designed] public Vector2 Gravity { get; set; } = new(0, -400);

    /// <summary>The part of the speed that the air takes each second.</summary>
    [field: Designed] public float Drag { get; set; } = 0.5f;

    public Gradient ColorsToDraw
    {
        get => colors;
        set
        {
            colors = value;
            DropFilters();
        }
    }

    /// <summary>One of them at random for each piece; without any, pieces are small plates.</summary>
    public Sprite[] Pictures { get => pictures; set => pictures = value; }

    /// <summary>Until the last piece has gone; not while it pauses.</summary>
    public bool IsPlaying => state == State.Playing && (count > 0 || IsEmitting);
    public bool IsPaused => state == State.Paused;
    public int Count => count;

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

    protected override void Enabled()
    {
        if (PlaysWhenEnabled) Play(Reach.Alone);
    }

    protected override void Disabled() => (state, count) = (State.Stopped, 0);

    protected override void Destroyed() => DropFilters();

    protected override void EachFrame()
    {
        if (state != State.Playing) return;
        Redraw.Ask();
        for (var left = Clock.Delta; left > 0; left -= Longest) Step(MathF.Min(left, Longest));
        if (count > 0 || IsEmitting) return;
        state = State.Stopped;
        if (Stopped is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, this, this);
    }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (filtersTint != Tint) DropFilters();
        using var paint = new SKPaint { IsAntialias = true };
        // The pieces count from the pivot and upwards.
        var origin = new Vector2(size.X * Rect.Pivot.X, size.Y * (1 - Rect.Pivot.Y));
        foreach (ref readonly var piece in pieces.AsSpan(0, count))
        {
            var fading = MathF.Min(1, piece.Left / piece.Life * 4) * opacity;
            canvas.Save();
            canvas.Translate(origin.X + piece.At.X, origin.Y - piece.At.Y);
            canvas.RotateDegrees(-piece.Angle);
            // It turns in depth as well, which shows as getting flat.
            canvas.Scale(1, MathF.Cos(piece.Angle * 1.7f * Turn.ToRadians));
            var half = piece.Size / 2;
            if (piece.Picture is { } picture)
            {
                var across = half * picture.Size.X / MathF.Max(picture.Size.X, picture.Size.Y);
                var along = half * picture.Size.Y / MathF.Max(picture.Size.X, picture.Size.Y);
                paint.Color = SKColors.White.WithAlpha((byte)(fading * 255));
                paint.ColorFilter = filters[piece.Color] ??= SKColorFilter.CreateBlendMode(ColorAt(piece.Color, 1), SKBlendMode.Modulate);
                picture.Draw(canvas, new(-across, -along, across, along), paint);
            }
            else
            {
                paint.Color = ColorAt(piece.Color, fading);
                canvas.DrawRoundRect(-half, -half * 0.5f, piece.Size, half, half * 0.2f, half * 0.2f, paint);
            }
            canvas.Restore();
        }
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
        var (low, high) = (Rect.Min, Rect.Max);
        var angle = Direction.Draw() * Turn.ToRadians;
        var life = Lifetime.Draw();
        pieces[count++] = new()
        {
            At = new(Chance.Between(low.X, high.X), Chance.Between(low.Y, high.Y)),
            Motion = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * Speed.Draw(),
            Angle = Chance.Between(0, 360),
            Spin = Spin.Draw(),
            Size = Size.Draw(),
            Life = life,
            Left = life,
            Color = Chance.Below(Colors),
            Picture = pictures.Length > 0 ? Chance.OneOf(pictures) : null,
        };
    }

    private SKColor ColorAt(int index, float opacity)
    {
        var color = colors[index / (Colors - 1f)] * Tint;
        return new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255), (byte)(color.A * opacity * 255));
    }

    private void Each(Reach reach, Action<Particles> call)
    {
        call(this);
        if (reach == Reach.Alone) return;
        foreach (var below in Object.AllBelow<Particles>())
            if (below != this) call(below);
    }

    private void DropFilters()
    {
        foreach (var filter in filters) filter?.Dispose();
        Array.Clear(filters);
        filtersTint = Tint;
    }

    private struct Piece
    {
        public Vector2 At, Motion;
        public float Angle, Spin, Size, Life, Left;
        public int Color;
        public Sprite? Picture;
    }
}
