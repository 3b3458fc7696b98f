using System.Numerics;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Starts a picture: draws the background, then the model's solid bricks and their stickers.</summary>
public class OpaqueRenderPass : IRenderPass
{
    private readonly Material textureClear = new(ScreenShaders.TextureClear);

    protected static int Ghosts { get; } = Layers.Mask(RenderConstants.GHOST_LAYER, RenderConstants.GHOST_TRANSPARENT_LAYER);
    private static readonly int simple = Layers.Mask(RenderConstants.SIMPLE_TRANSPARENT_LAYER), ordinary = ~Layers.Mask(Layers.Ui);

    public virtual RenderPassType GetPassType() => RenderPassType.Opaque;
    public virtual bool IsEnabledAndSupported(CameraFrame frame) => true;

    public virtual TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (camera, persistent) = (frame.ZrpCamera, frame.Persistent);
        var color = persistent?.ColorBuffer ?? frame.Take("Color");
        var depth = persistent?.DepthBuffer ?? frame.Take("Depth", TargetKind.Depth);
        var marks = frame.Marked.IsEmpty ? null : persistent?.MarkTex;
        if (marks is not null)
        {
            Painter.Into(marks);
            Painter.Clear(Engine.Maths.Color.Clear, depth: false);
        }
        Painter.Into(color, depth);
        Clear(camera);
        if (marks is not null) Painter.Into(color, depth, marks);
        var later = persistent is null ? Ghosts : Ghosts | FinalRenderPass.OnTop;
        DrawBricks(frame, camera.OpaqueMaskOverride ?? camera.GetLayerMaskOverride(frame.Settings, GetPassType()) & ~later);
        return new() { ResultColorBuffer = color, ResultDepthBuffer = depth, ResultAuxiliaryBuffer = marks };
    }

    protected static void DrawBricks(CameraFrame frame, int mask)
    {
        Material.Global.Set("_GlobalSpecularPower", frame.Settings.GlobalSpecularPower);
        Material.Global.Set("_GlobalEmissionFactor", frame.ZrpCamera.EmissiveStrength);
        // Night applies only to the step's view; pictures of parts are always shown in daylight.
        Material.Global.Set("_Night", frame.Persistent is null ? 0 : 1 - Light.AmbientStrength);
        frame.DrawSolid(BrickShaders.Lit, mask & ~simple);
        frame.Draw(DrawFilter.Opaque(BrickShaders.Sticker, mask));
        // Without a pass of their own, all transparent bricks are drawn plainly.
        var isPlain = frame.ZrpCamera.CameraType == ZRPCameraType.SimpleBypassCamera;
        frame.Draw(DrawFilter.SeeThrough(BrickShaders.SeeThrough, isPlain ? mask : mask & simple));
        if (!frame.ZrpCamera.RenderDefaultUnlit) return;
        frame.Draw(DrawFilter.Opaque(ZRPConstants.DefaultPassName, ordinary));
        frame.Draw(DrawFilter.SeeThrough(ZRPConstants.DefaultPassName, ordinary));
    }

    private void Clear(ZRPCamera camera)
    {
        var engineCamera = camera.LocalCamera;
        if (!camera.ClearWithTexture)
        {
            if (engineCamera.Clear != ClearMode.Nothing)
                Painter.Clear(engineCamera.Clear == ClearMode.Color ? engineCamera.Background : null);
            return;
        }
        Painter.Clear(null);
        textureClear.Keywords["_WITH_TEXTURE"] = camera.BackgroundTexture is not null;
        textureClear.Set("_BkgColor", engineCamera.Background);
        textureClear.Set("_OverlayColor", engineCamera.Background);
        textureClear.Set("_TextureToColorRatio", camera.TextureOverlayRatio);
        textureClear.Set("_TexTransform", new Vector4(camera.BackgroundTextureScale, 0, 0));
        Painter.Cover(textureClear, camera.BackgroundTexture);
    }
}
