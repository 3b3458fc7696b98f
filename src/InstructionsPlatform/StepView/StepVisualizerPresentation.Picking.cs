using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

public sealed partial class StepVisualizerPresentation
{
    private IReadOnlyCollection<SceneBrick> allBricks = [];

    /// <summary>The nearest visible brick that a ray meets, by the boxes of its parts; then also how far away.</summary>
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
