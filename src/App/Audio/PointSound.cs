using System.Numerics;
using Engine.Media;
using Engine.Objects;

namespace App.Audio;

/// <summary>Plays one sound at a time.</summary>
public sealed class PointSound : Component
{
    private const float ShortestDelay = 0.0001f;

    private SoundSource source = null!;
    private AudioConfig? config;

    public bool IsAvailable => !source.IsPlaying;

    public bool IsUsingConfig(AudioConfig audioConfig) => config == audioConfig;

    public void Play(AudioConfig audioConfig, AudioMixerContainer container)
    {
        config = audioConfig;
        source.Sound = audioConfig.AudioClip;
        source.Pitch = audioConfig.Pitch.Random;
        source.Volume = audioConfig.Volume.Random;
        source.Loops = audioConfig.Loop;
        source.Group = container.GetMixerGroup(audioConfig.MixerGroupType);
        source.Play(after: audioConfig.Delay < ShortestDelay ? 0 : audioConfig.Delay);
    }

    public void Play(Vector3 position, AudioConfig audioConfig, AudioMixerContainer container)
    {
        Place.Position = position;
        Play(audioConfig, container);
    }

    public void Stop()
    {
        source.Stop();
        config = null;
    }

    protected override void Created() => source = Object.Add<SoundSource>();
}
