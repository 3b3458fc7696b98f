using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer;

/// <summary>Plays all animations and particles below its object together, for previewing them during design.</summary>
public sealed class TweenAnimationsPreviewer : Component
{
    [Designed] private List<TweenAnimationController> animations = [];
    [Designed] private List<Particles> particles = [];

    public bool IsPlaying => animations.Exists(one => one.IsPlaying) || particles.Exists(one => one.IsPlaying);
    public bool IsPaused => animations.Exists(one => one.IsPaused) || particles.Exists(one => one.IsPaused);

    /// <summary>Collects the animations and particles that are active now.</summary>
    public void FindAnimationsInChildren()
    {
        animations = Object.AllBelow<TweenAnimationController>();
        particles = Object.AllBelow<Particles>();
    }

    public void Play()
    {
        animations.ForEach(one => one.Play());
        foreach (var one in particles)
        {
            one.Stop();
            one.Clear();
            one.Play();
        }
    }

    public void Complete()
    {
        animations.ForEach(one => one.Complete());
        particles.ForEach(one => one.Stop());
    }

    public void KillAndRewind()
    {
        animations.ForEach(one => one.KillAndRewind());
        foreach (var one in particles)
        {
            one.Stop();
            one.Clear();
        }
    }

    public void Pause()
    {
        animations.ForEach(one => one.Pause());
        particles.ForEach(one => one.Pause());
    }

    public void Resume()
    {
        animations.ForEach(one => one.Resume());
        particles.ForEach(one => one.Play());
    }
}
