using System.Numerics;

namespace Engine.Objects;

/// <summary>
/// A place with a rectangle. Its corners are attached to two anchors, which are given relative to the parent's rectangle, and move with
/// them; y points up and the local origin is the pivot.
/// </summary>
public sealed class UiRect : Place
{
    private Vector2 anchorLow = new(0.5f);
    private Vector2 anchorHigh = new(0.5f);
    private Vector2 pivot = new(0.5f);
    private Vector2 extraSize = new(100);
    private Vector3 position;
    private Vector2 size;

    internal UiRect(SceneObject owner) : base(owner) { }

    public UiRect? ParentRect => Parent as UiRect;

    public Vector2 AnchorLow { get => anchorLow; set => Change(ref anchorLow, value); }
    public Vector2 AnchorHigh { get => anchorHigh; set => Change(ref anchorHigh, value); }

    /// <summary>The point about which the rectangle is placed, turned and scaled, relative to its own size.</summary>
    public Vector2 Pivot { get => pivot; set => Change(ref pivot, value); }

    /// <summary>The difference between the rectangle's size and the distance between its anchors.</summary>
    public Vector2 ExtraSize { get => extraSize; set => Change(ref extraSize, value); }

    /// <summary>The position of the pivot relative to its reference point between the anchors.</summary>
    public Vector2 Position2
    {
        get => new(position.X, position.Y);
        set => AnchoredPosition = new(value, position.Z);
    }

    /// <summary>The same as <see cref="Position2"/>, with the depth.</summary>
    public Vector3 AnchoredPosition
    {
        get => position;
        set
        {
            if (position == value) return;
            position = value;
            Moved();
        }
    }

    /// <summary>The position of the lower left corner relative to the low anchor.</summary>
    public Vector2 OffsetLow
    {
        get => Position2 - extraSize * pivot;
        set
        {
            var change = value - OffsetLow;
            ExtraSize -= change;
            Position2 += change * (Vector2.One - pivot);
        }
    }

    /// <summary>The position of the upper right corner relative to the high anchor: insets are negative.</summary>
    public Vector2 OffsetHigh
    {
        get => Position2 + extraSize * (Vector2.One - pivot);
        set
        {
            var change = value - OffsetHigh;
            ExtraSize += change;
            Position2 += change * pivot;
        }
    }

    public Vector2 Size
    {
        get
        {
            _ = ToWorld; // updates the size if anything has changed
            return size;
        }
    }

    public float Width => Size.X;
    public float Height => Size.Y;

    /// <summary>The position of the lower left corner relative to the pivot.</summary>
    public Vector2 Min => -pivot * Size;
    public Vector2 Max => (Vector2.One - pivot) * Size;

    public override Vector3 LocalPosition
    {
        get
        {
            var at = AnchorPoint + Position2;
            return new(at, position.Z);
        }
        set => AnchoredPosition = new(new Vector2(value.X, value.Y) - AnchorPoint, value.Z);
    }

    private protected override void Measure() => size = ParentSize * (anchorHigh - anchorLow) + extraSize;

    private Vector2 ParentSize => ParentRect?.Size ?? Vector2.Zero;

    private Vector2 AnchorPoint => ParentRect is { } parent
        ? parent.Size * (anchorLow + (anchorHigh - anchorLow) * pivot - parent.pivot)
        : Vector2.Zero;

    /// <summary>Sets the width, whatever the anchors are.</summary>
    public void SetWidth(float width) => ExtraSize = extraSize with { X = width - ParentSize.X * (anchorHigh.X - anchorLow.X) };
    public void SetHeight(float height) => ExtraSize = extraSize with { Y = height - ParentSize.Y * (anchorHigh.Y - anchorLow.Y) };

    /// <summary>Fills the parent except for these insets.</summary>
    public UiRect Fill(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        (AnchorLow, AnchorHigh) = (Vector2.Zero, Vector2.One);
        (OffsetLow, OffsetHigh) = (new(left, bottom), new(-right, -top));
        return this;
    }

    /// <summary>Attaches a rectangle of fixed size to one point of the parent; the same point of the rectangle becomes its pivot.</summary>
    public UiRect Pin(Vector2 corner, Vector2 offset, Vector2 size)
    {
        (AnchorLow, AnchorHigh, Pivot) = (corner, corner, corner);
        (ExtraSize, Position2) = (size, offset);
        return this;
    }

    /// <summary>Requests a layout of all groups and fitters that may depend on this rectangle, before the next frame is drawn.</summary>
    public void MarkLayout() => LayoutMarks.Add(this);

    internal int LaidOutIn;

    /// <summary>Writes the corners in world coordinates: bottom left, top left, top right, bottom right.</summary>
    public void WorldCorners(Span<Vector3> corners)
    {
        var (min, max) = (Min, Max);
        corners[0] = PointToWorld(new(min, 0));
        corners[1] = PointToWorld(new(min.X, max.Y, 0));
        corners[2] = PointToWorld(new(max, 0));
        corners[3] = PointToWorld(new(max.X, min.Y, 0));
    }

    internal override void TakeFrom(Place other)
    {
        base.TakeFrom(other);
        var rect = (UiRect)other;
        anchorLow = rect.anchorLow;
        anchorHigh = rect.anchorHigh;
        pivot = rect.pivot;
        extraSize = rect.extraSize;
        position = rect.position;
        Moved();
    }

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        Moved();
    }
}
