/*
 * Checks that the click sign keeps a distance of 50 density-independent units from the bricks it
 * belongs to. The test loads a set, builds its timeline, takes the first step with click
 * connections and shows the sign for them under one camera. It then projects the bricks' corners
 * to the screen and compares them with the sign's edges. The clock is moved by hand before each
 * measurement, because the sign gets its place as time advances.
 */
using System.Numerics;
using Engine.Devices;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Callouts;

public sealed class ClickIconTests : LoadingTest
{
    [Fact]
    public void The_sign_stays_beside_the_bricks_from_every_direction()
    {
        var eye = OpenEye();
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81301"));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        var shown = ClickIconTemplate.Make();
        shown.Object.MoveUnder(Canvas.New("Signs").Object);
        shown.Rect.Fill();
        var control = new ClickIconControl(shown, StandIn.For<IMediator>(), eye);
        var connections = context.TimelineData.Steps.First(static step => step.ClickConnections.Count > 0).ClickConnections;
        var bricks = connections.SelectMany(static one => one.FirstBrick.Renderers.Concat(one.SecondBrick.Renderers)).ToArray();
        // The camera looks in the same direction both times, so only its sideways place decides on
        // which side of the bricks the sign is expected: left for x = -6, right for x = 6.
        foreach (var (place, isOnRight) in new[] { (new Vector3(-6, 4, -30), false), (new Vector3(6, 4, -30), true) })
        {
            var camera = eye.LocalCamera;
            (camera.Place.Position, camera.Place.Rotation) = (place, Quaternion.Identity);
            control.ShowClickIcon(connections);
            HandClock.Advance(0.1);
            Assert.Equal(50, Gap(), 1f);
            // The camera moves without another call of ShowClickIcon, so the second measurement
            // passes only if the control follows the camera by itself.
            camera.Place.Position += new Vector3(1, 2, 8);
            HandClock.Advance(0.1);
            Assert.Equal(50, Gap(), 1f);

            float Gap()
            {
                // Projects the corners of all bricks with the camera's present place, so the
                // result must be worked out anew after each move.
                var xs = bricks.SelectMany(view =>
                    view.ShownMesh!.Positions.Select(corner => camera.WorldToScreen(Vector3.Transform(corner, view.Place.ToWorld)).X))
                    .ToArray();
                // Corner 0 gives the sign's left edge and corner 3 its right edge. With the sign
                // on the right at x = 400, the bricks ending at 300 and a density of 2, the gap is
                // (400 - 300) / 2 = 50.
                var edges = new Vector3[4];
                shown.Icon.Rect.WorldCorners(edges);
                return (isOnRight ? edges[0].X - xs.Max() : xs.Min() - edges[3].X) / Device.Density;
            }
        }
        control.Hide();
        Assert.True(shown.IsHidden());
        context.Cleanup();
    }
}
