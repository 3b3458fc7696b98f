using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Lighting;

namespace Gallery.RenderingCore;

/// <summary>
/// A camera like that of a building step, with a light and the ground below the model. Detects in each frame which effects
/// the scene needs.
/// </summary>
internal sealed class SampleCamera : ZRPCamera
{
    private static readonly int ghosts = Layers.Mask(RenderConstants.GHOST_LAYER, RenderConstants.GHOST_TRANSPARENT_LAYER),
        silhouettes = Layers.Mask(RenderConstants.SILHOUETTE_LAYER);

    private int shownLayers;

    public SampleCamera()
    {
        ClearWithTexture = true;
        EnableOutline = true;
        ShadowStrength = 0.65f;
        BloomIntensity = 0;
        (SilhouetteAlpha, SilhouetteColor) = (0.5f, Color.Hex("005A90"));
    }

    /// <summary>Draws every frame as if something moved.</summary>
    public bool IsRestless { get; set; }

    public static SampleCamera AddTo(Camera camera)
    {
        var made = camera.Object.Add<SampleCamera>();
        made.MainLight = new SceneObject("Main light", camera.Object).Add<Light>(light => light.Shadows = new(1));
        made.MainLight.Place.LocalAngles = new(30, 40, 0);
        ShadowPlane.New();
        return made;
    }

    public override bool IsCurrentlyGhosting() => (shownLayers & ghosts) != 0;
    public override bool IsCurrentlySilhouetting() => (shownLayers & silhouettes) != 0;
    public override Color GetOutlineColor() => Color.Hex("772199");
    public override float GetOutlineThickness() => 3;

    protected override void Late()
    {
        StillFrames = Redraw.IsAsked || IsRestless ? 0 : StillFrames + 1;
        shownLayers = 0;
        foreach (var view in MeshView.All) shownLayers |= 1 << view.Object.Layer;
    }
}
