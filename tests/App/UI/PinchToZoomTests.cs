using System.Numerics;
using App.UI.PinchToZoom;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class PinchToZoomTests : IDisposable
{
    private static readonly Vector2 middle = new(640, 400);
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject page = new("Page", Canvas.New("Canvas").Object);
    private readonly UiRect plan;
    private readonly BlueprintPinchToZoom zoom;

    public PinchToZoomTests()
    {
        page.Rect.Fill();
        page.Add<Shape>();
        plan = new SceneObject("Plan", page).Rect;
        plan.ExtraSize = new(1000, 600);
        zoom = page.Add<BlueprintPinchToZoom>(zoom => zoom.Blueprint = plan);
        HandClock.Advance(0.1);
    }

    public void Dispose() => run.Dispose();

    /// <summary>Lets two fingers act on both sides of a point, <paramref name="apart"/> pixels from each other.</summary>
    private static void Fingers(Vector2 at, float apart, Action<Vector2, int> act)
    {
        act(at - new Vector2(apart / 2, 0), 0);
        act(at + new Vector2(apart / 2, 0), 1);
        HandClock.Advance(HandClock.FrameTime * 3);
    }

    [Fact]
    public void Zoom_follows_the_fingers_over_several_pinches()
    {
        var heard = new List<float>();
        PinchToZoomBase.OnZoomChanged += heard.Add;
        try
        {
            Fingers(middle, 100, Hand.Press);
            Assert.Empty(heard); // fingers at rest are no pinch
            Fingers(middle, 110, Hand.Move);
            Fingers(middle, 310, Hand.Move);
            Assert.Equal((2, 2), (zoom.ZoomScale, heard[^1]));
            Fingers(middle, 610, Hand.Move);
            Assert.Equal(3, zoom.ZoomScale);
            Fingers(middle, 510, Hand.Move);
            Assert.Equal((2.5f, 2.5f), (zoom.ZoomScale, plan.LocalScale.X));
            Fingers(middle, 510, Hand.Release);

            Fingers(middle, 200, Hand.Press);
            Fingers(middle, 210, Hand.Move);
            Fingers(middle, 110, Hand.Move);
            Assert.Equal(2, zoom.ZoomScale);
        }
        finally { PinchToZoomBase.OnZoomChanged -= heard.Add; }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void The_point_between_the_fingers_or_under_the_mouse_stays_in_place(int density)
    {
        Device.Choose(DeviceModel.Tablet, density);
        page.Parent!.Add<CanvasScale>();
        page.Add<BlueprintPinchToZoom>(other => other.Blueprint = plan);
        zoom.Destroy();
        HandClock.Advance(0.1);

        var at = (middle + new Vector2(200, 100)) * density;
        var spot = plan.PointToLocal(new(at, 0));
        Fingers(at, 100, Hand.Press);
        Fingers(at, 110, Hand.Move);
        Fingers(at, 310, Hand.Move);
        Assert.Equal(0, Vector3.Distance(new(at, 0), plan.PointToWorld(spot)), 0);
        Fingers(at, 310, Hand.Release);

        at = (middle - new Vector2(150, 90)) * density;
        Hand.Move(at);
        HandClock.Advance(0.1);
        spot = plan.PointToLocal(new(at, 0));
        page.Get<BlueprintPinchToZoom>()!.HandleEditorZoom(0.5f);
        Assert.Equal(2.5f, plan.LocalScale.X);
        Assert.Equal(0, Vector3.Distance(new(at, 0), plan.PointToWorld(spot)), 0);
    }

    [Fact]
    public void A_plan_cannot_be_dragged_off_the_screen()
    {
        Hand.Drag(middle, middle + new Vector2(900, -300));
        Assert.Equal(new Vector2(50, -50), plan.Position2);
        zoom.HandleEditorZoom(1);
        Hand.Drag(middle, middle + new Vector2(600, 0));
        Hand.Drag(middle, middle + new Vector2(600, 0));
        Assert.Equal(550, plan.Position2.X);

        zoom.EnableOneFingerMovement = false;
        Hand.Drag(middle, middle - new Vector2(600, 0));
        Assert.Equal(550, plan.Position2.X);
    }
}
