using System.Numerics;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;

namespace InstructionsPlatform.Bricks;

/// <summary>The final position of a part, relative to a camera or in the scene.</summary>
public sealed record SwapBrickAnimationData(Vector3 FinalPosition, Quaternion FinalRotation, ScenePart Part);

/// <summary>Moves bricks from their places in one view to those in another, while the camera stays where it is.</summary>
public static class TransitionUtils
{
    private const double BlockDuration = 0.8, PartsDuration = 0.4;

    private static readonly ToleranceQuaternionEqualityComparer sameTurn = new(0.01f);

    /// <summary>Returns the positions of all parts of the bricks in this view, as seen from the given camera.</summary>
    public static List<SwapBrickAnimationData> GetAnimationPositionsFromView(ViewInfo view, IEnumerable<SceneBrick> bricks,
        Vector3 cameraPosition, Quaternion cameraRotation, IExplosionsManager explosions)
    {
        var eye = new Pose(cameraPosition, cameraRotation);
        explosions.SetTemporaryExplosions(view, ExplosionMask.All);
        var found = bricks.SelectMany(static brick => brick.Parts).Select(part =>
        {
            var seen = Pose.Of(part.Place).SeenFrom(eye);
            return new SwapBrickAnimationData(seen.Position, seen.Rotation, part);
        }).ToList();
        explosions.RevertTemporaryExplosions();
        explosions.SetArrowsVisibility(false);
        return found;
    }

    /// <summary>
    /// Moves the bricks in two phases: first all of them as one block, so that the largest group that keeps its shape reaches
    /// its final place, and then each part on its own. The parts stay there.
    /// </summary>
    /// <param name="cameraPosition">The camera position of the view; <paramref name="cameraRotation"/> is its rotation.</param>
    /// <param name="camera">The current camera.</param>
    public static void AnimateBricksBetweenViews(ViewInfo view, IReadOnlyList<SceneBrick> bricks, Vector3 cameraPosition,
        Quaternion cameraRotation,
        Place camera, IExplosionsManager explosions, Action? onUpdate = null, Action? onComplete = null)
    {
        if (bricks.Count == 0)
        {
            onComplete?.Invoke();
            return;
        }
        var ends = GetAnimationPositionsFromView(view, bricks, cameraPosition, cameraRotation, explosions);
        var eye = Pose.Of(camera);
        var starts = ends.ConvertAll(one => Pose.Of(one.Part.Place).SeenFrom(eye));
        var leader = ends.IndexOf(ends.GroupBy(static one => one.Part.Place.Rotation * Quaternion.Inverse(one.FinalRotation), sameTurn)
            .MaxBy(Enumerable.Count)!.First());
        var inBlock = starts.ConvertAll(start => start.SeenFrom(starts[leader]));
        var blockEnd = new Pose(ends[leader].FinalPosition, ends[leader].FinalRotation);

        new Sequence()
            .Append(Progress(BlockDuration, passed => Put(at => inBlock[at].On(starts[leader].Towards(blockEnd, passed)))))
            .Append(Progress(PartsDuration,
                passed => Put(at => inBlock[at].On(blockEnd).Towards(new(ends[at].FinalPosition, ends[at].FinalRotation), passed))))
            .On(bricks[0].Object).WhenUpdated(() => onUpdate?.Invoke()).WhenCompleted(() => onComplete?.Invoke());

        void Put(Func<int, Pose> seen)
        {
            for (var at = 0; at < ends.Count; at++)
            {
                var pose = seen(at).On(eye);
                (ends[at].Part.Place.Rotation, ends[at].Part.Place.Position) = (pose.Rotation, pose.Position);
            }
        }
    }

    private static Tween Progress(double seconds, Action<float> show)
    {
        var passed = 0f;
        return Tween.To(() => passed, value => show(passed = value), 1f, seconds);
    }

    private readonly record struct Pose(Vector3 Position, Quaternion Rotation)
    {
        public static Pose Of(Place place) => new(place.Position, place.Rotation);

        public Pose SeenFrom(Pose other)
        {
            var back = Quaternion.Inverse(other.Rotation);
            return new(Vector3.Transform(Position - other.Position, back), back * Rotation);
        }

        public Pose On(Pose other) => new(other.Position + Vector3.Transform(Position, other.Rotation), other.Rotation * Rotation);

        public Pose Towards(Pose end, float passed) =>
            new(Vector3.Lerp(Position, end.Position, passed), Quaternion.Slerp(Rotation, end.Rotation, passed));
    }
}
