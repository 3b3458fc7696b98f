using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;

namespace RenderingCore.Cameras;

/// <summary>A rectangular part of a picture, from 0 to 1 along each side, to which full-screen draws can be limited.</summary>
public readonly record struct ScreenPart(Vector2 Low, Vector2 High)
{
    public static ScreenPart Nothing { get; } = new(Vector2.One, Vector2.Zero);
    public static ScreenPart Whole { get; } = new(Vector2.Zero, Vector2.One);

    public bool IsEmpty => Low.X >= High.X || Low.Y >= High.Y;

    /// <summary>Returns the part of the picture that the box covers; the whole picture if the box extends behind the camera.</summary>
    public static ScreenPart Of(in Bounds box, in Matrix4x4 toClip)
    {
        var (low, high) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        for (var corner = 0; corner < 8; corner++)
        {
            var side = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner >> 2) * 2 - 1);
            var at = Vector4.Transform(box.Center + box.HalfSize * side, toClip);
            if (at.W <= 0) return Whole;
            var point = new Vector2(at.X, at.Y) / at.W / 2 + new Vector2(0.5f);
            (low, high) = (Vector2.Min(low, point), Vector2.Max(high, point));
        }
        return new(Vector2.Clamp(low, Vector2.Zero, Vector2.One), Vector2.Clamp(high, Vector2.Zero, Vector2.One));
    }

    public ScreenPart With(ScreenPart other) =>
        other.IsEmpty ? this : IsEmpty ? other : new(Vector2.Min(Low, other.Low), Vector2.Max(High, other.High));

    public ScreenPart Within(ScreenPart other) => new(Vector2.Max(Low, other.Low), Vector2.Min(High, other.High));

    /// <summary>Returns the part, enlarged by <paramref name="margin"/> on all sides.</summary>
    public ScreenPart GrownBy(Vector2 margin) => IsEmpty ? this : new(Low - margin, High + margin);

    /// <summary>Draws only this part with the material.</summary>
    public void Cover(Material material, RenderTarget? picture = null)
    {
        if (IsEmpty) return;
        Painter.Within(Low, High);
        Painter.Cover(material, picture);
    }

    /// <summary>Draws this part of the present target while reading from it; see <see cref="Painter.Refine"/>.</summary>
    public void Refine(Material material, RenderTarget itself)
    {
        if (IsEmpty) return;
        Painter.Within(Low, High);
        Painter.Refine(material, itself);
    }

    /// <summary>Draws everything except this part.</summary>
    public void CoverRest(Material material, RenderTarget picture)
    {
        if (IsEmpty)
        {
            Whole.Cover(material, picture);
            return;
        }
        new ScreenPart(Vector2.Zero, new(1, Low.Y)).Cover(material, picture);
        new ScreenPart(new(0, High.Y), Vector2.One).Cover(material, picture);
        new ScreenPart(new(0, Low.Y), new(Low.X, High.Y)).Cover(material, picture);
        new ScreenPart(new(High.X, Low.Y), new(1, High.Y)).Cover(material, picture);
    }
}
