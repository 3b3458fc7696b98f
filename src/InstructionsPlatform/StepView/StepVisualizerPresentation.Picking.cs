using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

public sealed partial class StepVisualizerPresentation
{
    private IReadOnlyCollection<SceneBrick> allBricks = [];

    /// <summary>Whether taps find bricks.</summary>
    public bool CanTapBricks { get; set; }

    /// <summary>The nearest visible brick below the pixel, by the boxes of its parts.</summary>
    public SceneBrick? FindBrick(Vector2 pixel)
    {
        if (!CanTapBricks) return null;
        var ray = Camera.LocalCamera.RayThrough(pixel);
        var (nearest, found) = (float.PositiveInfinity, default(SceneBrick));
        foreach (var brick in allBricks)
        {
            if (!brick.IsVisible) continue;
            foreach (var view in brick.Renderers)
            {
                if (view is SkinnedView || !view.IsActiveAndOn || view.ShownMesh is not { } mesh) continue;
                if (mesh.Bounds.Hit(view.Place.PointToLocal(ray.From), view.Place.VectorToLocal(ray.Direction)) is { } distance && distance < nearest) (nearest, found) = (distance, brick);
            }
        }
        return found;
    }
}
