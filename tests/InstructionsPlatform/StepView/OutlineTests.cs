using Engine.ThreeD;

namespace InstructionsPlatform.Tests.StepView;

public sealed class OutlineTests : StepViewTest
{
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
}
