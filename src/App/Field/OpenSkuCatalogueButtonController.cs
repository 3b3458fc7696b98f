using System.Numerics;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Field;

/// <summary>The button that leads to more sets: it comes out of the building site with the first set, and goes back there with the last.</summary>
public sealed class OpenSkuCatalogueButtonController : Component
{
    private const double Flight = 0.5;
    private Tween? motion;

    /// <summary>Where it belongs.</summary>
    [field: Designed] public Vector2 Home { get; set; }

    public bool IsFlyInPlaying { get; private set; }

    /// <summary>Until it flies in.</summary>
    public void Hide()
    {
        Stand();
        (IsFlyInPlaying, Rect.LocalScale) = (true, Vector3.Zero);
    }

    /// <param name="place">In the world, where its middle begins.</param>
    public Tween FlyIn(Vector3 place)
    {
        Stand();
        var start = PositionAt(place);
        (IsFlyInPlaying, Rect.Position2) = (true, start);
        return motion = Rect.SlideTo(Home, Flight).With(Ease.InOutQuad).On(this).WhenCompleted(Stand);
    }

    /// <summary>It stays there, until <see cref="Stand"/>.</summary>
    public Tween FlyBack(Vector3 place)
    {
        Stand();
        return motion = Rect.SlideTo(PositionAt(place), Flight).With(Ease.InOutQuad).On(this);
    }

    /// <summary>Ends whatever moves.</summary>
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
