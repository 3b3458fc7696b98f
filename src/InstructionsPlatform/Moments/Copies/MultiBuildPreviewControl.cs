/*
 * Translates step changes into calls on the bar. The transition handlers look up the repeated
 * sub-build of the new step through CopyOf: a later copy updates the bar when the transition
 * starts, the first one when it ends, and a step outside such a sub-build hides the bar. The
 * control keeps its own isHidden flag, which decides whether the bar has to be opened before the
 * progress is set. Pictures, layout and animation are left to the presentation, and a tap on the
 * tick goes to the parent as a message.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Moments.Copies;

internal sealed class MultiBuildPreviewAgent() : Agent<IMultiBuildPreviewControl, CreateMultiBuildPreviewOptions>(static (made, options) =>
    new MultiBuildPreviewControl(made.Presentation<MultiBuildPreviewPresentation>(), made.Parent, options));

/// <summary>Keeps the bar in step with the copy that is being built.</summary>
public sealed class MultiBuildPreviewControl : Control<MultiBuildPreviewPresentation, Abstraction>, IMultiBuildPreviewControl
{
    private const float CountSeconds = 0.33f;

    private readonly CreateMultiBuildPreviewOptions options;
    /// <summary>
    /// Can differ from the state of the presentation: after Complete it is true, although the tick
    /// still shows.
    /// </summary>
    private bool isHidden = true;

    public MultiBuildPreviewControl(MultiBuildPreviewPresentation presentation, IMediator parent, CreateMultiBuildPreviewOptions options)
        : base(presentation, new(), parent)
    {
        this.options = options;
        presentation.HideImmediate();
        presentation.SetFranchiseData(options.FranchiseData);
        presentation.Tick.Button.Clicked += GoToOverviewStep;
    }

    public override bool IsHidden() => isHidden;
    public override bool IsShowing() => !isHidden;

    /// <summary>
    /// Updates the bar for the new step. The first copy is introduced by its own transition, during which the bar is not
    /// changed.
    /// </summary>
    public void HandleTransitionStart(BiStep toStep, bool isInstant)
    {
        // The pattern fails both for a step without copies and for index 0. With three copies,
        // index 0 therefore removes the grid here and waits for HandleTransitionEnd, while 1 and 2
        // update the bar at once.
        if (CopyOf(toStep) is not { MultibuildIndex: > 0 }) CloseMultiBuildPreview(toStep);
        else HandleMultiBuildPreviewWidget(toStep, isInstant);
    }

    public void HandleTransitionEnd(BiStep toStep, bool isInstant)
    {
        if (CopyOf(toStep) is { MultibuildIndex: 0 }) HandleMultiBuildPreviewWidget(toStep, isInstant);
    }

    public void CloseMultiBuildPreview(BiStep toStep)
    {
        // Before the first copy only the grid goes; a bar that is already open stays.
        if (CopyOf(toStep) is null) HideImmediate();
        else HideGrid(0, null);
    }

    public void HandleMultiBuildPreviewWidget(BiStep toStep, bool isInstant)
    {
        if (CopyOf(toStep) is not { } copy)
        {
            if (isInstant) HideImmediate();
            else Hide();
            return;
        }
        // The order matters: ShowImmediate needs the picture and the number of copies from
        // SetData, and SetMultiBuildIndex needs the entries that opening the bar creates.
        SetData(copy);
        if (isHidden) ShowImmediate();
        SetMultiBuildIndex(copy.MultibuildIndex, isInstant ? 0 : CountSeconds, null);
    }

    public void SetData(SubBuildInfo multiBuild) => Presentation.SetData(multiBuild, options.ImageService);
    public void SetMultiBuildIndex(int multiBuildIndex, float duration, Action? onComplete) =>
        Presentation.SetMultiBuildIndex(multiBuildIndex, duration, onComplete);
    public void ShowGrid(float duration, Action? onComplete) => Presentation.ShowGrid(duration, onComplete);
    public void HideGrid(float duration, Action? onComplete) => Presentation.HideGrid(duration, onComplete);
    public void UseEnlargedPadding(bool useEnlargedPadding) => Presentation.SetPadding(useEnlargedPadding);
    public void GoToOverviewStep() => Notify(new GoToMultiBuildOverviewEventArgument());

    /// <summary>
    /// The flag changes when the opening animation completes, so IsShowing is still false while it
    /// runs. ShowImmediate sets it first.
    /// </summary>
    public void Show(Action? onComplete = null) => Presentation.Show(() =>
    {
        isHidden = false;
        onComplete?.Invoke();
    });

    public void ShowImmediate(Action? onComplete = null)
    {
        isHidden = false;
        Presentation.ShowImmediate();
        onComplete?.Invoke();
    }

    /// <summary>
    /// Here too the flag follows the animation: the bar counts as showing until it has shrunk away.
    /// </summary>
    public void Hide(Action? onComplete = null) => Presentation.Hide(() =>
    {
        isHidden = true;
        onComplete?.Invoke();
    });

    public void HideImmediate(Action? onComplete = null)
    {
        isHidden = true;
        Presentation.HideImmediate();
        onComplete?.Invoke();
    }

    /// <summary>
    /// Reduces the bar to its tick. For the next sub-build with copies the bar opens again, even if the other elements are still
    /// being hidden.
    /// </summary>
    public void Complete(float duration, Action? onComplete)
    {
        // Set before the animation, so the next step with copies finds the bar hidden and calls
        // ShowImmediate.
        isHidden = true;
        Presentation.Complete(duration, onComplete);
    }

    protected override void OnDispose() => Presentation.Cleanup();

    /// <summary>
    /// Returns null for steps of another type as well as for those outside a repeated sub-build.
    /// </summary>
    private static SubBuildInfo? CopyOf(BiStep step) => (step as QbxfStep)?.FindParentMultiBuild();
}
