using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

public enum ScrollKind
{
    /// <summary>Dragged beyond its end, the content follows with resistance and springs back.</summary>
    Springy,

    /// <summary>The content stops at its ends.</summary>
    Clamped,

    /// <summary>The content can be moved anywhere.</summary>
    Free,
}

/// <summary>
/// Shows a part of its content and scrolls it with the finger or the wheel. Other components can hand over a drag that they have received
/// by calling the three drag methods.
/// </summary>
public class ScrollView : Component, ITakesDrags, ITakesWheel, IGlides
{
    private const float WheelStep = 100, WheelRate = 20, SlowestGlide = 10, Glide = 0.135f, SpringRate = 12, Reluctance = 0.55f;

    [Designed] private SceneObject? content, viewport;
    [Designed] private bool sideways, upright = true;
    [Designed] private ScrollKind kind;
    private Vector2 dragStart, contentStart, speed;
    private Vector2 lastTold = new(float.NaN);

    /// <summary>The way that the content still has to go after the wheel was turned.</summary>
    private Vector2 rolling;

    /// <summary>Raised with the new normalised position whenever it changes.</summary>
    public event Action<Vector2>? Scrolled;

    /// <summary>The object that is scrolled; a child of <see cref="Viewport"/>.</summary>
    public SceneObject? Content { get => content; set => content = value; }

    /// <summary>The object through which the content is seen; by default the view itself.</summary>
    public SceneObject Viewport { get => viewport ?? Object; set => viewport = value; }

    public bool Sideways { get => sideways; set => sideways = value; }
    public bool Upright { get => upright; set => upright = value; }
    public ScrollKind Kind { get => kind; set => kind = value; }

    /// <summary>Whether a finger is dragging the content.</summary>
    public bool IsDragged { get; private set; }

    /// <summary>The content's speed in points per second. Setting it pushes the content; zero stops it.</summary>
    public Vector2 Speed { get => speed; set => speed = value; }

    /// <summary>The normalised position: x 0 is the left end, y 1 the top. Content that fits reads as 0 and 1.</summary>
    public Vector2 Position
    {
        get
        {
            var (hidden, gone) = (Hidden, Gone);
            return new(hidden.X > 0 ? gone.X / hidden.X : 0, hidden.Y > 0 ? gone.Y / hidden.Y : 1);
        }
        set
        {
            Stop();
            var hidden = Hidden;
            var wished = new Vector2(hidden.X > 0 ? hidden.X * value.X : 0, hidden.Y > 0 ? hidden.Y * value.Y : hidden.Y);
            Move(Gone - wished);
        }
    }

    /// <summary>How much larger the content is than the viewport, along each axis.</summary>
    public Vector2 Hidden => content is { Place: UiRect inside } ? inside.Size * Scale(inside) - Viewport.Rect.Size : Vector2.Zero;

    public virtual void DragBegan(Pointer pointer)
    {
        if (content is null) return;
        IsDragged = true;
        Stop();
        (dragStart, contentStart) = (Local(pointer.PressPosition), content.Rect.Position2);
        if (kind != ScrollKind.Springy || Beyond is var beyond && beyond == Vector2.Zero) return;
        // Caught while it springs back, the content goes on with the same resistance.
        contentStart += new Vector2(Pull(beyond.X, Viewport.Rect.Width), Pull(beyond.Y, Viewport.Rect.Height)) - beyond;
    }

    public virtual void Dragged(Pointer pointer)
    {
        if (!IsDragged || content is null) return;
        var wished = contentStart + Along(Local(pointer.Position) - dragStart);
        Move(wished - content.Rect.Position2);
        if (kind == ScrollKind.Free) return;
        var beyond = Beyond;
        if (beyond == Vector2.Zero) return;
        Move(-beyond);
        if (kind == ScrollKind.Springy) Move(new(Resist(beyond.X, Viewport.Rect.Width), Resist(beyond.Y, Viewport.Rect.Height)));
    }

    public virtual void DragEnded(Pointer pointer)
    {
        if (IsDragged && !pointer.IsCancelled) speed = Along(Local(pointer.Position) - Local(pointer.Position - pointer.Speed));
        IsDragged = false;
    }

    float IGlides.GlideSpeed => MathF.Max(speed.Length(), kind == ScrollKind.Springy ? Beyond.Length() * SpringRate : 0);
    void IGlides.StopGliding() => Stop();

