using Engine;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;

namespace RenderingCore.Tests;

/// <summary>A camera that looks along z and draws into a picture of 64 × 64 pixels.</summary>
public abstract class Scene : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    protected Scene()
    {
        Window.Open("Tests", offscreen: true);
        BrickShaders.Install();
        Camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            camera.Target = new(64, 64);
            camera.Background = new(0, 0, 1);
            camera.IsOrthographic = true;
            camera.HalfHeight = 1;
        });
        Zrp = Camera.Object.Add<TestCamera>();
        Pipeline.Current = Drawing = Asset.CreatePipeline();
    }

    protected Camera Camera { get; }
    protected TestCamera Zrp { get; }
    protected ZekoRenderPipelineAsset Asset { get; } = new();
    protected ZekoRenderPipeline Drawing { get; }

    public void Dispose()
    {
        Drawing.Dispose();
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Puts a box in front of the camera. The picture shows 2 units.</summary>
    protected static MeshView Put(Color color, RenderingLayer? layer = null, float away = 5, float size = 1)
    {
        var shader = Shader.Find(color.A < 1 ? "Custom/ZRP_LitSeeThrough" : "Custom/ZRP_Lit")!;
        var material = new Material(shader);
        material.Set(Material.MainColor, color);
        var box = new SceneObject("Box") { Layer = layer ?? RenderConstants.OPAQUE_LAYER };
        box.Place.Position = new(0, 0, away);
        return box.Add<MeshView>(view => (view.Mesh, view.Material) = (Shapes.Box(new(size)), material));
    }

    protected Color See(int x = 32, int y = 32)
    {
        Camera.DrawNow();
        return Camera.Target!.ToTexture()[x, y];
    }

    protected static bool IsReddish(Color color) => color.R > color.G * 2 && color.R > color.B * 2;
    protected static bool IsGreenish(Color color) => color.G > color.R * 2 && color.G > color.B * 2;
    protected static bool IsBluish(Color color) => color.B > color.R * 2 && color.B > color.G * 2;

    public sealed class TestCamera : ZRPCamera
    {
        public bool HasGhosts, HasSilhouettes;

        public override bool IsCurrentlyGhosting() => HasGhosts;
        public override bool IsCurrentlySilhouetting() => HasSilhouettes;
        public override Color GetOutlineColor() => new(1, 1, 0);
        public override float GetOutlineThickness() => 2; // the rim of an outline is softened while the view moves
    }
}
