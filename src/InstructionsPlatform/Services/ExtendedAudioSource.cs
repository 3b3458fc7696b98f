using Engine.Maths;
using Engine.Media;
using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Services;

/// <summary>Plays one sound. Its object is destroyed when the sound ends.</summary>
internal sealed class ExtendedAudioSource : Component
{
    private const float LowestPitch = 0.75f, HighestPitch = 1.15f;

    private Tween? fade;

    private SoundSource Source => field ??= Get<SoundSource>()!;
    public MixerGroup? Group => Source.Group;

    public void Play(Sound? clip, bool looped, bool shouldChangePitch)
    {
        (Source.Sound, Source.Loops) = (clip, looped);
        if (shouldChangePitch) Source.Pitch = Chance.Between(LowestPitch, HighestPitch);
        Source.Play();
    }

    public void FadeIn(float seconds)
    {
        Source.Volume = 0;
        FadeTo(1, seconds);
    }

    /// <summary>Fades the sound out and then ends the source.</summary>
    public void FadeOut(float seconds)
    {
        FadeTo(0, seconds);
        if (fade is { } running) running.WhenCompleted(Kill);
        else Kill();
    }

    public void FadeTo(float volume, float seconds)
    {
        fade?.Kill();
        fade = null;
        if (seconds <= 0) Source.Volume = volume;
        else fade = Tween.To(() => Source.Volume, value => Source.Volume = value, volume, seconds).On(this);
    }

    public void Pause() => Source.Pause();
    public void Resume() => Source.Resume();
    public void Kill() => Object.Destroy();

    protected override void EachFrame()
    {
        if (!Source.IsPlaying && !Source.Loops) Kill();
    }
}
