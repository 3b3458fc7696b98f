using System.Numerics;
using DesignSystem.Buttons;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using RenderingCore.Quality;

namespace InstructionsPlatform.Moments.Swap;

internal sealed class SwapSelectorAgent() : Agent<ISwapSelectorControl, CreateSwapSelectorOptions>(static (made, options) =>
    new SwapSelectorControl(made.Presentation<SwapSelectorPresentation>(), made.Parent, options));

/// <summary>Shows one model at a time. When another one is selected, the bricks fly apart and form the new model.</summary>
public sealed class SwapSelectorControl : Control<SwapSelectorPresentation, Abstraction>, ISwapSelectorControl
{
    private const int Padding = 55;

    private readonly CreateSwapSelectorOptions options;
    private readonly IStepVisualizerControl stepVisualizer;
    private readonly ImageService images;
    private readonly List<Configuration> configurations = [];
    private readonly (Place Place, Vector3 Position, Quaternion Rotation)[] before;
    private Configuration shown;

    /// <exception cref="ArgumentException">No step in the file ends one of several models.</exception>
    public SwapSelectorControl(SwapSelectorPresentation presentation, IMediator parent, CreateSwapSelectorOptions options)
        : base(presentation, new(), parent)
    {
        this.options = options;
        var (data, theme) = (options.SwapData.TimelineData, options.CurrentFranchiseData);
        stepVisualizer = CreateChild<IStepVisualizerControl, CreateStepVisualizerOptions>(
            new(new FranchiseStepVisualizerCustomization(theme), ScreenRefreshRate.Full),
            new() { Insert = SortOrderArgument.InsertType.Bottom });
        CreateChild<ITopPanelControl>().SetButtons(new TopPanelButtonData
        {
            Id = "CrossButton",
            Options = ButtonVariants.CloseButton,
            Customization = theme,
            OnClick = Leave,
        });
        presentation.BackKeyPressed += Leave;
        presentation.ApplyCustomization(theme.CypBackgroundColor);
        before = [.. data.SceneBricksList.SelectMany(static brick => brick.Parts.Select(static part => part.Place).Prepend(brick.Place))
            .Select(static place => (place, place.LocalPosition, place.LocalRotation))];
        stepVisualizer.Setup(data.SceneBricksList);
        stepVisualizer.DisableInput(); // a tap plays the animation of the model again
        images = new(stepVisualizer.GetStepCamera()!, options.SwapData.ExplosionsManager);

        foreach (var step in data.Steps.Where(SwapConstants.IsSwapConfigStep)) configurations.Add(Configure(step));
        if (configurations.Count == 0) throw new ArgumentException("There is nothing to choose from.", nameof(options));
        var first = Math.Max(configurations.FindIndex(one => one.Step.Name == options.SelectedConfigurationName), 0);
        shown = configurations[first];
        presentation.SetCarrouselButtons([.. configurations.Select(one => (TakePicture(one), one.Step.Name!))], first);
        presentation.StartButtonPressed += () => Notify(new SwapConfigSelectedEventArgument { SelectedSwapConfig = shown.Step });
        presentation.BackgroundButtonPressed += () => Preview(shown.Step.Name!);
        presentation.SwapConfigSelected += Preview;

        stepVisualizer.HideBricks(0);
        stepVisualizer.MoveCamera(shown.Camera, 0);
        stepVisualizer.ShowBricks(shown.Step.MainView.ActiveBricks, 0);
        Put(shown.Together);
    }

    public void Show(Action? onComplete = null) => Presentation.Show(onComplete);

    public void Hide(Action? onComplete = null)
    {
        PutBack();
        Presentation.Hide(onComplete);
    }

    protected override void OnDispose()
    {
        PutBack();
        stepVisualizer.HideBricks(0);
        images.Cleanup();
    }

    private static void Put(IEnumerable<SwapBrickAnimationData> parts)
    {
        foreach (var (position, rotation, part) in parts) (part.Place.Position, part.Place.Rotation) = (position, rotation);
    }

    private void PutBack()
    {
        stepVisualizer.StopBrickAnimations();
        foreach (var (place, position, rotation) in before) (place.LocalPosition, place.LocalRotation) = (position, rotation);
    }

    /// <summary>
    /// Creates the model's cameras. The cards are at the left, so the model is centred further to the right; the cameras of the
    /// steps themselves are not changed.
    /// </summary>
    private Configuration Configure(QbxfStep step)
    {
        var (cameras, width) = (options.SwapData.StepCameraProcessor, QualityManager.GetBaseScreenSize().Width);
        var apart = step.ExtraViews.FirstOrDefault() ?? step.MainView;
        var made = new Configuration(step, PosesOf(step.MainView), PosesOf(apart), CameraOf(step.MainView), CameraOf(apart));
        cameras.Cleanup();
        return made;

        StepCameraData CameraOf(ViewInfo view) => cameras.Compute(step, view, ownPadding: new(width / 4 + Padding, 0, Padding, 0));
    }

    private List<SwapBrickAnimationData> PosesOf(ViewInfo view)
    {
        var explosions = options.SwapData.ExplosionsManager;
        explosions.SetTemporaryExplosions(view, ExplosionMask.All);
        var poses = view.ActiveBricks.SelectMany(static brick => brick.Parts)
            .Select(static part => new SwapBrickAnimationData(part.Place.Position, part.Place.Rotation, part)).ToList();
        explosions.RevertTemporaryExplosions();
        return poses;
    }

    private RenderTarget TakePicture(Configuration one) => images.GetViewInfoSnapshot(one.Step.MainView, null, SnapshotSettings.Default with
    {
        ClearBackground = true,
        RenderNonOverlayUI = false,
        OverrideExplosionMask = ExplosionMask.All,
        OverrideTextureSize = Presentation.CarrouselItemSize,
        OverrideStepCameraData = one.Camera,
    });

    private void Leave() => Notify(new ExitSwapSelectorEventArgument());

    private void Preview(string configurationName)
    {
        var chosen = configurations.Find(one => one.Step.Name == configurationName)!;
        var end = new SwapAnimationKeyframe(chosen.Together, chosen.Camera);
        var apart = new SwapAnimationKeyframe(chosen.Apart, chosen.ApartCamera);
        stepVisualizer.DoExpandAnimation(chosen == shown ? [apart, end] : [new(shown.Apart, shown.ApartCamera), apart, end]);
        shown = chosen;
        Notify(new SwapConfigPreviewSelectedEventArgument { SwapConfigurationName = configurationName });
    }

    private sealed record Configuration(QbxfStep Step, IReadOnlyList<SwapBrickAnimationData> Together,
        IReadOnlyList<SwapBrickAnimationData> Apart, StepCameraData Camera, StepCameraData ApartCamera);
}
