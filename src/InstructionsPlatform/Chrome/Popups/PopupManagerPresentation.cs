/*
 * Puts the veil and the current pop-up on the screen for PopupManagerControl and passes the
 * pop-up's answers on. Whether the veil catches touches doubles as the record of whether it is
 * showing, so Show, Hide and IsShowing depend on that flag. ShowPopup replaces the pop-up at once,
 * while HideCurrentPopup fades it and reports when the next one can come. The template at the end
 * builds the objects in their hidden state.
 */
using DesignSystem.Tokens;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using static InstructionsPlatform.Chrome.Popups.PopupArguments;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>Shows a veil over everything else, and one pop-up in front of it.</summary>
public sealed class PopupManagerPresentation : Presentation
{
    private const double EnterTime = 0.4, ExitTime = 0.3;

    private Popup? popup;
    /// <summary>
    /// The veil's running fade; a pop-up's own fade is not kept here.
    /// </summary>
    private Tween? motion;

    public event Action<ButtonType>? Answered;
    public event Action<bool>? ClearQueueToggled;

    [field: Designed] internal Shape Backdrop { get; set; } = null!;
    [field: Designed] internal UiGroup Group { get; set; } = null!;

    /// <summary>Whether a pop-up is being hidden for another one, and takes no answers.</summary>
    public bool IsLeaving { get; private set; }

    /// <summary>Shows the veil if it is not visible yet.</summary>
    public override void Show(Action? onComplete = null)
    {
        if (Backdrop.CatchesTouches)
        {
            base.Show(onComplete);
            return;
        }
        Backdrop.CatchesTouches = true;
        // Hide leaves the opacity at 0, and the group holds the pop-up as well as the veil, so it
        // must be restored before anything can be seen.
        Group.Opacity = 1;
        Backdrop.Tint = Color.Clear;
        Move(Backdrop.TintTo(Colors.Overlay.Default, EnterTime), onComplete);
    }

    /// <summary>
    /// Fades the veil out. If a pop-up is shown meanwhile, the fade is cancelled and <paramref name="onComplete"/> is not
    /// called.
    /// </summary>
    public override void Hide(Action? onComplete = null)
    {
        // If the veil is hidden already, onComplete is not called.
        if (!Backdrop.CatchesTouches) return;
        // Changed at the start of the fade, so touches pass through during it and a Show in that
        // time starts the veil anew.
        Backdrop.CatchesTouches = false;
        Move(Tween.To(() => Group.Opacity, value => Group.Opacity = value, 0, ExitTime), onComplete);
    }

    public override bool IsShowing() => Backdrop.CatchesTouches;
    public override bool IsHidden() => !IsShowing();

    public void ShowPopup(PopupData data)
    {
        CloseCurrentPopup();
        popup = Popup.Create(Group.Object, data, GetText);
        popup.Answered += button => Answered?.Invoke(button);
        popup.ClearQueueToggled += value => ClearQueueToggled?.Invoke(value);
        popup.Show();
    }

    public void CloseCurrentPopup()
    {
        if (popup.Exists()) popup.Object.Destroy();
        popup = null;
    }

    public void HideCurrentPopup(Action onComplete)
    {
        // Without a pop-up there is no fade and onComplete is not called.
        if (popup is not { } leaving) return;
        IsLeaving = true;
        leaving.Group.Usable = false;
        var fade = Tween.To(() => leaving.Group.Opacity, value => leaving.Group.Opacity = value, 0, ExitTime).On(this);
        fade.WhenCompleted(() =>
        {
            // Must be reset before onComplete, because ShowNext returns without doing anything
            // while it is true.
            IsLeaving = false;
            CloseCurrentPopup();
            onComplete();
        });
        fade.WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
    }

    /// <summary>
    /// Escape raises the same answer as the close button, so the button's sound and action run too,
    /// unlike with PopupManagerControl.ClosePopup.
    /// </summary>
    protected override void EachFrame()
    {
        base.EachFrame();
        // An open pop-up takes the key, even while it cannot be answered.
        if (IsShowing() && Keys.TakeStroke(Key.Escape) && !IsLeaving) Answered?.Invoke(ButtonType.Close);
    }

    protected override void InternalOnDestroy() => motion?.Kill();

    private void Move(Tween tween, Action? onComplete)
    {
        // Stops the earlier fade, so that two of them do not work on the veil at once.
        motion?.Kill();
        motion = tween.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
        if (onComplete is not null) motion.WhenCompleted(onComplete);
    }

    /// <summary>
    /// An empty key gives an empty text, which makes Popup leave the element out; so does the
    /// custom key when the request's text is empty.
    /// </summary>
    private string GetText(string term, string custom) => term switch
    {
        "" => "",
        PopupData.Custom => custom,
        _ => LocalizationService!.GetString(term),
    };
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class PopupManagerTemplate
{
    public static PopupManagerPresentation Make()
    {
        var root = SceneObject.NewUi("PopupManager");
        root.Rect.Fill();
        root.Add<Canvas>();
        var group = root.Put<UiGroup>("Group");
        group.Rect.Fill();
        // Starts clear and without catching touches, which counts as hidden, so the first Show
        // runs the full fade.
        var backdrop = group.Object.Put<Shape>("Backdrop", static shape => (shape.Tint, shape.CatchesTouches) = (Color.Clear, false));
        backdrop.Rect.Fill();
        return root.Add<PopupManagerPresentation>(one => (one.Backdrop, one.Group) = (backdrop, group));
    }
}
