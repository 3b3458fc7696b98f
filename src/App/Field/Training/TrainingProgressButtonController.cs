using App.UI.Buttons;
using App.UI.Tweeners;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.Field.Training;

/// <summary>The round button of a set's training: a ring around it shows how much is left to do.</summary>
public sealed class TrainingProgressButtonController : Component
{
    private bool isChecked;
    private float? pendingProgressUpdate;

    [field: Designed] public Button Button { get; set; } = null!;

    /// <summary>Covers the part of the ring that is left to do.</summary>
    [field: Designed] public Picture ProgressImage { get; set; } = null!;
    [field: Designed] public Label InfoText { get; set; } = null!;
    [field: Designed] public TweenAnimationController SetCheckedAnimation { get; set; } = null!;
    [field: Designed] public TweenAnimationController SetDefaultAnimation { get; set; } = null!;
    [field: Designed] public TweenAnimationController OnDownAnimation { get; set; } = null!;
    [field: Designed] public TweenAnimationController ScaleAnimation { get; set; } = null!;
    [field: Designed] public ButtonAnimation ButtonAnimation { get; set; } = null!;
    [field: Designed] public TrailsController TrailsController { get; set; } = null!;
    [field: Designed] public LocalPositionTweener LocalPositionTweener { get; set; } = null!;

    /// <summary>In seconds, like the delay below.</summary>
    [field: Designed] public float ProgressFillTime { get; set; } = 0.5f;
    [field: Designed] public float TrailsStartDelay { get; set; }

    /// <summary>The part that is left to do, from 0 to 1; 0 if there was nothing to do.</summary>
    public static float GetNormalizedProgress(int current, int total) => total == 0 ? 0 : 1 - (float)current / total;

    /// <summary>If animated, the ring starts to fill after the button has slid in.</summary>
    public void SetProgress(SkuTrainingProgress progress, bool animate)
    {
        var left = GetNormalizedProgress(progress.CompletedCount, progress.TotalCount);
        pendingProgressUpdate = animate ? left : null;
        if (!animate) ProgressImage.Filled = left;
    }

    public void SetInfo(string text) => InfoText.Text = text;

    public void SetChecked()
    {
        if (!Object.Active || isChecked) return;
        isChecked = true;
        SetCheckedAnimation.Play();
        TrailsController.Play(TrailsStartDelay);
        ScaleAnimation.Play();
    }

    public void SetDefault()
    {
        if (!Object.Active || !isChecked) return;
        isChecked = false;
        ScaleAnimation.KillAndRewind();
        SetDefaultAnimation.Play();
    }

    public void AddListener(Action action) => Button.Clicked += action;
    public void RemoveAllListeners() => Button.SetClick(null);

    protected override void Created() => ButtonAnimation.OnPointerDownEvent += PlayOnDownAnimation;
    protected override void Enabled() => LocalPositionTweener.OnTweenedIn += OnTweenedIn;
    protected override void Disabled() => LocalPositionTweener.OnTweenedIn -= OnTweenedIn;

    private void PlayOnDownAnimation()
    {
        if (!OnDownAnimation.IsPlaying) OnDownAnimation.Play();
    }

    private void OnTweenedIn()
    {
        if (pendingProgressUpdate is { } left)
            Tween.To(() => ProgressImage.Filled, part => ProgressImage.Filled = part, left, ProgressFillTime).On(ProgressImage);
        pendingProgressUpdate = null;
    }
}
