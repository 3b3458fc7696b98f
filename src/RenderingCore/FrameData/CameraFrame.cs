using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;
using RenderingCore.Quality;
using RenderingCore.Settings;
using RenderingCore.Settled;

namespace RenderingCore.FrameData;

/// <summary>
/// The state of one camera in one frame, for its render passes. The same object is reused for all cameras and frames, so passes must not
/// keep values from it.
/// </summary>
public sealed class CameraFrame : IDisposable
{
    private readonly StaticAllocatedRenderData pictures = new();
    private readonly DrawList list = new();
    private readonly Material copy = new(PlainShaders.Copy);
    private readonly ModelSurvey survey = new();
    private readonly SettledBricks settled = new();
    private TransientRenderPassData results;

    public Camera Camera { get; private set; } = null!;
    public ZRPCamera ZrpCamera { get; private set; } = null!;
    public PipelineSettings Settings { get; private set; } = null!;

    /// <summary>The data kept between frames; only for the step's camera, null for all others.</summary>
    public PersistentRenderData? Persistent { get; private set; }
    public (int Width, int Height) RenderResolution { get; private set; }

    /// <summary>
    /// The size of the picture as it will be shown; larger than <see cref="RenderResolution"/> if the camera is drawn at a reduced size.
    /// </summary>
    public (int Width, int Height) PresentationResolution { get; private set; }

    /// <summary>The level of detail. A still picture is always drawn at the finest one.</summary>
    public SrpGraphicsTier Tier { get; private set; }

    /// <summary>The index of this picture among those that are averaged for a still view; null while the view moves.</summary>
    public int? Sample { get; private set; }

    /// <summary>
    /// Returns the strength of an effect that only <paramref name="lowestTier"/> and finer tiers have; at 0 it is not drawn.
    /// </summary>
    public float StrengthOf(SrpGraphicsTier lowestTier) =>
        Persistent is not null ? Effects.Of(lowestTier, Sample) : Tier <= lowestTier ? 1 : 0;

    /// <summary>Whether the kept picture is shown again and nothing is drawn anew.</summary>
    public bool IsReused { get; internal set; }

    internal EffectStrengths Effects { get; } = new();

    /// <summary>The results of the earlier passes.</summary>
    public ref readonly TransientRenderPassData Results => ref results;

    /// <summary>The area in which anything has been drawn so far, except for the shadow on the ground.</summary>
    public ScreenPart Drawn { get; private set; }

    /// <summary>The area of the bricks with marks; the outline runs between different marks.</summary>
    public ScreenPart Marked { get; private set; }

    public Matrix4x4 View { get; private set; }

    /// <summary>The camera's projection, shifted by less than a pixel if several pictures are averaged.</summary>
    public Matrix4x4 Projection { get; private set; }

    /// <summary>The shift of the picture in pixels.</summary>
    public Vector2 Jitter { get; private set; }

    /// <summary>The box around all shadow casters, or around the content of a snapshot.</summary>
    public Bounds Model => ZrpCamera.LitModel ?? survey.Bounds;

    internal void Begin(ZRPCamera camera, PipelineSettings settings, PersistentRenderData? persistent, (int Width, int Height) resolution,
        SrpGraphicsTier tier)
    {
        Camera = camera.LocalCamera;
        ZrpCamera = camera;
        Settings = settings;
        Persistent = persistent;
        RenderResolution = resolution;
        Tier = tier;
        Sample = null;
        IsReused = false;
        results = default;
        PresentationResolution = (Math.Max((int)MathF.Round(Camera.PixelSize.X), 1), Math.Max((int)MathF.Round(Camera.PixelSize.Y), 1));
        (View, Projection, Jitter) = (Camera.View, Camera.Projection, Vector2.Zero);
        if (camera.LitModel is null) survey.Update();
        if (persistent is not null) settled.Update(survey.State);
        Drawn = ScreenPart.Nothing;
        Marked = persistent is null || !camera.EnableOutline || camera.RenderOnlyStandardShader || settings.RenderOnlyStandardShader
            ? ScreenPart.Nothing
            : PartOf(survey.Marked);
        pictures.Tidy();
    }

    /// <summary>Shifts the next picture by a part of a pixel.</summary>
    internal void TakeSample(int number)
    {
        (Sample, results, Drawn) = (number, default, ScreenPart.Nothing);
        Effects.Rest(number);
        ShiftBy(Spread(number));
    }

    internal void ShiftBy(Vector2 pixels)
    {
        Jitter = pixels;
        Projection = Camera.Projection
            * Matrix4x4.CreateTranslation(new(pixels * 2 / new Vector2(RenderResolution.Width, RenderResolution.Height), 0));
    }

