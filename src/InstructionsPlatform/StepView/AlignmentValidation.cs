using System.Numerics;
using DesignSystem.Tokens;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Settings;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <param name="Camera">The step's camera, which has no perspective during the check.</param>
public sealed record CreateAlignmentValidationOptions(ZRPCamera Camera);

internal sealed class AlignmentValidationAgent()
    : Agent<IAlignmentValidationControl, CreateAlignmentValidationOptions>(static (made, options) =>
    new AlignmentValidationControl(made.Presentation<AlignmentValidationPresentation>(), made.Parent, options.Camera));

public sealed class AlignmentValidationControl : Control<AlignmentValidationPresentation, Abstraction>, IAlignmentValidationControl
{
    private readonly ZRPCamera camera;

    public AlignmentValidationControl(AlignmentValidationPresentation presentation, IMediator parent, ZRPCamera camera)
        : base(presentation, new(), parent)
    {
        this.camera = camera;
        presentation.GlassChanged += view => Notify(new RealSizeLostEventArgument(view));
    }

    public void Show(ViewInfo viewInfo, IEnumerable<SceneBrick> bricksAlreadyIntroduced)
    {
        Notify(new SetRenderingPipelineDataEventArgument { BypassRenderingPipeline = true });
        Presentation.Show(camera, viewInfo, [.. bricksAlreadyIntroduced]);
    }

    public void Hide()
    {
        if (!Presentation.IsShowing()) return;
        Notify(new SetRenderingPipelineDataEventArgument { BypassRenderingPipeline = false });
        Presentation.HideFrom(camera);
    }

    public Vector3 GetAlignmentValidationBottomIconsPosition() => Presentation.BottomAnchor.Position;

    protected override void OnDispose() => Hide();
}

/// <summary>
/// Shows the model as a flat drawing on a plain background, to compare it with the real one: with a frame around it, a tick for
/// "as it should be", and a note whether it has its real size.
/// </summary>
public sealed class AlignmentValidationPresentation : Presentation
{
    private const float CheckmarkPlace = 0.25f, LeastFrameHeight = 288;

    private static readonly Color plain = Color.Hex("F2F2F2");

    private Tween? fade;
    private Color ground;
    private (ViewInfo View, float Dpi) shown;

    /// <summary>Raised when the window shows the screen in another size than when the check began.</summary>
    public event Action<ViewInfo>? GlassChanged;

    [field: Designed] internal UiGroup Signs { get; set; } = null!;
    [field: Designed] internal Shape Frame { get; set; } = null!;
    [field: Designed] internal Shape Checkmark { get; set; } = null!;
    [field: Designed] internal LineIcon Crossed { get; set; } = null!;
    [field: Designed] internal UiRect BottomAnchor { get; set; } = null!;

    public override bool IsShowing() => Signs.Object.Active;
    public override bool IsHidden() => !IsShowing();

    public void Show(ZRPCamera camera, ViewInfo view, IReadOnlyCollection<SceneBrick> bricks)
    {
        HideFrom(camera);
        (Signs.Object.Active, Signs.Opacity) = (true, 0);
        shown = (view, Window.GlassDpi);
        PutSigns(camera, view, bricks);
        ground = camera.LocalCamera.Background;
        camera.LocalCamera.Background = plain;
        fade = Tween.Over(Constants.ORTHO_FADE_ANIMATION_DURATION, part =>
        {
            var shown = part * part * (3 - 2 * part);
            (Signs.Opacity, camera.Flatness, camera.TextureOverlayRatio) = (shown, shown, 1 - shown);
        }).With(Ease.Linear).On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
    }

    public void HideFrom(ZRPCamera camera)
    {
        if (!Signs.Object.Active) return;
        fade?.Kill();
        Signs.Object.Active = false;
        if (camera.Exists()) (camera.Flatness, camera.TextureOverlayRatio, camera.LocalCamera.Background) = (0, 1, ground);
    }

    protected override void EachFrame()
    {
        base.EachFrame();
        if (!IsShowing() || shown.Dpi == Window.GlassDpi) return;
        shown.Dpi = Window.GlassDpi;
        GlassChanged?.Invoke(shown.View);
    }

