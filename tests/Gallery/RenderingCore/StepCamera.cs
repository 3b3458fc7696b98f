using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Model;
using RenderingCore;
using RenderingCore.Cameras;
using RenderingCore.Lighting;

namespace Gallery.RenderingCore;

/// <summary>A camera like that of a building step, which detects from the bricks in the scene which effects are needed.</summary>
internal sealed class StepCamera : ZRPCamera
{
    private bool hasGhosts, hasSilhouettes;

    public StepCamera()
    {
        ClearWithTexture = true;
        EnableOutline = true;
        ShadowStrength = 0.65f;
        BloomIntensity = 0;
        (SilhouetteAlpha, SilhouetteColor) = (0.5f, Color.Hex("005A90"));
    }

    /// <summary>Creates a camera with a light, its render pipeline and the ground below the model.</summary>
    public static StepCamera New()
    {
        var eye = new SceneObject("Step camera");
        eye.Add<Camera>();
        var made = eye.Add<StepCamera>();
        made.MainLight = new SceneObject("Main light", eye).Add<Light>(light => light.Shadows = new(1));
        made.MainLight.Place.LocalAngles = new(30, 40, 0);
        Pipeline.Current = made.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        ShadowPlane.New();
        return made;
    }

    public override bool IsCurrentlyGhosting() => hasGhosts;
    public override bool IsCurrentlySilhouetting() => hasSilhouettes;
    public override Color GetOutlineColor() => Color.Hex("772199");
    public override float GetOutlineThickness() => 3;

    public void Changed()
    {
        var bricks = Scenes.Active.Roots.SelectMany(root => root.AllBelow<SceneBrick>()).ToArray();
        (hasGhosts, hasSilhouettes) = (bricks.Any(brick => brick.IsGhosted), bricks.Any(brick => brick.IsSilhouette));
        StillFrames = 0;
    }

    protected override void EachFrame() => StillFrames++;
}
