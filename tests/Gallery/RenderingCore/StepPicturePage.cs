using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Gallery.ModelToolkit;
using ModelToolkit.Model;
using ModelToolkit.Utilities;
using RenderingCore;
using RenderingCore.Cameras;

namespace Gallery.RenderingCore;

/// <summary>A set's step as it is seen while building.</summary>
public sealed class StepPicturePage : GalleryPage
{
    private ModelStage stage = null!;
    private StepCamera camera = null!;

    public override string Title => "A building step with all that its picture consists of";
    public override double BestAfter => 1;

    public override void Build(SceneObject root)
    {
        stage = new(null);
        var eye = new SceneObject("Step camera");
        eye.Add<Camera>(camera => camera.FieldOfView = 2 * MathF.Atan(MathF.Tan(25.36f / 2 * Turn.ToRadians) * 800 / 1280) / Turn.ToRadians);
        camera = eye.Add<StepCamera>();
        Pipeline.Current = camera.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        stage.Show("81201", ShowStep);
    }

    private void ShowStep()
    {
        var bricks = stage.Bricks;
        for (var i = 0; i < 8; i++) bricks[^(i + 1)].ToggleSelectionMark(true, (i + 1) / 10f);
        var place = camera.Place;
        place.LocalAngles = new(30, 45, 0);
        place.Position = new Vector3(0, 2.3f, 0) - place.Forward * 42.3f;
        (camera.LocalCamera.Near, camera.LocalCamera.Far) = (21, 85);
        camera.StillFrames = 0;
    }

    /// <summary>Answers for the scene as it is.</summary>
    private sealed class StepCamera : ZRPCamera
    {
        public StepCamera() => (ClearWithTexture, EnableOutline, ShadowStrength) = (true, true, 0.65f);

        public override Color GetOutlineColor() => Color.Hex("772199");
        public override float GetOutlineThickness() => 3;

        protected override void EachFrame() => StillFrames++;
    }
}