    internal void Add(in TransientRenderPassData made) => results.Merge(made);

    /// <summary>
    /// Returns a target of the frame's size, or of half of it. Its content stays until a pass takes the target of the same name again.
    /// </summary>
    public RenderTarget Take(string name, TargetKind kind = TargetKind.Color, int divisor = 1) =>
        pictures.Take(name, Math.Max(RenderResolution.Width / divisor, 1), Math.Max(RenderResolution.Height / divisor, 1), kind);

    public RenderTarget TakePresented(string name) =>
        pictures.Take(name, PresentationResolution.Width, PresentationResolution.Height, TargetKind.Color);

    /// <summary>Returns a new target for the picture, for passes that redraw all of it from other targets.</summary>
    public RenderTarget IntoNew(string name)
    {
        var target = Take(name);
        Painter.Into(target);
        return target;
    }

    /// <summary>Copies the result of the passes to the camera's target.</summary>
    internal void ShowResult()
    {
        if (results.ResultColorBuffer is not { } picture) return;
        IntoCameraTarget();
        Painter.Cover(copy, picture);
    }

    /// <summary>Draws into the camera's own target from now on.</summary>
    public void IntoCameraTarget()
    {
        Painter.Into(Camera.Target, Camera.Target?.Depth);
        Painter.Area(Camera.PixelLow, Camera.PixelSize);
    }

    /// <summary>Draws the visible objects that match the filter.</summary>
    public void Draw(in DrawFilter filter)
    {
        if (!Finds(filter)) return;
        Painter.Draw(list);
        Drawn = Drawn.With(PartOf(list.Around));
    }

    /// <summary>Draws solid bricks: joined ones as a single mesh, the others individually.</summary>
    public void DrawSolid(string tag, int mask)
    {
        // Joined bricks lack the faces inside the model, which would leave slits in a plain picture from the side.
        var areJoined = Persistent is not null && ZrpCamera.CameraType != ZRPCameraType.SimpleBypassCamera && settled.AreThere(mask);
        if (areJoined) Drawn = Drawn.With(PartOf(settled.Draw(tag, View, Projection, Sample is null ? PixelSize : 0)));
        Draw(DrawFilter.Opaque(tag, mask) with { SkipsJoined = areJoined });
    }

    /// <summary>Draws all shadow casters, as seen from the light.</summary>
    public void DrawCasters(in Matrix4x4 view, in Matrix4x4 projection)
    {
        var areJoined = settled.AreThere(ModelSurvey.Casters);
        Painter.See(view, projection);
        if (areJoined) settled.Draw(BrickShaders.Shadow, view, projection, 0);
        list.Fill(view, projection, new DrawFilter(BrickShaders.Shadow, ModelSurvey.Casters, 0, 2999)
        {
            OnlyShadowCasters = true,
            SkipsJoined = areJoined,
        });
        Painter.Draw(list);
    }

    /// <summary>Whether the camera sees any object that matches the filter.</summary>
    public bool Finds(in DrawFilter filter)
    {
        Camera.Mask = filter.Mask;
        list.Fill(Camera, filter);
        return list.Count > 0;
    }

    /// <summary>The area of the objects that the last call of <see cref="Finds"/> has found.</summary>
    public ScreenPart Found => PartOf(list.Around);

    /// <summary>Converts a number of pixels to a part of the picture's width and height.</summary>
    public Vector2 Pixels(float count) => new Vector2(count) / new Vector2(RenderResolution.Width, RenderResolution.Height);

    /// <summary>
    /// Returns the offsets of an evenly distributed sequence, from −0.5 to 0.5; every beginning of the sequence is evenly distributed too.
    /// </summary>
    public static Vector2 Spread(int number) => new((0.5f + number * 0.7548777f) % 1 - 0.5f, (0.5f + number * 0.5698403f) % 1 - 0.5f);

    public void Dispose()
    {
        pictures.Dispose();
        settled.Dispose();
    }

    /// <summary>The size of a pixel at the centre of the model, in centimetres.</summary>
    private float PixelSize
    {
        get
        {
            var away = Vector3.Dot(Model.Center - Camera.Place.Position, Camera.Place.Forward);
            var shrink = away * -Projection.M34 + Projection.M44;
            return 2 * MathF.Max(shrink, 0) / (Projection.M22 * RenderResolution.Height);
        }
    }

    private ScreenPart PartOf(Bounds? around) =>
        around is { } box ? ScreenPart.Of(box, View * Projection).Within(ZrpCamera.PicturePart) : ScreenPart.Nothing;
}
