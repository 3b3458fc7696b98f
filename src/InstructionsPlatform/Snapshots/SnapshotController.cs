using System.Numerics;
using DesignSystem.Tokens;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Quality;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Takes one kind of picture with the camera of the step view. Settings stay in the configuration for all pictures; the caller
/// owns the pictures.
/// </summary>
public abstract class SnapshotController(ZRPCamera hostCamera, Camera? camera)
{
    /// <summary>The length in pixels up to which pictures are drawn at twice their size.</summary>
    private const int LongestSmall = 800;

    private static readonly int solid = Layers.Mask(RenderConstants.SNAPSHOT_LAYER),
        seeThrough = Layers.Mask(RenderConstants.SNAPSHOT_TRANSPARENT_LAYER);

    /// <summary>The background of nearly all pictures.</summary>
    protected static readonly Color Card = Colors.Gray50;

    private readonly RenderTarget large = new(1, 1) { Name = "Large picture" };

    public SnapshotConfig Config { get; } = new(camera);
    public ZRPCamera HostCamera { get; } = hostCamera;

    public virtual void TakeScreenshot()
    {
        RegenerateRenderTexture();
        HostCamera.RenderSnapshot(Config, Config.RefCamera);
    }

    /// <summary>Releases memory until the next snapshot.</summary>
    public virtual void GiveBack() => large.GiveBack();

    /// <summary>Resizes the target, or creates it if there is none. The texture object stays the same.</summary>
    public virtual void RegenerateRenderTexture()
    {
        var (width, height) = (Math.Max(Config.TargetTextureSize.Width, 1), Math.Max(Config.TargetTextureSize.Height, 1));
        Config.TargetTextureSize = (width, height);
        Config.TargetTexture ??= new(width, height) { Name = "SnapshotController" };
        Config.TargetTexture.Resize(width, height);
    }

    /// <summary>The size in which the view itself is drawn.</summary>
    public static (int Width, int Height) GetDefaultResolution() => QualityManager.GetScreenSize();

    /// <summary>
    /// Returns half the height that an orthographic camera needs to see all points in any rotation about its axis. Sets the
    /// camera's half height to 1.
    /// </summary>
    /// <param name="isStill">Whether the points are not rotated.</param>
    public static float GetOrthographicGroupFittingSize(Camera camera, ReadOnlySpan<Vector3> vertices, bool isStill = false)
    {
        camera.HalfHeight = 1;
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var vertex in vertices)
        {
            var seen = camera.WorldToViewport(vertex).AsVector2();
            (min, max) = (Vector2.Min(min, seen), Vector2.Max(max, seen));
        }
        return isStill ? MathF.Max(max.X - min.X, max.Y - min.Y) : Vector2.Distance(min, max);
    }

    /// <summary>Draws only the layers for snapshots, with a transparent background.</summary>
    protected void ApplyCustomConfig()
    {
        (Config.OpaqueLayers, Config.TransparentLayers) = (solid, seeThrough);
        (Config.FitMode, Config.OverrideOrtographic, Config.RenderNonOverlayUI) = (SnapshotFitMode.Custom, true, false);
        Config.Ground = Card;
        Config.BackgroundData = GetClearBackgroundData();
    }

    /// <summary>
    /// Draws small pictures at twice their size first. Otherwise edges would be jagged, and the knobs and seams of whole models mere dots.
    /// </summary>
    protected void TakeFineScreenshot()
    {
        RegenerateRenderTexture();
        var (made, size) = (Config.TargetTexture!, Config.TargetTextureSize);
        if (Math.Max(size.Width, size.Height) > LongestSmall)
        {
            TakeScreenshot();
            return;
        }
        (Config.TargetTexture, Config.TargetTextureSize) = (large, (size.Width * 2, size.Height * 2));
        try { TakeScreenshot(); }
        finally { (Config.TargetTexture, Config.TargetTextureSize) = (made, size); }
        made.Resize(Math.Max(large.Width / 2, 1), Math.Max(large.Height / 2, 1)); // some controllers adapt the size to the brick
        Painter.OutOfTurn(() => Painter.Copy(large, made));
    }

    protected void Aim(RenderTarget? texture, (int Width, int Height)? targetTextureSize)
    {
        Config.TargetTexture = texture;
        Config.TargetTextureSize = texture is null ? targetTextureSize ?? GetDefaultResolution() : (texture.Width, texture.Height);
    }

    /// <summary>Returns the picture and passes its ownership to the caller.</summary>
    protected RenderTarget HandOut()
    {
        var made = Config.TargetTexture!;
        Config.TargetTexture = null;
        return made;
    }

    protected static BackgroundData GetClearBackgroundData() =>
        new(backgroundColor: Color.Clear) { overlayColor = Color.White.WithOpacity(0) };

    /// <summary>Switches transparency on only if it is needed, because it costs additional passes.</summary>
    protected static ZRPCamera.TransparentOverride TransparencyOf(bool isAnySeeThrough) =>
        isAnySeeThrough ? ZRPCamera.TransparentOverride.EnableTransparency : ZRPCamera.TransparentOverride.DisableTransparency;

    /// <summary>Moves the camera backwards from the middle of the box until the whole box is in front of it.</summary>
    protected void StandBack(Camera camera, Bounds box)
    {
        Config.Model = box;
        var distance = box.Size.Length();
        camera.Place.Position = box.Center - camera.Place.Forward * distance;
        (camera.Near, camera.Far) = (0, MathF.Max(distance * 2, 0.1f));
    }
}
