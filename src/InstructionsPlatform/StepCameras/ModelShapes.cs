using System.Numerics;
using Engine.Maths;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepCameras;

/// <summary>
/// Finds the outermost points of the model inside a box. They fit more closely than the corners of the box: a house with a roof
/// leaves the upper corners empty, and would be shown too small. Bricks of later steps are included, so that the camera stays
/// still while the model grows.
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

    private readonly Dictionary<SubBuildInfo, Bounds[]> bricks = [];
    private readonly Dictionary<(SubBuildInfo, Bounds), Vector3[]> shapes = [];

    /// <summary>Returns an empty list if there is no model in the box.</summary>
    public IReadOnlyList<Vector3> In(Bounds box, SubBuildInfo subBuild)
    {
        if (shapes.TryGetValue((subBuild, box), out var known)) return known;
        if (!bricks.TryGetValue(subBuild, out var all))
            bricks[subBuild] = all = [.. subBuild.GetSceneBricks().Where(static brick => brick.CalculateBounds(includeSkin: true))
                .Select(static brick => brick.GetBrickBounds())];
        Bounds[] inside = [.. all.Where(box.Touches).Select(one => Bounds.Between(box.Nearest(one.Min), box.Nearest(one.Max)))];
        return shapes[(subBuild, box)] = inside.Length == 0
            ? []
            : [.. directions.Select(direction => Farthest(inside, direction)).Distinct()];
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
