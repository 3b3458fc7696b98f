using System.Numerics;
using Engine.Maths;
using InstructionsLibrary.Geometry;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepCameras;

/// <summary>
/// Finds the outermost points of the model inside a box. They fit more closely than the corners of the box: a house with a roof
/// leaves the upper corners empty, and would be shown too small. What steps with the same box show counts for all of them, so that
/// the camera stays still while the model grows; what comes later does not, or the first steps would be almost empty.
/// </summary>
internal sealed class ModelShapes
{
    private static readonly Vector3[] directions = [.. Enumerable.Range(0, 128).Select(static i =>
    {
        // The directions are distributed evenly over a sphere, on a golden spiral.
        var (height, turn) = (1 - (i + 0.5f) / 64, i * MathF.PI * (3 - MathF.Sqrt(5)));
        var radius = MathF.Sqrt(1 - height * height);
        return new Vector3(radius * MathF.Cos(turn), height, radius * MathF.Sin(turn));
    })];

    private readonly Dictionary<SubBuildInfo, Dictionary<Box, HashSet<SceneBrick>>> shown = [];
    private readonly Dictionary<SceneBrick, Bounds?> measured = [];
    private readonly Dictionary<(HashSet<SceneBrick>, Bounds), Vector3[]> shapes = [];

    /// <summary>Returns an empty list if there is no model in the box.</summary>
    public IReadOnlyList<Vector3> In(Bounds box, SubBuildInfo subBuild, ViewInfo view)
    {
        var bricks = ShownWith(view, subBuild);
        if (shapes.TryGetValue((bricks, box), out var known)) return known;
        Bounds[] inside = [.. bricks.Select(Measure).OfType<Bounds>().Where(box.Touches)
            .Select(one => Bounds.Between(box.Nearest(one.Min), box.Nearest(one.Max)))];
        return shapes[(bricks, box)] = inside.Length == 0
            ? []
            : [.. directions.Select(direction => Farthest(inside, direction)).Distinct()];
    }

    /// <summary>
    /// Returns the bricks of all steps that prefer the same box as the view; if that is the box of the whole sub-build, all its bricks.
    /// </summary>
    private HashSet<SceneBrick> ShownWith(ViewInfo view, SubBuildInfo subBuild)
    {
        if (!shown.TryGetValue(subBuild, out var byBox))
        {
            shown[subBuild] = byBox = [];
            foreach (var one in subBuild.Steps.SelectMany(static step => step.AllMainViews))
                if (one.CameraFittings is { } boxes)
                {
                    if (!byBox.TryGetValue(boxes.Preferred, out var bricks)) byBox.Add(boxes.Preferred, bricks = []);
                    bricks.UnionWith(VisibleIn(one));
                    if (boxes.Preferred == boxes.SubBuildElements) bricks.UnionWith(subBuild.GetSceneBricks());
                }
        }
        return view is BiViewInfo { CameraFittings.Preferred: var preferred } && byBox.TryGetValue(preferred, out var together)
            && together.IsSupersetOf(view.ActiveBricks) ? together : [.. VisibleIn(view)];
    }

    private static IEnumerable<SceneBrick> VisibleIn(ViewInfo view) => view.ActiveBricks.Concat(view.GhostableBricks);

    private Bounds? Measure(SceneBrick brick)
    {
        if (measured.TryGetValue(brick, out var known)) return known;
        return measured[brick] = brick.CalculateBounds(includeSkin: true) ? brick.GetBrickBounds() : null;
    }

    private static Vector3 Farthest(Bounds[] boxes, Vector3 direction)
    {
        var (farthest, found) = (float.NegativeInfinity, default(Vector3));
        foreach (var box in boxes)
        {
            var corner = box.Center + box.HalfSize * new Vector3(MathF.Sign(direction.X), MathF.Sign(direction.Y), MathF.Sign(direction.Z));
            var distance = Vector3.Dot(corner, direction);
            if (distance > farthest) (farthest, found) = (distance, corner);
        }
        return found;
    }
}
