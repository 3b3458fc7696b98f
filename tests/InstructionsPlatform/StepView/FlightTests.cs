using System.Numerics;
using Engine.Input;
using Engine.Time;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;

namespace InstructionsPlatform.Tests.StepView;

public sealed class FlightTests : StepViewTest
{
    private static readonly Vector2 middle = new(640, 400);

    public FlightTests()
    {
        Camera.Target = null;
        HandClock.Advance(1);
    }

    [Fact]
    public void The_camera_flies_between_views_with_and_without_perspective_and_never_jumps()
    {
        var flat = Flat(60);
        var compared = Flat(20);
        compared.ProjectionMatrix = Engine.ThreeD.Camera.Orthographic(8, 5, 0.8f, 1000);
        foreach (var to in (StepCameraData[])[flat, Front, compared, flat, Look(90)])
        {
            var hasArrived = false;
            View.MoveCamera(to, 0.8f, () => hasArrived = true);
            for (var frame = 0; frame < 60; frame++)
            {
                var before = Seen();
                HandClock.Advance(HandClock.FrameTime);
                Assert.All(before.Zip(Seen()), pair => Assert.InRange(Vector2.Distance(pair.First, pair.Second), 0, 12));
            }
            Assert.True(hasArrived);
            Assert.Equal((to.Position, to.Orthographic), (Camera.Place.Position, Camera.IsOrthographic));
        }

        // A camera that is already in its place reports its arrival at once.
        var isThere = false;
        View.MoveCamera(Look(90), 0.8f, () => isThere = true);
        Assert.True(isThere);
    }

    [Fact]
    public void The_model_keeps_its_size_on_the_way_to_a_flat_view_and_back()
    {
        // From farther away, the camera sees as much as the flat view does.
        var far = Look(150);
        (far.Position, far.FocusPointDistance, far.Fov) = (far.Position * 3, 60, 9.5f);
        View.MoveCamera(far, 0);
        foreach (var to in (StepCameraData[])[Flat(150), far])
        {
            View.MoveCamera(to, 0.8f);
            for (var frame = 0; frame < 60; frame++)
            {
                HandClock.Advance(HandClock.FrameTime);
                var seen = Seen();
                Assert.InRange(Vector2.Distance(seen[0], seen[2]), 260, 300);
            }
        }
    }

    [Fact]
    public void Fingers_stop_the_camera_on_its_way_but_not_between_perspective_and_none()
    {
        View.MoveCamera(Look(90), 0.8f);
        HandClock.Advance(0.4);
        Drag();
        var stopped = Camera.Place.Rotation;
        HandClock.Advance(1);
        Assert.Equal(stopped, Camera.Place.Rotation);

        View.MoveCamera(Flat(0), 0);
        View.MoveCamera(Front, 0.8f);
        HandClock.Advance(0.4);
        Drag();
        HandClock.Advance(1);
        Assert.False(Camera.IsOrthographic);
        Assert.Equal(Engine.ThreeD.Camera.Perspective(30, Camera.Aspect, Camera.Near, Camera.Far), Camera.Projection);

        // A finger that is still down when the next step comes does not move the camera.
        Vector3 arrived = default;
        Hand.Press(middle);
        for (var frame = 1; frame < 60; frame++)
        {
            Hand.Move(middle + new Vector2(frame * 3, 0));
            if (frame == 10) View.MoveCamera(Look(180), 0.5f, () => arrived = Camera.Place.Position);
            HandClock.Advance(HandClock.FrameTime);
        }
        Hand.Release(middle);
        Assert.Equal(Look(180).Position, arrived);
        Assert.NotEqual(arrived, Camera.Place.Position); // the finger turns the camera again after its arrival

        static void Drag() => Hand.Drag(middle, middle + new Vector2(60, 0), 0.1);
    }

    [Fact]
    public void A_projection_set_by_the_host_survives_camera_movements()
    {
        ClientCameraSettings.PerspectiveProjectionMatrix = static _ => Matrix4x4.CreateScale(-1, 1, 1);
        for (var i = 0; i < 2; i++) ClientCameraSettings.UpdateView();
        AssertMirrored(Front);
        Camera.Object.Active = false;
        Camera.Object.Active = true;
        AssertMirrored(Front);
        View.MoveCamera(Look(30), 0.5f);
        HandClock.Advance(1);
        AssertMirrored(Look(30));

        ClientCameraSettings.PerspectiveProjectionMatrix = static _ => Matrix4x4.Identity;
        ClientCameraSettings.UpdateView();
        Camera.Target = Picture; // a target of another shape, to which the camera adapts
        Assert.Equal(Engine.ThreeD.Camera.Perspective(30, 1.6f, Camera.Near, Camera.Far), Camera.Projection);

        void AssertMirrored(StepCameraData data)
        {
            Assert.Equal(data.Position, Camera.Place.Position);
            Assert.True(Seen()[0].X > 700 && Seen()[2].X < 580, $"{Seen()[0]} {Seen()[2]}");
        }
    }

    private static StepCameraData Flat(float yaw)
    {
        var data = Look(yaw);
        data.Orthographic = true;
        return data;
    }

    private Vector2[] Seen() =>
        [.. Bricks.Select(brick => Camera.WorldToScreen(brick.Place.Position)).Select(static seen => new Vector2(seen.X, seen.Y))];
}