    void ITakesWheel.Scrolled(Pointer pointer)
    {
        var steps = pointer.Wheel;
        // A view that only scrolls horizontally also reacts to the ordinary vertical wheel.
        var way = rolling + Along(upright ? new(-steps.X, -steps.Y) : new(steps.Y - steps.X, 0)) * WheelStep;
        if (kind != ScrollKind.Free) way -= BeyondAfter(way);
        // If the content is already at its end, the wheel scrolls the view around this one.
        if (Vector2.Distance(way, rolling) < 0.01f) pointer.PassOn();
        (speed, rolling) = (Vector2.Zero, way);
    }

    protected override void Disabled()
    {
        IsDragged = false;
        Stop();
    }

    protected override void Late()
    {
        if (content is null) return;
        var seconds = Clock.RealDelta;
        if (kind == ScrollKind.Clamped) SpringBack(seconds); // the content may have become smaller
        if (IsDragged || Pointers.Hold(Object)) Stop();
        else if (rolling != Vector2.Zero) Roll(seconds);
        else
        {
            if (kind == ScrollKind.Springy) SpringBack(seconds);
            GlideOn(seconds);
        }
        var position = Position;
        if (position == lastTold) return;
        var isFirst = float.IsNaN(lastTold.X);
        lastTold = position;
        if (!isFirst) Scrolled.Call(position, this);
    }

    private void Stop() => speed = rolling = Vector2.Zero;

    private void Roll(float seconds)
    {
        var step = rolling.Length() < 0.5f ? rolling : rolling * (1 - MathF.Exp(-WheelRate * seconds));
        rolling -= step;
        Move(step);
    }

    private void SpringBack(float seconds)
    {
        var beyond = Beyond;
        if (beyond == Vector2.Zero) return;
        var part = kind == ScrollKind.Clamped || beyond.Length() < 0.5f ? 1 : 1 - MathF.Exp(-SpringRate * seconds);
        if (beyond.X != 0) speed.X = 0;
        if (beyond.Y != 0) speed.Y = 0;
        Move(-beyond * part);
    }

    private void GlideOn(float seconds)
    {
        if (speed == Vector2.Zero) return;
        speed *= MathF.Pow(Glide, seconds);
        if (speed.Length() < SlowestGlide) speed = Vector2.Zero;
        Move(speed * seconds);
        if (kind == ScrollKind.Clamped) SpringBack(seconds);
    }

    /// <summary>How far the content's lower left corner lies outside the viewport's.</summary>
    private Vector2 Gone
    {
        get
        {
            if (content is not { Place: UiRect inside }) return Vector2.Zero;
            var low = new Vector2(inside.LocalPosition.X, inside.LocalPosition.Y) + inside.Min * Scale(inside);
            return Viewport.Rect.Min - low;
        }
    }

    /// <summary>How far the content has been moved beyond its ends; positive to the right and up.</summary>
    private Vector2 Beyond => BeyondAfter(Vector2.Zero);

    private Vector2 BeyondAfter(Vector2 way)
    {
        var (hidden, gone) = (Hidden, Gone - way);
        // Content that fits is aligned to the top left.
        return Along(new(
            hidden.X <= 0 ? -gone.X : Math.Clamp(gone.X, 0, hidden.X) - gone.X,
            hidden.Y <= 0 ? hidden.Y - gone.Y : Math.Clamp(gone.Y, 0, hidden.Y) - gone.Y));
    }

    private static Vector2 Scale(UiRect inside) => new(inside.LocalScale.X, inside.LocalScale.Y);
    private Vector2 Along(Vector2 way) => new(sideways ? way.X : 0, upright ? way.Y : 0);

    private Vector2 Local(Vector2 pixel)
    {
        var local = Viewport.Place.PointToLocal(new(pixel, 0));
        return new(local.X, local.Y);
    }

    private void Move(Vector2 way)
    {
        if (content is not null && way != Vector2.Zero) content.Rect.Position2 += way;
    }

    private static float Resist(float beyond, float view) =>
        view <= 0 ? 0 : (1 - 1 / (MathF.Abs(beyond) * Reluctance / view + 1)) * view * MathF.Sign(beyond);

    /// <summary>The reverse of <see cref="Resist"/>: how far a finger has to pull the content for that.</summary>
    private static float Pull(float beyond, float view) =>
        MathF.Abs(beyond) >= view ? beyond : view / (view - MathF.Abs(beyond)) * beyond / Reluctance;
}
