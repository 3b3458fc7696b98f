using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace App.Creations.Tiles;

/// <summary>Marks the part of a tile that is tilted in place of the whole tile.</summary>
public sealed class RotationTarget : Component;

/// <summary>Tilts its children slightly, alternately to either side, like photos on a wall.</summary>
public sealed class ChildTransformRotater : Component
{
    private bool isStale;

    /// <summary>In degrees.</summary>
    [field: Designed] public float Rotation { get; set; } = 2;
    [field: Designed] public bool CounterClockwise { get; set; }

    public void ApplyRotations()
    {
        isStale = false;
        var index = 0;
        foreach (var child in Object.Children)
        {
            var turned = child.FindBelow<RotationTarget>(Inactive.Include)?.Place ?? child.Place;
            turned.LocalRotation = Turn.About(Vector3.UnitZ, Rotation * GetModifier(index++));
        }
    }

    public int GetModifier(int index) => index % 2 == 0 == CounterClockwise ? 1 : -1;

    protected override void Enabled() => isStale = true;
    protected override void SizeChanged() => isStale = true;
    protected override void ChildrenChanged() => isStale = true;

    /// <summary>Applies the rotations once a frame, however many children were added.</summary>
    protected override void Late()
    {
        if (isStale) ApplyRotations();
    }
}
