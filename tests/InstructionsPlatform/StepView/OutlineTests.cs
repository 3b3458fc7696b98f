using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Materials;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.StepView;

public sealed class OutlineTests : StepViewTest
{
    /// <summary>The colours are those of whole sets, in which the outline's hue is a free one.</summary>
    [Theory]
    [InlineData("F53525 FF7A1A 0070B4 1FA34A FFFFFF")]
    [InlineData("F53525 98D3A6 FFE9C2 0070B4")]
    [InlineData("0070B4 29B5EA FFFFFF")]
    public void The_standing_outline_differs_from_bricks_also_for_who_cannot_tell_red_from_green(string colors)
    {
        SceneBrick[] bricks = [.. colors.Split(' ').Select(static color => Put(0, Color.Hex(color)))];
        View.Setup(bricks);
        View.ApplyOutline(bricks, [], null);
        HandClock.Advance(5);
        var line = View.GetStepCamera()!.GetOutlineColor();
        foreach (var brick in bricks)
        {
            var seen = Vector2.Distance(WithoutRedAndGreen(line), WithoutRedAndGreen(brick.Renderers[0].Material!.GetMainColor()));
            Assert.True(seen > 0.15f, $"{brick.Renderers[0].Material!.GetMainColor()} {line}: {seen}");
        }

        static Vector2 WithoutRedAndGreen(Color color) => 0.21f * color.R + 0.72f * color.G + 0.07f * color.B is var light
            ? new(light, (color.B - light) / 2) : default;
    }

    [Fact]
    public void The_outline_becomes_thinner_with_the_bricks_that_it_surrounds()
    {
        using var screen = new RenderTarget(1280, 800);
        Camera.Target = screen;
        View.ApplyOutline(Bricks, [], null);
        var near = View.GetStepCamera()!.GetOutlineThickness();
        Assert.Equal(3, near, 0.01f);
        var brick = WidthOfBrick();

        Camera.Place.Position -= Camera.Place.Forward * 60;
        var far = View.GetStepCamera()!.GetOutlineThickness();
        Assert.InRange(far, 1, near * 0.7f);
        Assert.True(far / WidthOfBrick() < 0.12f, $"{far} of {WidthOfBrick()} pixels are covered, {near} of {brick} before.");

        float WidthOfBrick() => Camera.WorldToScreen(new(0.5f, 0, 0)).X - Camera.WorldToScreen(new(-0.5f, 0, 0)).X;
    }

    [Fact]
    public void The_camera_tells_whether_any_bricks_are_outlined()
    {
        var camera = View.GetStepCamera()!;
        View.ApplyOutline([], [], null);
        Assert.False(camera.HasOutlinedElements);
        View.ApplyOutline([], Bricks, null);
        Assert.True(camera.HasOutlinedElements);
        View.ResetOutline();
        Assert.False(camera.HasOutlinedElements);
    }
}
