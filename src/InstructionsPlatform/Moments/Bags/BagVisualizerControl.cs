using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using ModelToolkit.Drafts;

namespace InstructionsPlatform.Moments.Bags;

internal sealed class BagVisualizerAgent() : Agent<IBagVisualizerControl, CreateBagVisualizerOptions>(static (made, options) =>
    new BagVisualizerControl(made.Presentation<BagVisualizerPresentation>(), new(), made.Parent, made.Service<IAudioManager>(), options));

/// <summary>
/// Opens a bag with the first tap. If there are parts beside the bag, the first tap shows them and the second one opens the bag.
/// </summary>
public sealed class BagVisualizerControl : Control<BagVisualizerPresentation, Abstraction>, IBagVisualizerControl
{
    private const float ReturnDuration = 0.2f;

    private readonly ITrackingTouchEventsControl touches;
    private Action<StepCameraData, float>? onCameraChangedRequest;
    private bool isOpening, mustShowLooseBricks;

    public BagVisualizerControl(BagVisualizerPresentation presentation, Abstraction abstraction, IMediator parent,
        IAudioManager audioManager, CreateBagVisualizerOptions options)
        : base(presentation, abstraction, parent)
    {
        (presentation.AudioManager, presentation.Camera) = (audioManager, options.Camera);
        presentation.RequestCameraChange += data => Notify(new SetCameraDataEventArgument { Data = data });
        touches = CreateChild<ITrackingTouchEventsControl>(new() { Insert = SortOrderArgument.InsertType.Above, Target = presentation },
            presentation.Rect);
        touches.ReceivedInput += SignalContinueInput;
        presentation.HideImmediate();
    }

    public void Show(int number, bool isTransparent, IEnumerable<BrickInfo> brickInfos, IReadOnlyList<LooseElementViewInfo> looseElements,
        Action<StepCameraData, float>? onCameraChangedRequest, Action? onComplete)
    {
        this.onCameraChangedRequest = onCameraChangedRequest;
        (isOpening, mustShowLooseBricks) = (false, looseElements.Count > 0);
        touches.RestartTrackingEvents();
        Presentation.Show(number, isTransparent, brickInfos, looseElements, () =>
        {
            var (swipes, taps) = (touches.GetNumberOfSwipes(), touches.GetNumberOfTaps());
            Hide();
            onComplete?.Invoke();
            Notify(new BagOpenedEventArgument
            {
                BagIndex = number,
                TransitionName = nameof(BagVisualizerControl),
                NumberOfSwipes = swipes,
                NumberOfTaps = taps,
            });
        });
        Notify(new SetRenderingPipelineDataEventArgument { BypassRenderingPipeline = true });
        Notify(new SetCameraDataEventArgument { Data = BagVisualizerPresentation.GetStartingStepCameraData() });
    }

    public void Hide() => Presentation.HideImmediate();

    public void SignalContinueInput()
    {
        if (isOpening || !IsShowingBag()) return;
        if (mustShowLooseBricks)
        {
            mustShowLooseBricks = false;
            Presentation.ShowLooseBricks();
            onCameraChangedRequest?.Invoke(BagVisualizerPresentation.GetLooseBricksStepCameraData(),
                (float)BagVisualizerPresentation.BagMoveDuration);
            return;
        }
        isOpening = true;
        if (Presentation.HasLooseBricks)
            onCameraChangedRequest?.Invoke(BagVisualizerPresentation.GetStartingStepCameraData(), ReturnDuration);
        Presentation.Proceed();
    }

    public bool IsShowingBag() => !Presentation.IsGone && Presentation.Object.Active;
}
