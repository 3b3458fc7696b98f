using System.Collections;
using Engine.Objects;
using Engine.Time;
using UiTools.TweenSequencer;

namespace App.Field.Training;

/// <summary>A single trail of sparks.</summary>
public sealed class Trail : Component
{
    [field: Designed] public TweenAnimationController TrailAnimation { get; set; } = null!;
    [field: Designed] public TweenAnimationController ResetAnimation { get; set; } = null!;

    public bool IsPlaying => TrailAnimation.IsPlaying;

    public void PlayTrailAnimation() => TrailAnimation.Play();
    public void PlayResetAnimation() => ResetAnimation.Play();
}

/// <summary>Plays all trails at the same time and resets them after they have faded.</summary>
public sealed class TrailsController : Component
{
    [field: Designed] public List<Trail> Trails { get; set; } = [];

    /// <summary>Starts after <paramref name="delay"/> seconds.</summary>
    public void Play(float delay) => Routine.Start(Steps(delay));

    private IEnumerator Steps(float delay)
    {
        yield return Wait.Seconds(delay);
        foreach (var trail in Trails) trail.PlayTrailAnimation();
        while (Trails is [.., { IsPlaying: true }]) yield return null;
        foreach (var trail in Trails) trail.PlayResetAnimation();
    }
}