    private void PutSigns(ZRPCamera camera, ViewInfo view, IReadOnlyCollection<SceneBrick> bricks)
    {
        var eye = camera.LocalCamera;
        var (low, size) = BoundsUtils.GetScreenBounds(eye, BoundsUtils.GetBounds(bricks, BoundsUtils.BoundType.MeshBounds));
        var (screen, middle, data) = (eye.PixelSize, low + size / 2, view.CameraData);
        var isFramed = data is { Framed: true };
        Frame.Object.Active = isFramed;
        Frame.Rect.Position = new(middle, 0);
        var frame = Vector2.Min(size
            + screen * new Vector2(Constants.ORTHO_FRAME_HORIZONTAL_SIZE, Constants.ORTHO_FRAME_VERTICAL_SIZE), screen)
            / Frame.Rect.WorldScale.X;
        Frame.Rect.ExtraSize = Vector2.Max(frame, new(0, LeastFrameHeight * Checkmark.Rect.LocalScale.Y)); // the signs stand in it
        var beside = isFramed ? screen.X * Constants.ORTHO_FRAME_HORIZONTAL_SIZE : screen.X - size.X;
        Checkmark.Rect.Position = new(middle.X + size.X / 2 + beside * CheckmarkPlace, middle.Y, 0);
        Crossed.Object.Active = data is not { OneToOne: true };
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class AlignmentValidationTemplate
{
    private const float PhoneScale = 0.7f;

    public static AlignmentValidationPresentation Make()
    {
        var root = SceneObject.NewUi("AlignmentValidation");
        root.Rect.Fill();
        root.Add<Canvas>(static canvas => canvas.CatchesTouches = false);
        var signs = new SceneObject("Signs", root) { Active = false };
        signs.Rect.Fill();
        var frame = signs.Put<Shape>("Frame", static shape =>
        {
            shape.Tint = Color.Clear;
            shape.Corners = 32;
            shape.Ring = 6;
            shape.RingColor = Color.White;
        });
        var checkmark = signs.Put<Shape>("Checkmark", static shape => (shape.Tint, shape.Corners) = (Colors.Green900, Corners.Pill));
        checkmark.Rect.ExtraSize = new(96);
        if (!Device.IsTablet) checkmark.Rect.LocalScale = new(PhoneScale);
        checkmark.Object.Put<LineIcon>("Tick", static icon =>
        {
            icon.Path = LineIcon.Check;
            icon.Tint = Color.White;
            icon.Size = 64;
            icon.Width = 6;
        }).Rect.Pin(new(0.5f), Vector2.Zero, new(64));
        var pill = checkmark.Object.Put<Shape>("Size", static shape => (shape.Tint, shape.Corners) = (Color.Hex("222222"), Corners.Pill));
        pill.Rect.Pin(new(0.5f), new(0, -100), new(112, 56));
        var text = pill.Object.PutLabel("1:1", "1:1", 24, 700);
        (text.Tint, text.Align, text.Stand) = (Color.White, TextAlign.Centre, TextStand.Middle);
        text.Rect.Fill();
        var crossed = pill.Object.Put<LineIcon>("Crossed", static icon =>
        {
            icon.Path = "M3 36 L45 12";
            icon.Tint = Colors.Red900;
            icon.Size = 64;
            icon.Width = 3;
        });
        crossed.Rect.Pin(new(0.5f), Vector2.Zero, new(64));
        // Further icons, 80 wide, are placed below these; on a phone there is room for them only on the other side.
        var anchor = new SceneObject("BottomAnchor", Device.IsTablet ? checkmark.Object : signs).Rect;
        if (Device.IsTablet) anchor.Pin(new(0.5f), new(-40, -140), Vector2.Zero);
        else anchor.Pin(new(0, 0.5f), new(16, 40), Vector2.Zero);
        return root.Add<AlignmentValidationPresentation>(one =>
        {
            one.Signs = signs.Add<UiGroup>();
            one.Frame = frame;
            one.Checkmark = checkmark;
            one.Crossed = crossed;
            one.BottomAnchor = anchor;
        });
    }
}
