using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Utilities;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Snapshots;

/// <summary>Shows solid particles inside the user interface: a camera of their own sees nothing else, and draws what a picture shows.</summary>
public sealed class UIParticleRenderer : Component
{
    private RenderTarget? texture;

    [field: Designed] public TexturePicture? TargetImage { get; set; }
    [field: Designed] public Camera? RenderCamera { get; set; }

    /// <summary>As many pixels as the picture has on the screen. True if the texture is a new one.</summary>
    public bool RefreshRenderTexture()
    {
        if (TargetImage is not { IsGone: false } image || RenderCamera is not { IsGone: false } camera) return false;
        var (_, size) = image.Rect.GetScreenCoordinates();
        var (width, height) = (Math.Max((int)size.X, 1), Math.Max((int)size.Y, 1));
        var isNew = (texture?.Width, texture?.Height) != (width, height);
        if (isNew)
        {
            texture?.Dispose();
            texture = new(width, height) { Name = "Particles" };
        }
        (image.Texture, camera.Target) = (texture, texture);
        return isNew;
    }

    protected override void Started()
    {
        Object.Layer = RenderConstants.UI_PARTICLE_LAYER;
        if (RenderCamera is { } camera) camera.Mask = Layers.Mask(RenderConstants.UI_PARTICLE_LAYER);
    }

    protected override void Enabled()
    {
        RefreshRenderTexture();
        if (RenderCamera is { } camera) camera.On = true;
    }

    protected override void EachFrame() => RefreshRenderTexture();
    protected override void Disabled() => Release();
    protected override void Destroyed() => Release();

    private void Release()
    {
        if (texture is null) return;
        if (TargetImage is { IsGone: false } image) image.Texture = null;
        if (RenderCamera is { IsGone: false } camera) (camera.On, camera.Target) = (false, null); // without a target it would draw on the screen
        texture.Dispose();
        texture = null;
    }
}
