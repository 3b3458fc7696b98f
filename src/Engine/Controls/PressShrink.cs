using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>
/// Makes the button on the same object a little smaller while it is pressed, if it has no lip into which it could sink. If something else
/// changes its size meanwhile, such as its own entrance, that goes on undisturbed.
/// </summary>
public sealed class PressShrink : Component
{
    /// <summary>In points, on each side; small things keep most of their size.</summary>
    private const float Edge = 5;
    private const float Smallest = 0.88f;

    /// <summary>The scale when the button is free, and the last one that was set here.</summary>
    private Vector3 free, shown;
    private Tween? motion;

    private bool IsOwn => Place.LocalScale == shown;

    protected override void Created()
    {
        var button = Get<Button>()!;
        button.Pressed += Shrink;
        button.Released += () => ScaleTo(free, 0.12);
    }

    protected override void Disabled()
    {
        motion?.Kill();
        if (IsOwn) Show(free);
    }

    private void Shrink()
    {
        if (!IsOwn) free = shown = Place.LocalScale;
        ScaleTo(free * MathF.Max(Smallest, 1 - 2 * Edge / MathF.Max(Rect.Width, 1)), 0.08);
    }

    private void ScaleTo(Vector3 scale, double seconds)
    {
        motion?.Kill();
        motion = Tween.To(() => shown, Show, scale, seconds).With(Ease.OutQuad).InRealTime().On(this);
    }

    private void Show(Vector3 scale)
    {
        if (IsOwn) Place.LocalScale = shown = scale;
        else motion?.Kill();
    }
}
