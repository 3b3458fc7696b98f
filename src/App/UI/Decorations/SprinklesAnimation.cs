using System.Collections;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Decorations;

/// <summary>A shower of sprinkles, hidden before it starts and after the last one has faded.</summary>
public sealed class SprinklesAnimation : Component
{
    private Wait? untilAllHaveGone;

    [field: Designed] public List<SprinkleAnimation> Sprinkles { get; set; } = [];

    public void Play()
    {
        ResetAnimation();
        PlayOnce();
    }

    /// <summary>The callback is not called if this is switched off, or becomes so before the end.</summary>
    public void PlayOnce(Action? onCompleteCallback = null)
    {
        StopRoutines();
        if (IsActiveAndOn) Run(PlayRoutine(onCompleteCallback));
    }

    public void StartAnimation()
    {
        foreach (var sprinkle in Sprinkles)
        {
            sprinkle.Object.Active = true;
            sprinkle.Play();
        }
    }

    public void ResetAnimation()
    {
        foreach (var sprinkle in Sprinkles)
        {
            sprinkle.Object.Active = false;
            sprinkle.Reset();
        }
    }

    protected override void Created() => ResetAnimation();
    protected override void Disabled() => ResetAnimation();

    private IEnumerator PlayRoutine(Action? onCompleteCallback)
    {
        StartAnimation();
        yield return untilAllHaveGone ??= Wait.While(() => Sprinkles.Exists(static sprinkle => sprinkle.IsPlaying));
        ResetAnimation();
        onCompleteCallback?.Invoke();
    }
}
