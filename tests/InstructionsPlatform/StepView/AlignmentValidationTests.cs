using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Tests.StepView;

public sealed class AlignmentValidationTests : StepViewTest
{
    [Fact]
    public void The_model_stands_before_plain_ground_with_its_signs_beside_it_until_it_is_hidden()
    {
        Camera.Target = null; // the whole tablet, 1280 × 800: 16 × 10 units
        var signs = ((AlignmentValidationControl)View.GetAlignmentValidation()!).Presentation;
        var data = Flat(isFramed: false);
        View.MoveCamera(data, 0);
        var ground = Camera.Background;
        View.ShowAlignmentValidation(new CustomViewInfo { CameraData = data }, Bricks);
        HandClock.Advance(0.4);
        Assert.InRange(View.GetStepCamera()!.TextureOverlayRatio, 0.1f, 0.9f);
        // The sign stands halfway between the model, which is 5 wide, and the edge of the view.
        Assert.Equal(640 + (2.5f + 8) / 2 * 80, signs.Checkmark.Rect.Position.X, 0);
        Assert.False(signs.Frame.Object.Active);

        View.HideAlignmentValidation();
        HandClock.Advance(1);
        Assert.Equal((1, ground, false), (View.GetStepCamera()!.TextureOverlayRatio, Camera.Background, signs.IsShowing()));

        View.ShowAlignmentValidation(new CustomViewInfo { CameraData = Flat(isFramed: true) }, Bricks);
        Assert.Equal(0, signs.Signs.Opacity); // they do not flash before they fade in
        HandClock.Advance(1);
        Assert.Equal(new Vector2(5 * 80 + 1280 * 0.3f, 288), signs.Frame.Rect.Size,
            static (a, b) => Vector2.Distance(a, b) < 1);
        Assert.Equal((0, 1), (View.GetStepCamera()!.TextureOverlayRatio, signs.Signs.Opacity));
    }

    [Fact]
    public void The_model_is_drawn_flat_with_its_see_through_bricks_and_the_screen_rests()
    {
        var data = Flat(isFramed: false);
        var pane = Bricks[1].Renderers[0];
        var glass = new Material(Shader.Find("Custom/ZRP_LitSeeThrough")!);
        glass.Set(Material.MainColor, new Color(0, 0, 1, 0.8f));
        (pane.Material, pane.Object.Layer) = (glass, RenderConstants.TRANSPARENT_LAYER);
        View.MoveCamera(data, 0);
        HandClock.Advance(1);
        Assert.NotEqual(new(1, 0, 0), Red());

        View.ShowAlignmentValidation(new CustomViewInfo { CameraData = data }, Bricks);
        HandClock.Advance(3);
        Assert.Equal(new(1, 0, 0), Red());
        var (r, _, b, _) = Picture.ToTexture()[64, 40];
        Assert.True(b > r + 0.3f, "the see-through brick is missing");
        var before = DrawnAnew;
        HandClock.Advance(5);
        Assert.Equal((before, true), (DrawnAnew, View.GetBypassRenderingState()));

        View.HideAlignmentValidation();
        HandClock.Advance(1);
        Assert.NotEqual(new(1, 0, 0), Red());
        Assert.False(View.GetBypassRenderingState());

        Color Red() => Picture.ToTexture()[48, 40];
    }

    private static StepCameraData Flat(bool isFramed)
    {
        var box = new Fitting(new Bounds(Vector3.Zero, new(2.5f, 0.5f, 0.5f)));
        return new()
        {
            Position = new(0, 0, -20),
            Fov = 30,
            FocusPointDistance = 20,
            MaxZoomOutDistance = 40,
            OrthographicSize = 5,
            Orthographic = true,
            Framed = isFramed,
            VisibleFitting = box, InbricksFitting = box, SubbuildFitting = box, RangeFitting = box, ActualFitting = box,
        };
    }
}
