using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;

namespace RenderingCore.Lighting;

/// <summary>The ground on which a model casts its shadow. It is always directly under the model, wherever its object is.</summary>
public static class ShadowPlane
{
    private const float Wide = 200; // large enough to be always in view

    public static SceneObject New()
    {
        BrickShaders.Install();
        var plane = new SceneObject("ShadowPlane") { Layer = RenderConstants.OPAQUE_LAYER };
        plane.Add<MeshView>(view => (view.Mesh, view.Material, view.CastsShadows) =
            (Shapes.Box(new Vector3(Wide, 0, Wide)), new(Shader.Find(BrickShaders.ShadowPlane)!, "ShadowPlane"), false));
        return plane;
    }
}
