using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>Makes the button on the same object a little smaller while it is pressed, if it has no lip into which it could sink.</summary>
public sealed class PressShrink : Component
{
    /// <summary>In points, on each side; small things keep most of their size.</summary>
    private const float Edge = 5;
    private const float Smallest = 0.88f;
    private Vector3 free;
    private Tween? motion;

    protected override void Created()
    {
        var button = Get<Button>()!;
        button.Pressed += Shrink;
        button.Released += () => ScaleTo(free, 0.12);
    }

    protected override void Disabled()
    {
        if (motion is null) return;
        motion.Kill();
        motion = null;
        Place.LocalScale = free;
    }

    private void Shrink()
    {
        if (motion is not { IsActive: true }) free = Place.LocalScale;
        ScaleTo(free * MathF.Max(Smallest, 1 - 2 * Edge / MathF.Max(Rect.Width, 1)), 0.08);
    }

    private void ScaleTo(Vector3 scale, double seconds)
    {
        motion?.Kill();
        motion = Tween.To(() => Place.LocalScale, size => Place.LocalScale = size, scale, seconds).With(Ease.OutQuad).InRealTime().On(this);
    }
}
