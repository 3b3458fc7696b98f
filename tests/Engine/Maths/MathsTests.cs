using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Maths;

public sealed class MathsTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    private static void Same(Vector3 expected, Vector3 actual) =>
        Assert.True((expected - actual).Length() < 1e-3f, $"{expected} is not {actual}");

    [Fact]
    public void Angles_turn_about_the_fixed_axes_z_then_x_then_y_and_read_back()
    {
        Same(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(0, 90, 0)));
        Same(-Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(90, 0, 0)));
        var oneByOne = Turn.About(Vector3.UnitY, 50) * Turn.About(Vector3.UnitX, 20) * Turn.About(Vector3.UnitZ, 70);
        Assert.True(Near.Equal(oneByOne, Turn.FromAngles(20, 50, 70)));
        foreach (var angles in new Vector3[] { new(20, 50, 70), new(340, 350, 10), new(90, 30, 0), new(270, 200, 0), new(0, 180, 0) })
            Same(angles, Turn.ToAngles(Turn.FromAngles(angles)));
        Same(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, Turn.Look(new(5, 0, 0), Vector3.UnitY)));
    }

    [Fact]
    public void What_moves_under_another_parent_in_place_stays_where_it_is()
    {
        var parent = new SceneObject("parent");
        (parent.Place.LocalPosition, parent.Place.LocalAngles, parent.Place.LocalScale) = (new(1, 2, 3), new(0, 90, 0), new(2));
        var child = new SceneObject("child");
        (child.Place.LocalPosition, child.Place.LocalAngles) = (new(4, 5, 6), new(10, 20, 30));
        child.MoveUnderInPlace(parent);
        Same(new(4, 5, 6), child.Place.Position);
        Same(new(10, 20, 30), child.Place.Angles);
        Same(Vector3.One, child.Place.WorldScale);
        Same(new(5, 5, 6), child.Place.PointToWorld(Vector3.Transform(Vector3.UnitX, Quaternion.Inverse(child.Place.Rotation))));
    }

    [Fact]
    public void Bounds_grow_turn_and_are_hit()
    {
        var box = Bounds.At(new(1, 1, 1)).With(new Vector3(3, 1, 1)).With(Bounds.Between(new(1, 0, 0), new(2, 4, 1)));
        Assert.Equal((new Vector3(1, 0, 0), new Vector3(3, 4, 1)), (box.Min, box.Max));
        Assert.True(box.Contains(new(3, 4, 1)) && !box.Contains(new(3, 4, 1.1f)));
        var turned = box.Through(Matrix4x4.CreateRotationZ(MathF.PI / 2));
        Same(new(4, 2, 1), turned.Size);
        Same(new(-2, 2, 0.5f), turned.Center);
        Assert.Equal(2, box.Hit(new(-1, 1, 0.5f), Vector3.UnitX));
        Assert.Null(box.Hit(new(-1, 5, 0.5f), Vector3.UnitX));
        Assert.Null(box.Hit(new(5, 1, 0.5f), Vector3.UnitX));
        Assert.Null(Bounds.Around([]));
    }
}
