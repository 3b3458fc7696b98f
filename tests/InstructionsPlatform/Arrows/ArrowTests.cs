/*
 * Checks the geometry of lines and arrows by numbers alone, without a picture: cut-off lengths,
 * curve lengths, mesh vertices and colours. The expected values follow from simple shapes, such as
 * a quarter circle of radius 1.
 */
using System.Numerics;
using Engine;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Arrows;

namespace InstructionsPlatform.Tests.Arrows;

public sealed class ArrowTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    /// <summary>
    /// The offsets are taken from the length: 0.4 - 0 and 1 - 0.7 leave something, while 0.4 - 1
    /// does not. The start moves by its offset even when the line is too short.
    /// </summary>
    [Theory]
    [InlineData(0.4f, 0, 0, true)]
    [InlineData(0.4f, 0.5f, 0.5f, false)]
    [InlineData(1, 0.2f, 0.5f, true)]
    public void A_line_must_be_longer_than_what_is_cut_off(float length, float startOffset, float endOffset, bool expected)
    {
        // The tangent points lie on the x axis like the line itself, so the start can only move
        // along x.
        Vector3 end = new(length, 0, 0), tangent = new(length + 1, 0, 0);
        var line = new LineData(Vector3.Zero, end, Vector3.UnitX * length, tangent, startOffset, endOffset);
        Assert.Equal((expected, startOffset), (line.IsLongEnough, line.Start.X));
    }

    [Fact]
    public void A_curve_is_as_long_as_its_points_are_apart()
    {
        var curve = new HermiteCurve(Vector3.Zero, new(3, 4, 0), new(2, 0, 5), new(0, -6, 1));
        // The sum of 2000 short chords stands for the true length.
        var steps = Enumerable.Range(0, 2000).Sum(i => Vector3.Distance(curve.At(i / 2000f), curve.At((i + 1) / 2000f)));
        Assert.Equal(steps, curve.Length(), 0.02f);
        // Points and tangents alternate in the constructor. With both tangents zero the curve is
        // the straight way from the origin to (0, 2, 0), so its length is 2.
        Assert.Equal(2, new HermiteCurve(Vector3.Zero, default, new(0, 2, 0), default).Length(), 0.001f);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_bent_arrow_keeps_its_distance_from_the_middle(bool isBarrel, bool hasTailTip)
    {
        FunctionArrow arrow = isBarrel
            ? new BarrelFunctionArrow { Radius = 1, SweepAngle = 90 }
            : new ArcFunctionArrow { Radius = 1, SweepAngle = 90 };
        (arrow.WidthScale, arrow.TailTip) = (0.2f, hasTailTip ? FunctionArrow.TipStyle.Pointed : FunctionArrow.TipStyle.Flat);
        var mesh = FunctionArrowMesh.Create(arrow);
        // 258 vertices are 129 pairs across the arrow, with 128 pieces between them; each piece
        // has two triangles, so 128 * 6 = 768 indices.
        Assert.Equal((258, 768, 258), (mesh.Positions.Length, mesh.Triangles.Length, mesh.Uv(0).Length));

        // The pair at the head is left out, and with a tail tip the last pair too, since the
        // corners of a tip need not keep to the radius.
        var body = mesh.Positions[2..(hasTailTip ? ^2 : ^0)];
        // A barrel arrow has its width along the axis, so its vertices stay at radius 1. An arc
        // arrow spreads half its width of 0.2 to each side, from 0.9 to 1.1.
        Assert.All(body,
            vertex => Assert.InRange(new Vector2(vertex.X, vertex.Z).Length(), isBarrel ? 0.999f : 0.899f, isBarrel ? 1.001f : 1.101f));
        // The arrow begins at the back and turns to the right; its length includes the tips and the bend.
        Assert.Equal(0, mesh.Positions[^1].X, 0.02f);
        // The vertices run from head to tail: the first lies at the end of the 90 degree sweep,
        // near x = 1.
        Assert.True(mesh.Positions[0].X > 0.9f);
        Assert.Equal((0f, 1f), (mesh.Uv(0)[0].Y, mesh.Uv(0)[^1].Y));
        // A quarter of a circle of radius 1, the same with and without a tail tip.
        Assert.Equal(MathF.PI / 2, FunctionArrowMesh.LengthOf(arrow), 0.0001f);
    }

    [Fact]
    public void A_straight_arrow_is_flat_and_points_back()
    {
        var mesh = FunctionArrowMesh.Create(new StraightFunctionArrow { WidthScale = 0.2f, Length = 3 });
        // One pair at each end, 3 apart along z and half the width, 0.1, to each side; the two
        // triangles share the edge from 1 to 2.
        Assert.Equal([new(-0.1f, 0, 0), new(0.1f, 0, 0), new(-0.1f, 0, -3), new(0.1f, 0, -3)], mesh.Positions);
        Assert.Equal([0, 1, 2, 2, 1, 3], mesh.Triangles);
    }

    /// <summary>
    /// Numbers outside the table, here -1 and 11, get the colour of number 0.
    /// </summary>
    [Theory]
    [InlineData(0, 194, 0, 18)]
    [InlineData(-1, 194, 0, 18)]
    [InlineData(2, 36, 148, 70)]
    [InlineData(10, 30, 30, 28)]
    [InlineData(11, 194, 0, 18)]
    public void Each_number_has_its_colour(int colorId, int red, int green, int blue)
    {
        var color = ArrowColors.Of(colorId);
        Assert.Equal((red, green, blue),
            ((int)MathF.Round(color.R * 255), (int)MathF.Round(color.G * 255), (int)MathF.Round(color.B * 255)));
    }
}
