using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Materials.Shaders;
using RenderingCore.Cameras;
using RenderingCore.Passes;
using RenderingCore.Quality;
using RenderingCore.Settled;

namespace RenderingCore;

/// <summary>One camera in one frame, as its passes find it. There is one for all: passes keep nothing of it.</summary>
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

    /// <summary>Only for the step's camera.</summary>
    public PersistentRenderData? Persistent { get; private set; }
    public (int Width, int Height) RenderResolution { get; private set; }

    /// <summary>Of the picture as it will be shown; larger than the other if the camera is drawn small.</summary>
    public (int Width, int Height) PresentationResolution { get; private set; }

    /// <summary>How much to draw. A still picture is always drawn as finely as can be.</summary>
    public SrpGraphicsTier Tier { get; private set; }

    /// <summary>Which of the pictures this is that are gathered of a still view; none while it moves.</summary>
    public int? Sample { get; private set; }

    /// <summary>How strongly to draw what only this tier and finer ones have; at 0 not at all.</summary>
    public float StrengthOf(SrpGraphicsTier lowestTier) => Persistent is not null ? Effects.Of(lowestTier, Sample) : Tier <= lowestTier ? 1 : 0;

    /// <summary>Nothing is drawn anew: the kept picture is shown again.</summary>
    public bool IsReused { get; internal set; }
    public bool IsLast { get; internal set; }

    internal EffectStrengths Effects { get; } = new();

    /// <summary>What earlier passes have made.</summary>
    public ref readonly TransientRenderPassData Results => ref results;

    /// <summary>Where anything has been drawn so far, but for what lies on the ground.</summary>
    public ScreenPart Drawn { get; private set; }

    /// <summary>Where bricks bear marks, between which the outline runs.</summary>
    public ScreenPart Marked { get; private set; }

    public Matrix4x4 View { get; private set; }

    /// <summary>The camera's, moved by less than a pixel for one of several pictures.</summary>
    public Matrix4x4 Projection { get; private set; }

    /// <summary>By how many pixels the picture is shifted.</summary>
    public Vector2 Jitter { get; private set; }

    /// <summary>Around all that casts shadows, or what a snapshot shows.</summary>
    public Bounds Model => ZrpCamera.LitModel ?? survey.Bounds;

    internal void Begin(ZRPCamera camera, PipelineSettings settings, PersistentRenderData? persistent, (int Width, int Height) resolution, SrpGraphicsTier tier)
    {
        (Camera, ZrpCamera, Settings, Persistent) = (camera.LocalCamera, camera, settings, persistent);
        (RenderResolution, Tier, Sample, IsReused, results) = (resolution, tier, null, false, default);
        PresentationResolution = (Math.Max((int)MathF.Round(Camera.PixelSize.X), 1), Math.Max((int)MathF.Round(Camera.PixelSize.Y), 1));
        (View, Projection, Jitter) = (Camera.View, Camera.Projection, Vector2.Zero);
        if (camera.LitModel is null) survey.Update();
        if (persistent is not null) settled.Update(survey.State);
        (Drawn, Marked) = (ScreenPart.Nothing, persistent is null || !camera.EnableOutline || camera.RenderOnlyStandardShader || settings.RenderOnlyStandardShader ? ScreenPart.Nothing : PartOf(survey.Marked));
        pictures.Tidy();
    }

    /// <summary>Shifts the next picture within a pixel.</summary>
    internal void TakeSample(int number)
    {
        (Sample, results, Drawn) = (number, default, ScreenPart.Nothing);
        Effects.Rest(number);
        ShiftBy(Spread(number));
    }

    internal void ShiftBy(Vector2 pixels)
    {
        Jitter = pixels;
        Projection = Camera.Projection * Matrix4x4.CreateTranslation(new(pixels * 2 / new Vector2(RenderResolution.Width, RenderResolution.Height), 0));
    }

    internal void Add(in TransientRenderPassData made) => results.Merge(made);

    /// <summary>A picture of the frame's size, or of half of it, that lasts until a pass takes the same one again.</summary>
    public RenderTarget Take(string name, TargetKind kind = TargetKind.Color, int divisor = 1) =>
        pictures.Take(name, Math.Max(RenderResolution.Width / divisor, 1), Math.Max(RenderResolution.Height / divisor, 1), kind);

    public RenderTarget TakePresented(string name) => pictures.Take(name, PresentationResolution.Width, PresentationResolution.Height, TargetKind.Color);

    /// <summary>One in which to draw the whole picture anew out of others.</summary>
    public RenderTarget IntoNew(string name)
    {
        var target = Take(name);
        Painter.Into(target);
        return target;
    }

    /// <summary>Brings the picture to its place as the passes have left it.</summary>
    internal void ShowResult()
    {
        if (results.ResultColorBuffer is not { } picture) return;
        IntoCameraTarget();
        Painter.Cover(copy, picture);
    }

    /// <summary>Draws into the camera's own target, where its picture belongs.</summary>
    public void IntoCameraTarget()
    {
        Painter.Into(Camera.Target, Camera.Target?.Depth);
        Painter.Area(Camera.PixelLow, Camera.PixelSize);
    }

    /// <summary>Draws what the camera sees of these things.</summary>
    public void Draw(in DrawFilter filter)
    {
        if (!Finds(filter)) return;
        Painter.Draw(list);
        Drawn = Drawn.With(PartOf(list.Around));
    }

    /// <summary>Draws solid bricks: those that stand still as one, the others by themselves.</summary>
    public void DrawSolid(string tag, int mask)
    {
        var areJoined = Persistent is not null && settled.AreThere(mask);
        if (areJoined) Drawn = Drawn.With(PartOf(settled.Draw(tag, View, Projection, Sample is null ? PixelSize : 0)));
        Draw(DrawFilter.Opaque(tag, mask) with { SkipsJoined = areJoined });
    }

    /// <summary>Draws what casts shadows, as the light sees it.</summary>
    public void DrawCasters(in Matrix4x4 view, in Matrix4x4 projection)
    {
        var areJoined = settled.AreThere(ModelSurvey.Casters);
        Painter.See(view, projection);
        if (areJoined) settled.Draw(BrickShaders.Shadow, view, projection, 0);
        list.Fill(view, projection, new DrawFilter(BrickShaders.Shadow, ModelSurvey.Casters, 0, 2999) { OnlyShadowCasters = true, SkipsJoined = areJoined });
        Painter.Draw(list);
    }

    /// <summary>Whether the camera sees any of these things.</summary>
    public bool Finds(in DrawFilter filter)
    {
        Camera.Mask = filter.Mask;
        list.Fill(Camera, filter);
        return list.Count > 0;
    }

    /// <summary>Where the things are seen that <see cref="Finds"/> has found.</summary>
    public ScreenPart Found => PartOf(list.Around);

    /// <summary>So many pixels, as parts of the picture's sides.</summary>
    public Vector2 Pixels(float count) => new Vector2(count) / new Vector2(RenderResolution.Width, RenderResolution.Height);

    /// <summary>Points within one pixel or one turn, of which any first few lie evenly: −0.5 to 0.5.</summary>
    public static Vector2 Spread(int number) => new((0.5f + number * 0.7548777f) % 1 - 0.5f, (0.5f + number * 0.5698403f) % 1 - 0.5f);

    public void Dispose()
    {
        pictures.Dispose();
        settled.Dispose();
    }

    /// <summary>Centimetres that a pixel covers in the middle of the model.</summary>
    private float PixelSize
    {
        get
        {
            var away = Vector3.Dot(Model.Center - Camera.Place.Position, Camera.Place.Forward);
            var shrink = away * -Projection.M34 + Projection.M44;
            return 2 * MathF.Max(shrink, 0) / (Projection.M22 * RenderResolution.Height);
        }
    }

    private ScreenPart PartOf(Bounds? around) => around is { } box ? ScreenPart.Of(box, View * Projection).Within(ZrpCamera.PicturePart) : ScreenPart.Nothing;
}
