using System.Numerics;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepView;
using RenderingCore.Settings;

namespace InstructionsPlatform.Tests.StepView;

public sealed class RestTests : StepViewTest
{
    [Fact]
    public void A_still_view_draws_nothing_until_something_changes()
    {
        HandClock.Advance(5);
        var before = DrawnAnew;
        HandClock.Advance(5);
        Assert.Equal(before, DrawnAnew);
        Assert.False(Redraw.IsAsked);
        Assert.Equal(ScreenRefreshRate.Third, Heard.OfType<SetScreenRefreshEventArgument>().Last().RefreshRate);

        // Changes elsewhere on the screen do not make the view draw.
        var elsewhere = new SceneObject("Something else");
        for (var frame = 0; frame < 10; frame++)
        {
            elsewhere.Place.Position += Vector3.One;
            HandClock.Advance(HandClock.FrameTime);
        }
        Assert.Equal(before, DrawnAnew);

        using (Presentation.BeginHighRefreshRate(HighRefreshRateType.TwoDimensional))
        {
            HandClock.Advance(1);
            Assert.Equal(before, DrawnAnew);
            View.RotateCamera(new(0.1f, 0)); // the view draws one picture, and shows it again while panels move
            HandClock.Advance(1);
            Assert.InRange(DrawnAnew - before, 1, 2);
        }
        HandClock.Advance(5);

        before = DrawnAnew;
        using (Presentation.BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional)) HandClock.Advance(2);
        Assert.True(DrawnAnew >= before + 100);
        Assert.Equal(ScreenRefreshRate.Full, Heard.OfType<SetScreenRefreshEventArgument>().Last().RefreshRate);
        Assert.Equal(5, Heard.OfType<SetScreenRefreshEventArgument>().Count()); // only changes are reported

        // While a finger rests on the model, the view stays ready to turn it, but draws nothing.
        Camera.Target = null;
        HandClock.Advance(5);
        before = DrawnAnew;
        Hand.Press(new(640, 400));
        HandClock.Advance(3);
        Assert.Equal((before, ScreenRefreshRate.Full), (DrawnAnew, Heard.OfType<SetScreenRefreshEventArgument>().Last().RefreshRate));
        Hand.Release(new(640, 400));
        HandClock.Advance(1);
        Assert.Equal((before, ScreenRefreshRate.Third), (DrawnAnew, Heard.OfType<SetScreenRefreshEventArgument>().Last().RefreshRate));
    }

    [Fact]
    public void Each_change_is_seen_in_the_very_next_frame()
    {
        (string Name, Action Make)[] changes =
        [
            ("a brick goes", () => View.HideBricks([Bricks[0]], 0)),
            ("it comes back", () => View.ShowBricks([Bricks[0]], 0)),
            ("a brick becomes a ghost", () => View.GhostBricks([Bricks[1]], 0)),
            ("a silhouette", () => View.ApplySilhouette([Bricks[2]], 0.7f, 0)),
            ("a brick moves", () => Bricks[0].Place.Position += Vector3.UnitY),
            ("it gets another colour", () => Bricks[0].Renderers[0].Material!.Set(Material.MainColor, new Color(0, 0, 1))),
            ("another background", () => View.SetBackgroundColor(new(0.2f, 0.4f, 0.2f))),
            ("the camera turns", () => View.RotateCamera(new(0.2f, 0.1f))),
            ("an outline", () => View.ApplyOutline([Bricks[0]], [], null)),
            ("a blur", () => View.GetStepCamera()!.EnableFinalBlur = true),
            ("none", () => View.GetStepCamera()!.EnableFinalBlur = false),
            ("a tone curve", () => View.GetStepCamera()!.tonemapping.mode = TonemappingMode.Filmic),
            ("no outline", () => View.ResetOutline()),
            ("another size", () => Picture.Resize(64, 100)),
            ("and back", () => Picture.Resize(128, 80)),
        ];
        foreach (var (name, make) in changes)
        {
            HandClock.Advance(6);
            var before = Picture.ToTexture().ToPng();
            make();
            HandClock.Advance(HandClock.FrameTime);
            var shown = Picture.ToTexture().ToPng();
            Assert.False(before.AsSpan().SequenceEqual(shown), $"{name}: nothing changes");
            View.GetStepCamera()!.StillFrames = 0;
            Camera.DrawNow();
            Assert.True(shown.AsSpan().SequenceEqual(Picture.ToTexture().ToPng()), $"{name}: the picture is an old one");
        }
    }
}
