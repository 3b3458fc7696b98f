using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Navigation.Screens.Community.Tiles;

/// <summary>Tilts its children a little, in turn to the one side and to the other, like photos on a wall.</summary>
public sealed class ChildTransformRotater : Component
{
    /// <summary>In degrees.</summary>
    [field: Designed] public float Rotation { get; set; } = 2;
    [field: Designed] public bool CounterClockwise { get; set; }

    public void ApplyRotations()
    {
        var index = 0;
        foreach (var child in Object.Children)
        {
            var target = child.FindBelow<RotationTarget>(Inactive.Include)?.Place ?? child.Place;
            target.LocalRotation = Turn.About(Vector3.UnitZ, Rotation * GetModifier(index++));
        }
    }

    public int GetModifier(int index) => index % 2 == 0 == CounterClockwise ? 1 : -1;

    protected override void Enabled() => ApplyRotations();
    protected override void SizeChanged() => ApplyRotations();
    protected override void ChildrenChanged() => ApplyRotations();
}

/// <summary>What of a child is tilted.</summary>
public sealed class RotationTarget : Component;
