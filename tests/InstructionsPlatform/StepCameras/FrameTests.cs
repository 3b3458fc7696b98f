/*
 * Checks the camera that Frame finds for a box by projecting the corners by hand and comparing
 * their outline with the free area inside the margins of a 1280 by 800 picture.
 */
using System.Numerics;
using Engine.Maths;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Tests.StepCameras;

public sealed class FrameTests
{
    private static readonly Vector3[] box = Utils.GetBoundsCorners(new(new(1, 2, 3), new(6, 2, 4)));

    [Theory]
    [InlineData(0, 0, 0, 0, null)]
    [InlineData(300, 150, 0, 90, null)]
    [InlineData(300, 150, 0, 90, -200f)]
    [InlineData(0, 400, 0, 100, -5f)] // the camera is too near to see the whole box
    public void A_box_fills_the_frame_and_lies_in_its_middle(float left, float bottom, float right, float top, float? fixedDepth)
    {
        var frame = new Frame(1280, 800, new(left, bottom, right, top));
        var (eye, _) = frame.FindCamera(box, fov: 16, minDistance: 1, fixedDepth);
        // Half the picture height over the tangent of half the 16 degree view, which gives the
        // projected corners in pixels.
        var focal = 400 / MathF.Tan(8 * Turn.ToRadians);
        var seen = box.Select(corner =>
            new Vector2(640, 400) + focal * new Vector2(corner.X - eye.X, corner.Y - eye.Y) / (corner.Z - eye.Z)).ToArray();
        var (low, high) = (seen.Aggregate(Vector2.Min), seen.Aggregate(Vector2.Max));
        Vector2 from = new(left, bottom), to = new(1280 - right, 800 - top);
        // Equal sums of the two edges mean equal middles, without halving either side.
        Assert.Equal(from.X + to.X, low.X + high.X, 1f);
        Assert.Equal(from.Y + to.Y, low.Y + high.Y, 1f);
        Assert.True(low.X > from.X - 1 && low.Y > from.Y - 1);
        // At the fixed depth of -200 the box need not reach the edges, so the depth is checked
        // instead.
        if (fixedDepth is -200f) Assert.Equal(-200, eye.Z);
        else Assert.True(low.X < from.X + 1 || low.Y < from.Y + 1);
    }
}
