/*
 * Offers a button that asks for the camera to be reset and fades it in and out. The agent creates
 * the control, which decides when the button appears, reports its use and passes a click on to its
 * parent; the camera itself is not touched here. The presentation does the fading, and the
 * template builds the objects it works on. The control's isVisible changes at once, whereas the
 * presentation's IsShowing changes when a fade completes.
 */
using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Navigation;

internal sealed class ResetCameraAgent() : Agent<IResetCameraControl>(static made =>
    new ResetCameraControl(made.Presentation<ResetCameraPresentation>(), made.Parent, made.Service<IAudioManager>(), made.Tracking));

public sealed class ResetCameraControl : Control<ResetCameraPresentation, Abstraction>, IResetCameraControl
{
    private readonly IAudioManager audioManager;
    private readonly ITrackingService tracking;
    /// <summary>
    /// The requested state, not the state of the fade. A Hide during the fade-in is therefore still
    /// carried out.
    /// </summary>
    private bool isVisible;

    public ResetCameraControl(ResetCameraPresentation presentation, IMediator parent, IAudioManager audioManager, ITrackingService tracking)
        : base(presentation, new(), parent)
    {
        (this.audioManager, this.tracking) = (audioManager, tracking);
        presentation.ResetButton.OnClick += OnResetCameraButtonClicked;
        // Brings the view in line with isVisible, which starts as false.
        presentation.HideImmediate();
    }

    public void Show()
    {
        // Repeated calls end here, so the event below is tracked once per appearance.
        if (isVisible) return;
        isVisible = true;
        Presentation.Show();
        tracking.TrackInStep(TrackingEventConstants.CUSTOM_RESET_CAMERA_PRESENTED);
    }

    public void Hide()
    {
        if (!isVisible) return;
        isVisible = false;
        Presentation.Hide();
    }

    public void OnResetCameraButtonClicked()
    {
        audioManager.PlaySfx("ResetCamera.buttonSound");
        tracking.TrackInStep(TrackingEventConstants.CUSTOM_RESET_CAMERA_CLICKED);
        Notify(new ResetCameraButtonClickedEventArgument());
    }
}

public sealed class ResetCameraPresentation : Presentation
{
    private const double FADE_DURATION = 0.25;

    /// <summary>
    /// The latest fade, kept so that the next one can replace it.
    /// </summary>
    private Tween? fadeTween;

    [field: Designed] internal ConfigurableButton ResetButton { get; set; } = null!;
    [field: Designed] internal UiGroup FadeGroup { get; set; } = null!;

    public override void Show(Action? onComplete = null) => Fade(true, FADE_DURATION, onComplete);
    public override void Hide(Action? onComplete = null) => Fade(false, FADE_DURATION, onComplete);
    public override void ShowImmediate() => Fade(true, 0, null);
    public override void HideImmediate() => Fade(false, 0, null);
    public override bool IsShowing() => FadeGroup.Usable;
    public override bool IsHidden() => !IsShowing();

    /// <summary>
    /// Starts from the present opacity, so a fade that is reversed halfway continues without a
    /// jump.
    /// </summary>
    private void Fade(bool fadeIn, double seconds, Action? onComplete)
    {
        // Two fades with different targets would otherwise both write the opacity.
        fadeTween?.Kill();
        var moving = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        fadeTween = Tween.To(() => FadeGroup.Opacity, value => FadeGroup.Opacity = value, fadeIn ? 1 : 0, seconds)
            .With(Ease.InOutQuad).On(this)
            .WhenEnded(moving.Dispose)
            .WhenCompleted(() =>
            {
                // Set on completion: the button can be used once it is fully visible, and during a
                // fade-out IsShowing stays true until the end.
                FadeGroup.Usable = FadeGroup.CatchesTouches = fadeIn;
                onComplete?.Invoke();
            });
        // The immediate variants need the flags set before they return, not in a later frame.
        if (seconds == 0) fadeTween.Complete();
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ResetCameraTemplate
{
    public static ResetCameraPresentation Make()
    {
        var root = SceneObject.NewUi("ResetCamera");
        root.Rect.Fill();
        root.Add<Canvas>();
        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();
        var look = ButtonVariants.CloseButton with { Icon = Types.Icon.ArrowsRotate };
        var button = ConfigurableButton.GenerateButton(look, "Reset", safe);
        // The size belongs to the look, so the offset below follows if another look is chosen.
        var size = TessaroResources.GetButtonSize(look.GetSize());
        button.Rect.Pin(Vector2.One, new(-size - Space.Around.Xs2, 0), new(size)); // beside the button that closes the view
        // The group sits on the button's own object, so the fade affects the button and not the
        // root or the safe area.
        var group = button.Object.Add<UiGroup>();
        return root.Add<ResetCameraPresentation>(one => (one.ResetButton, one.FadeGroup) = (button, group));
    }
}
