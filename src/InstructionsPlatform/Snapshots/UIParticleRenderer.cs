using Engine.Controls;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Utilities;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Snapshots;

/// <summary>Shows solid particles in the user interface: a separate camera sees only the particles and draws them into a texture.</summary>
public sealed class UIParticleRenderer : Component
{
    private RenderTarget? texture;

    [field: Designed] public TexturePicture? TargetImage { get; set; }
    [field: Designed] public Camera? RenderCamera { get; set; }

    /// <summary>Fits the texture to the size of the picture on the screen. Returns true if the texture is a new one.</summary>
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
        // Without a target the camera would draw on the screen.
        if (RenderCamera is { IsGone: false } camera) (camera.On, camera.Target) = (false, null);
        texture.Dispose();
        texture = null;
    }
}
