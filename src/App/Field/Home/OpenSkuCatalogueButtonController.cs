using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Home;

/// <summary>
/// The button that opens the catalogue. It flies out of the construction site when the first set is added, and back when the
/// last one is removed.
/// </summary>
public sealed class OpenSkuCatalogueButtonController : Component
{
    private const double Flight = 0.5;
    private Tween? motion;

    /// <summary>The button's position at rest.</summary>
    [field: Designed] public Vector2 Home { get; set; }

    public bool IsFlyInPlaying { get; private set; }

    /// <summary>Hides the button until it flies in.</summary>
    public void Hide()
    {
        Stand();
        (IsFlyInPlaying, Rect.LocalScale) = (true, Vector3.Zero);
    }

    /// <param name="place">The position in world coordinates at which the centre of the button starts.</param>
    public Tween FlyIn(Vector3 place)
    {
        Stand();
        var start = PositionAt(place);
        (IsFlyInPlaying, Rect.Position2) = (true, start);
        return motion = Rect.SlideTo(Home, Flight).With(Ease.InOutQuad).On(this).WhenCompleted(Stand);
    }

    /// <summary>Moves the button to <paramref name="place"/>, where it stays until <see cref="Stand"/> is called.</summary>
    public Tween FlyBack(Vector3 place)
    {
        Stand();
        return motion = Rect.SlideTo(PositionAt(place), Flight).With(Ease.InOutQuad).On(this);
    }

    /// <summary>Ends all animations and returns the button to its position.</summary>
    public void Stand()
    {
        motion?.Kill();
        motion = null;
        (IsFlyInPlaying, Rect.Position2, Rect.LocalScale) = (false, Home, Vector3.One);
    }

    private Vector2 PositionAt(Vector3 place)
    {
        Rect.Position += place - Rect.PointToWorld(new((Rect.Min + Rect.Max) / 2, 0));
        var position = Rect.Position2;
        Rect.Position2 = Home;
        return position;
    }
}
