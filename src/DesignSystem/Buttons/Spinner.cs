using System.Numerics;
using Engine.Objects;
using Engine.Time;

namespace DesignSystem.Buttons;

/// <summary>A spinner that turns while its object is active.</summary>
public sealed class Spinner : Component
{
    private const float DegreesPerSecond = 200;

    protected override void EachFrame() => Place.TurnBy(Vector3.UnitZ, DegreesPerSecond * (float)Clock.Delta);
}
