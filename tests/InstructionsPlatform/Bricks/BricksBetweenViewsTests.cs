/*
 * Checks the animation that carries bricks from one step view to another on a real set. The goal
 * is worked out first, by applying the view's explosions and noting where the parts lie as seen
 * from the target camera. The explosions are then taken back, the animation runs, and the parts
 * must lie at the same places as seen from another object.
 */
using System.Numerics;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Bricks;

public sealed class BricksBetweenViewsTests : LoadingTest
{
    [Fact]
    public void Bricks_end_where_the_other_views_camera_would_see_them()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81301"));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        // The view needs explosions, so that some bricks arrive later, and enough bricks to tell
        // the groups apart.
        var view = context.TimelineData.Steps.Select(step => step.MainView)
            .First(view => view.Explosions.Count > 0 && view.ActiveBricks.Count > 5);
        var parts = view.ActiveBricks.SelectMany(brick => brick.Parts).ToArray();
        // Kept to prove that the explosions are taken back completely; otherwise the animation
        // would start from the wrong places.
        var home = parts.Select(part => part.Place.Position).ToArray();
        var (target, here) = (new SceneObject("Target").Place, new SceneObject("Here").Place);
        (target.Position, target.Rotation) = (view.CameraData!.Position, view.CameraData.Rotation);
        (here.Position, here.LocalAngles) = (new(3, 40, -7), new(50, 200, 0));

        context.ExplosionsManager.SetExplosions(view);
        context.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        // Places relative to the target camera can be compared with places relative to here,
        // although the two stand and look differently.
        var expected = parts.Select(part => target.PointToLocal(part.Place.Position)).ToArray();
        context.ExplosionsManager.RevertExplosions(ExplosionMask.All);
        Assert.Equal(home, parts.Select(part => part.Place.Position));

        var (updates, ends) = (0, 0);
        TransitionUtils.AnimateBricksBetweenViews(view, view.ActiveBricks, target.Position, target.Rotation, here,
            context.ExplosionsManager, () => updates++, () => ends++);
        HandClock.Advance(0.9);
        // The largest group of bricks has arrived; those that the view moves away from it are still moving.
        var arrived = parts.Index().Count(part => IsThere(part.Index));
        // At 0.9 at least half of the parts must have arrived and at least one must not; at 1.4
        // all must be there.
        Assert.InRange(arrived, parts.Length / 2, parts.Length - 1);
        HandClock.Advance(0.5);
        Assert.All(parts.Index(), part => Assert.True(IsThere(part.Index)));
        // The update callback runs again and again on the way, the completion callback once.
        Assert.True(updates > 10);
        Assert.Equal(1, ends);

        // With no bricks there is nothing to wait for: the completion comes within the call,
        // without a move of the clock.
        TransitionUtils.AnimateBricksBetweenViews(view, [], target.Position, target.Rotation, here, context.ExplosionsManager,
            onComplete: () => ends++);
        Assert.Equal(2, ends);

        bool IsThere(int at) => Vector3.Distance(expected[at], here.PointToLocal(parts[at].Place.Position)) < 0.01f;
    }
}
