/*
 * Shows one step of a set in a step view, with states that try out the view's effects, camera
 * moves and lines. Build creates the view and starts Load, which fetches a timeline, gives its
 * bricks to the view and calls Show. Show is the one place that changes the step: it sets the
 * index and then brings bricks, explosions, outline and camera into line with it. The other
 * actions work on the current step through the Step property. The keys are checked in each frame
 * and move only the camera.
 */
using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Services;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Rendering;
using RenderingCore;

namespace Gallery.InstructionsPlatform;

/// <summary>
/// The model of a set's step, which can be turned with one finger and moved and zoomed with two. The keys 1 to 9 move the
/// camera to the views of the next steps, and 0 to a view without perspective.
/// </summary>
public sealed class StepViewPage : GalleryPage, IMediator
{
    /// <summary>
    /// The step index to start with in each set. Show limits it, so a shorter set opens at its last
    /// step.
    /// </summary>
    private const int First = 30;

    // Pixels that bars cover: left, bottom, right, top.
    private static readonly Vector4 padding = new(230, 130, 0, 0);

    private readonly BlurHandler blur = new();
    private AgentFactory factory = null!;
    private IStepVisualizerControl view = null!;
    private Label says = null!;
    /// <summary>
    /// Null while a set is loading. Show, the keys and the flat view check this and do nothing.
    /// </summary>
    private TimelineContext? timeline;
    private int set, at;
    private bool isDark;
    /// <summary>
    /// The lines drawn last, kept so that the next call can clear them.
    /// </summary>
    private LineController? lines;

    public override string Title => "A step's model in the hand";
    public override double BestAfter => 4;

    public override IEnumerable<PageState> States =>
    [
        new("Next step", () => Show(at + 1, 0.6f)),
        new("Step before", () => Show(at - 1, 0)),
        new("Ghost the others", () => view.GhostBricks(Step.MainView.ActiveBricks.Except(Step.EopBricks), 0.7f)),
        new("Show them again", () => view.ShowBricks(Step.MainView.ActiveBricks, 0.7f)),
        new("As silhouettes", () => view.ApplySilhouette(Step.EopBricks, 0.5f, 0)),
        new("Without outline", () => view.ResetOutline()),
        new("Outline", () => view.ApplyOutline(Step.EopBricks, [], null)),
        new("Dark or light", ChangeDaylight),
        new("Shadows that stay", () => view.EnableShadows(true)),
        new("Fly in again", () => view.ReplayBrickAnimations()),
        new("Nearer", static () => Hand.Turn(new(0, 8), Device.Pixels * new Vector2(0.55f, 0.3f))),
        new("From below", () => view.RotateCamera(new(0.3f, 0.6f))),
        new("Next stickers", ShowStickers),
        new("Blur", () => Notify(new EnableFinalBlurEventArgument { Enable = !view.GetStepCamera()!.EnableFinalBlur })),
        new("Boxes", ShowBoxes),
        new("Lines through the model", () => ShowLines(isOnTop: false)),
        new("Lines on top", () => ShowLines(isOnTop: true)),
        new("Beside the real one", CompareWithRealOne),
        new("Without perspective", FlyToFlatView),
        new("Reset", () => view.ResetCameraPosition(0.8f)),
        new("Next set", () => _ = Load(set + 1)),
    ];

    /// <summary>
    /// Has no check of its own, so it may be read only when a timeline is loaded.
    /// </summary>
    private QbxfStep Step => timeline!.TimelineData.Steps[at];

