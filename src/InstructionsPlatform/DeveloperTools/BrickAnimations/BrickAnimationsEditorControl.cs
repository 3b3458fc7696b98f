using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.DeveloperTools.BrickAnimations;

public sealed class BrickAnimationsEditorAbstraction(BrickAnimationsEditorOption options) : Abstraction
{
    public BrickAnimationsEditorOption Options => options;
}

/// <summary>Draws an arrow at each animated brick, and thin lines for the other directions.</summary>
public sealed class BrickAnimationsEditorControl
    : Control<BrickAnimationsEditorPresentation, BrickAnimationsEditorAbstraction>, IBrickAnimationsEditorControl
{
    private const float ArrowSize = 0.15f, LineSize = 0.04f, StartOffset = -0.38f;

    private readonly SceneObject newArrowRoot = new("BrickAnimationArrows");
    private readonly LineController arrows;
    private BiStep? step;

    public BrickAnimationsEditorControl(BrickAnimationsEditorPresentation presentation, BrickAnimationsEditorAbstraction abstraction,
        IMediator parent) : base(presentation, abstraction, parent)
    {
        arrows = new(newArrowRoot, "Arrows");
        presentation.AnimationsEdited += chosen => DrawGuideLines(chosen);
        presentation.RefreshButtonTapped += () => Notify(new RefreshButtonTappedEvent());
        presentation.ExtraButtonTapped += () => Notify(new SaveMiscDataEventArgument());
        presentation.Open(abstraction.Options);
        Hide();
    }

    public void SetContent(BiStep? biStep)
    {
        step = biStep;
        if (Presentation.IsShowing()) Show();
    }

    public void Show()
    {
        Presentation.Object.Active = true;
        Presentation.SetData(step);
        DrawGuideLines(null);
    }

    public void Hide()
    {
        Presentation.Object.Active = false;
        arrows.Clear();
    }

    public void Toggle()
    {
        if (Presentation.IsShowing()) Hide();
        else Show();
    }

    protected override void OnDispose() => newArrowRoot.Destroy();

    /// <param name="chosen">The brick whose direction is being chosen.</param>
    private void DrawGuideLines(int? chosen)
    {
        arrows.Clear();
        foreach (var (index, animation) in (step?.SceneBrickAnimationData ?? []).Index())
        {
            if (animation.AnimationDirection != BrickAnimationDirection.None) Draw(animation, ArrowSize, hasTip: true);
            if (index != chosen) continue;
            foreach (var direction in Enum.GetValues<BrickAnimationDirection>())
                if (direction != animation.AnimationDirection && direction != BrickAnimationDirection.None)
                    Draw(animation with { AnimationDirection = direction }, LineSize, hasTip: false);
        }
        arrows.Show(this);
        Presentation.TriggerHighRefreshRate(HighRefreshRateType.All);
    }

    private void Draw(SceneBrickAnimationData animation, float size, bool hasTip)
    {
        var (brick, direction, distance) = animation;
        brick.CalculateBounds(true);
        var (box, way) = (brick.GetBrickBounds(), StepVisualizerPresentation.WayOf(brick.Object.Children[0].Place, direction));
        var end = box.Center + way * (MathF.Abs(System.Numerics.Vector3.Dot(way, box.HalfSize)) + distance);
        arrows.AddLine<ArrowConfigureRenderer>(this, new ArrowData(box.Center, end, box.Center, end, StartOffset, 0)
        {
            EndTip = hasTip, Size = size, Color = BrickAnimationsEditorPresentation.GetColorForDirection(direction),
        }, RenderConstants.TOP_LINE_LAYER);
    }
}
