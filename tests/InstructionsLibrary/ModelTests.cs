/*
 * Checks rules of the geometry, the cameras and the parts on objects built in code, without
 * reading a file. Each test stands alone and works out the expected result by a second route or
 * from plain numbers.
 */
using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Tests;

public sealed class ModelTests
{
    [Fact]
    public void The_engines_space_is_mirrored_in_x()
    {
        // Transforming a point in the file's space and then mirroring it gives the same as mirroring both and transforming in the
        // engine's space.
        var pose = new Transformation(new Vector3(1, 2, 3), Quaternion.CreateFromYawPitchRoll(0.3f, 0.7f, -1.1f));
        var point = new Vector3(4, -5, 6);
        var inFile = new Position3D(Vector3.Transform(point, pose.ToMatrix()));
        // Point, rotation and position are each mirrored before they are combined, so the results
        // meet only if all three conversions agree.
        var inEngine = Vector3.Transform(new Position3D(point).PlovoValue, pose.Rotation.PlovoValue) + pose.Position.PlovoValue;
        Assert.True((inFile.PlovoValue - inEngine).Length() < 1e-4f);
    }

    /// <summary>
    /// The vertical angle is 2 * atan(tan(horizontal / 2) / aspect): 90 degrees at an aspect of 2
    /// gives 2 * atan(0.5) = 53.13.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(180, 1, 0)]
    [InlineData(90, 1, 90)]
    [InlineData(90, 2, 53.13f)]
    public void The_vertical_angle_follows_from_the_horizontal_one(float horizontal, float aspect, float vertical) =>
        Assert.Equal(vertical, CameraInfo.GetVerticalFieldOfView(horizontal, aspect), 0.01f);

    [Theory]
    [InlineData(BICamera.Type.Standard)]
    [InlineData(BICamera.Type.StandardReverse)]
    [InlineData(BICamera.Type.TokkelStandard)]
    [InlineData(BICamera.Type.TokkelStandardReverse)]
    [InlineData(BICamera.Type.OrthographicFront)]
    public void Standard_cameras_look_at_their_focus(BICamera.Type type)
    {
        var pose = new BICamera { CameraType = type, FocusPoint = new(1, 2, 3), CameraDistance = 10 }.ToTransform();
        // A camera looks along its own -z axis, so going the camera distance of 10 that way must
        // end at the focus.
        var ahead = pose.Position.Value + Vector3.Transform(-Vector3.UnitZ, pose.Rotation.Value) * 10;
        Assert.True((ahead - new Vector3(1, 2, 3)).Length() < 0.01f, $"{ahead}");
    }

    [Fact]
    public void A_part_keeps_the_bones_of_each_shape()
    {
        var part = new Part { Design = new(1, null) };
        part.Bones.Add(new() { Parent = part, PersistentId = "a" });
        part.Variant = new(2, null);
        // With a variant set, Bones shows that shape's list, which does not hold "a".
        Assert.Empty(part.Bones);
        Assert.Throws<ArgumentException>(() => part.AddVariantBones(new(2, null), []));

        part.Variant = null;
        part.ReplaceBones([new() { PersistentId = "b" }], new(3, null));
        Assert.Equal("b", Assert.Single(part.Clone().Bones).PersistentId);
        // Without the variant, neither "b" nor the earlier "a" is left.
        part.Variant = null;
        Assert.Empty(part.Bones);
    }

    [Fact]
    public void A_box_is_zero_when_both_corners_are_all_but_at_the_origin()
    {
        // Offsets of 0.00005 and 0.00009 still count as zero, but 0.0001 no longer does.
        Assert.True(new Box(new Vector3(0.00005f, 0, 0), new Vector3(0, 0, 0.00009f)).IsZero);
        Assert.False(new Box(Vector3.Zero, new Vector3(0, 0.0001f, 0)).IsZero);
    }
}
