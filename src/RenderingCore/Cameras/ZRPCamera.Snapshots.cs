using Engine.ThreeD;
using ModelToolkit.Model;

namespace RenderingCore.Cameras;

// Pictures that are taken between two frames, after which the camera continues as before.
public partial class ZRPCamera
{
    public void PrepareSnapshot(SnapshotConfig config, Camera? referenceCamera) => config.OnApply();

    public void CleanupSnapshot(SnapshotConfig config, Camera? referenceCamera)
    {
        OpaqueMaskOverride = null;
        TransparentMaskOverride = null;
        LitModel = null;
        PictureGround = default;
        PicturePart = ScreenPart.Whole;
        config.OnRevert();
    }

    /// <summary>Draws one picture before it returns. Without a reference camera it shows the view of this one.</summary>
    public void RenderSnapshot(SnapshotConfig config, Camera? referenceCamera)
    {
        using var backup = new CameraBackupData();
        backup.Store(LocalCamera);
        var type = CameraType;
        var texture = BackgroundTexture;
        var clearsWithTexture = ClearWithTexture;
        var outline = EnableOutline;
        var (ui, blur, transparent) = (RenderNonOverlayUI, EnableFinalBlur, ShouldRenderTransparentOverride);
        var marks = IsDebugVisualizationEnabled;
        var light = MainLight is { IsGone: false } found ? found.Place : null;
        var lightTurn = light?.LocalRotation ?? default;
        IsDebugVisualizationEnabled = false; // the marks belong to the view
        PrepareSnapshot(config, referenceCamera);
        try
        {
            if (referenceCamera is not null) SetUp(config, referenceCamera);
            // The view's own light stands higher in flat views, but a part has the same shades in all its pictures.
            if (config.HasCullingOverrides && light?.LocalAngles is { } angles && MathF.Abs(angles.X - config.LightAngle) > 0.1f)
                light.LocalAngles = angles with { X = config.LightAngle };
            LocalCamera.DrawNow();
        }
        finally
        {
            backup.Apply(LocalCamera);
            if (light is not null) light.LocalRotation = lightTurn;
            CameraType = type;
            BackgroundTexture = texture;
            ClearWithTexture = clearsWithTexture;
            EnableOutline = outline;
            IsDebugVisualizationEnabled = marks;
            (RenderNonOverlayUI, EnableFinalBlur, ShouldRenderTransparentOverride) = (ui, blur, transparent);
            CleanupSnapshot(config, referenceCamera);
        }
    }

    private void SetUp(SnapshotConfig config, Camera reference)
    {
        var camera = LocalCamera;
        var clear = camera.Clear;
        camera.CopyFrom(reference);
        if (config.FitMode != SnapshotFitMode.FollowReferenceCamera) camera.ResetProjection(); // it may be changing to a flat view
        (camera.Clear, camera.Viewport, camera.Target) = (clear, config.TargetRect, config.TargetTexture);
        camera.Aspect = (float)config.TargetTextureSize.Width / config.TargetTextureSize.Height;
        CameraType = config.CameraTypeOverride;
        EnableOutline = config.EnableOutline;
        RenderNonOverlayUI = config.RenderNonOverlayUI;
        EnableFinalBlur = config.EnableFinalBlur;
        ShouldRenderTransparentOverride = config.EnableTransparentRendering;
        if (config.OpaqueLayers >= 0) OpaqueMaskOverride = config.OpaqueLayers;
        if (config.TransparentLayers >= 0) TransparentMaskOverride = config.TransparentLayers;
        if (config.BackgroundData is { } background)
        {
            camera.Background = background.backgroundColor;
            BackgroundTexture = background.backgroundTexture;
            ClearWithTexture = background.backgroundTexture is not null;
        }
        if (config.OverrideOrtographic is { } isOrthographic) CameraUtils.SetCameraMode(camera, isOrthographic);

        switch (config.FitMode)
        {
            case SnapshotFitMode.BestFitToExistingRT when config.FitTarget is not null:
                CameraUtils.ZoomFit(camera, config.FitTarget, config.PaddingRatio); break;
            case SnapshotFitMode.FollowReferenceCamera:
                (camera.Place.Position, camera.Place.Rotation) = (reference.Place.Position, reference.Place.Rotation); break;
            case SnapshotFitMode.Custom: config.CustomCameraTransformProvider?.Invoke(camera); break;
        }
        (LitModel, PictureGround, PicturePart) = (config.Model, config.Ground, config.Part);
        var positioned = config.OnPositioned;
        config.OnPositioned = null;
        positioned?.Invoke(camera);
    }
}
