using Engine.ThreeD;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

public sealed partial class StepVisualizerPresentation
{
    private IReadOnlyCollection<SceneBrick> allBricks = [];

    /// <summary>
    /// Returns the nearest visible brick that the ray hits, and its distance. The boxes of the parts are tested, not their exact
    /// shapes.
    /// </summary>
    public (SceneBrick Brick, float Distance)? FindBrick(Ray ray)
    {
        (SceneBrick, float Distance)? nearest = null;
        foreach (var brick in allBricks)
        {
            if (!brick.IsVisible) continue;
            foreach (var view in brick.Renderers)
            {
                if (view is SkinnedView || !view.IsActiveAndOn || view.ShownMesh is not { } mesh) continue;
                var hit = mesh.Bounds.Hit(view.Place.PointToLocal(ray.From), view.Place.VectorToLocal(ray.Direction));
                if (hit is { } distance && !(distance >= nearest?.Distance)) nearest = (brick, distance);
            }
        }
        return nearest;
    }
}
