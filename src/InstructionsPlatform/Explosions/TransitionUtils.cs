using System.Numerics;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;

namespace InstructionsPlatform.Explosions;

/// <summary>Where a part ends, as seen by the camera.</summary>
public sealed record SwapBrickAnimationData(Vector3 FinalPosition, Quaternion FinalRotation, ScenePart Part);

/// <summary>Lets bricks go from how one view shows them to how another does, while the camera stands still.</summary>
public static class TransitionUtils
{
    private const double BlockDuration = 0.8, PartsDuration = 0.4;

    private static readonly ToleranceQuaternionEqualityComparer sameTurn = new(0.01f);

    /// <summary>Where all parts of the bricks are in the view, for a camera that stands there.</summary>
    public static List<SwapBrickAnimationData> GetAnimationPositionsFromView(ViewInfo view, IEnumerable<SceneBrick> bricks, Vector3 cameraPosition, Quaternion cameraRotation, IExplosionsManager explosions)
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
    /// First all move as one block, so that the largest group which keeps its shape comes to its place; then each part finds
    /// its own. They stay there.
    /// </summary>
    /// <param name="cameraPosition">With the rotation, from where the view is to be seen.</param>
    /// <param name="camera">From where it is seen now.</param>
    public static void AnimateBricksBetweenViews(ViewInfo view, IReadOnlyList<SceneBrick> bricks, Vector3 cameraPosition, Quaternion cameraRotation,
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
        var leader = ends.IndexOf(ends.GroupBy(static one => one.Part.Place.Rotation * Quaternion.Inverse(one.FinalRotation), sameTurn).MaxBy(Enumerable.Count)!.First());
        var inBlock = starts.ConvertAll(start => start.SeenFrom(starts[leader]));
        var blockEnd = new Pose(ends[leader].FinalPosition, ends[leader].FinalRotation);

        new Sequence()
            .Append(Progress(BlockDuration, passed => Put(at => inBlock[at].On(starts[leader].Towards(blockEnd, passed)))))
            .Append(Progress(PartsDuration, passed => Put(at => inBlock[at].On(blockEnd).Towards(new(ends[at].FinalPosition, ends[at].FinalRotation), passed))))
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

        public Pose Towards(Pose end, float passed) => new(Vector3.Lerp(Position, end.Position, passed), Quaternion.Slerp(Rotation, end.Rotation, passed));
    }
}