    public override void Build(SceneObject root)
    {
        (timeline, lines) = (null, null);
        // Must come before the view is created, as Notify hands requests for controls to it.
        factory = new(new(new(), new(), new PlovoLocalizationService()), new());
        var options = new CreateStepVisualizerOptions(null, ScreenRefreshRate.Full);
        view = new ControlFactory(this, this).Create<IStepVisualizerControl, CreateStepVisualizerOptions>(options,
            new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = view.GetStepCamera()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        says = root.PutLabel("Says", "", 16);
        says.CatchesTouches = false;
        // The label owns the loop, which ties the key checks to the life of the page.
        says.Own(Loop.Every(Phase.EachFrame, FlyByKeys));
        says.Rect.Pin(new(0, 1), new(24, -24), new(400, 60));
        _ = Load(SetTimeline.Sets.ToList().IndexOf("81201"));
    }

    /// <summary>
    /// Every event also goes to the blur handler, which is how the Blur state works. The label is
    /// made after the view, so the code checks that it exists before writing to it.
    /// </summary>
    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
        blur.Handle(argument);
        if (argument is SetScreenRefreshEventArgument refresh && says.Exists())
            says.Text = refresh.RefreshRate == ScreenRefreshRate.Third ? "At rest" : "Live";
    }

    private async Task Load(int number)
    {
        // The field is cleared before the wait, so that nothing uses the old timeline after its
        // cleanup. Numbers past the last set wrap around to the first.
        timeline?.Cleanup();
        (set, timeline) = (number % SetTimeline.Sets.Count, null);
        timeline = await SetTimeline.Load(SetTimeline.Sets[set], padding);
        view.Setup(timeline.TimelineData.SceneBricksList);
        Show(First, 0);
    }

    /// <summary>
    /// A duration of 0 jumps to the step, and a longer one moves the camera and lets the new bricks
    /// fly in. Numbers outside the set are limited: in a set of 40 steps, -1 becomes 0 and 40
    /// becomes 39.
    /// </summary>
    private void Show(int number, float duration)
    {
        if (timeline is not { TimelineData: var data }) return;
        at = Math.Clamp(number, 0, data.Steps.Count - 1);
        var info = Step.MainView;
        view.HideAlignmentValidation();
        // Running animations are stopped and all bricks hidden before the new ones are shown, so
        // nothing of the last step remains.
        view.StopBrickAnimations();
        view.HideBricks(0);
        view.ShowBricks(info.ActiveBricks, 0);
        // The explosions have to be set for this view before they can be applied.
        timeline.ExplosionsManager.SetExplosions(info);
        timeline.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        view.ApplyOutline(Step.EopBricks, [], null);
        view.SetGesturesReferenceCameraData(info.CameraData!);
        // Null takes away the animations of the step before, so that the Play call below has none
        // to run after a jump.
        view.SetBrickAnimations(duration > 0 ? Step.SceneBrickAnimationData : null);
        view.MoveCamera(info.CameraData!, duration);
        view.PlayBrickAnimations();
    }

    private void FlyByKeys()
    {
        if (timeline is not { TimelineData.Steps: var steps }) return;
        // Key 1 gives the view of the current step and key 3 that of two steps later, but never
        // beyond the last step. The index and the visible bricks stay as they are.
        for (var key = Key.One; key <= Key.Nine; key++)
            if (Keys.WentDown(key)) Fly(steps[Math.Min(at + (key - Key.One), steps.Count - 1)].MainView.CameraData!);
        if (Keys.WentDown(Key.Zero)) FlyToFlatView();
    }

    private void FlyToFlatView()
    {
        if (timeline is null) return;
        var seen = Step.MainView.CameraData!;
        // Copied into a new object, because changing the step's own camera data would leave that
        // step flat whenever it is shown again.
        var flat = new StepCameraData
        {
            Position = seen.Position,
            Target = seen.Target,
            RotationPoint = seen.RotationPoint,
            Rotation = seen.Rotation,
            Fov = seen.Fov,
            FocusPointDistance = seen.FocusPointDistance,
            MaxZoomOutDistance = seen.MaxZoomOutDistance,
            Orthographic = true,
            OrthographicSize = seen.FocusPointDistance * MathF.Tan(seen.Fov * MathF.PI / 360),
            ActualFitting = seen.ActualFitting,
            VisibleFitting = seen.VisibleFitting,
            InbricksFitting = seen.InbricksFitting,
            SubbuildFitting = seen.SubbuildFitting,
            RangeFitting = seen.RangeFitting,
        };
        Fly(flat);
    }

    private void Fly(StepCameraData data)
    {
        // The gestures get the same camera data as the move, so that turning and zooming refer to
        // the view it ends in.
        view.SetGesturesReferenceCameraData(data);
        view.MoveCamera(data, 0.8f);
    }

    private void ShowStickers()
    {
        if (timeline is not { TimelineData.Steps: var steps }) return;
        // Searches after the current step, and from the start if nothing is found there. In a set
        // without stickers the result is -1, which Show turns into step 0.
        var next = steps.FindIndex(at + 1, step => step.Bricks.Any(static brick => brick.IsStickerBrick));
        Show(next >= 0 ? next : steps.FindIndex(step => step.Bricks.Any(static brick => brick.IsStickerBrick)), 0);
        view.SetupStickers(Step.Bricks);
        view.ToggleStickerAnimations(Step.Bricks, true, 1, 1);
    }

    /// <summary>
    /// Waits for the set, because Step must refer to the new timeline. The comparison comes after
    /// Show, which would hide it, and the outline that Show has drawn is removed first.
    /// </summary>
    private async void CompareWithRealOne()
    {
        await Load(SetTimeline.Sets.ToList().IndexOf("81302"));
        Show(timeline!.TimelineData.Steps.FindIndex(static step => step.HasAlignmentValidation), 0);
        view.ResetOutline();
        view.ShowAlignmentValidation(Step.MainView, Step.MainView.ActiveBricks);
    }

    private void ShowBoxes()
    {
        view.GetStepCamera()!.IsDebugVisualizationEnabled ^= true;
        view.ProcessFittings();
    }

    /// <summary>Shows one line in each style, and an arrow below them.</summary>
    private void ShowLines(bool isOnTop)
    {
        // The lines run along the camera's right, so they lie across the picture from wherever it
        // is seen. Each reaches 0.55 times the length of the box size to either side of the
        // centre, 1.1 times in all.
        var (box, eye) = (Step.MainView.CameraData!.VisibleFitting, view.GetStepCamera()!.Place);
        var (side, layer) = (eye.Right * box.Size.Length() * 0.55f, isOnTop ? RenderConstants.TOP_LINE_LAYER : RenderConstants.LINE_LAYER);
        lines?.Clear();
        lines = new(new("Lines"), "Samples");
        foreach (var style in Enum.GetValues<LineStyle>())
        {
            // Puts the styles one seventh of the box height apart: value 0 lies two sevenths above
            // the centre, and value 2 on it.
            var middle = box.Center + Vector3.UnitY * (2 - (int)style) * box.Size.Y / 7;
            // Lines on top ignore depth and go to their own layer. Both follow from the same flag
            // and have to change together.
            lines.AddLine<LineConfigureRenderer>(this, new(middle - side, middle + side, middle - side, middle + side)
            { Size = 0.15f, Color = new(0.1f, 0.1f, 0.5f), Style = style, DepthAware = !isOnTop }, layer);
        }
        // The arrow lies 0.4 of the box height below the centre. Its two inner points are a third
        // of the way in and 3 units higher, which bends it upwards.
        var (from, to) = (box.Center - side - Vector3.UnitY * box.Size.Y * 0.4f, box.Center + side - Vector3.UnitY * box.Size.Y * 0.4f);
        lines.AddLine<ArrowConfigureRenderer>(this,
            new ArrowData(from, to, from - side / 3 + Vector3.UnitY * 3, to + side / 3 + Vector3.UnitY * 3, 0, 0)
            { Size = ArrowData.LINE_WIDTH, Color = ArrowColors.Of(0), StartTip = true, EndTip = true, DepthAware = !isOnTop }, layer);
        lines.Show(this);
    }

    /// <summary>
    /// The flag flips first and then decides the direction. Only the way into the dark reads Step,
    /// and so it needs a loaded set.
    /// </summary>
    private void ChangeDaylight()
    {
        isDark = !isDark;
        if (isDark) view.DoDarkenSceneAnimation(Step.EopBricks);
        else view.DoLightenSceneAnimation(null, 1);
    }
}
