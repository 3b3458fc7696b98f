using System.Numerics;
using Engine.Injection;
using Engine.Objects;
using Foundation.Logging;

namespace App.Audio;

/// <summary>Plays each sound with a free audio source, and creates another source if all are in use.</summary>
[Template]
public sealed class AudioView : Component, IAudioView
{
    private readonly IMoskLogger logger = new MoskLogger<AudioView>();
    private readonly List<PointSound> pointSounds = [];
    private AudioMixerContainer audioMixerContainer = null!;

    [field: Designed] public int InitialPoolSize { get; set; } = 20;

    public static AudioView Make()
    {
        var made = new SceneObject("Audio");
        made.Add<AudioMixerContainer>();
        return made.Add<AudioView>();
    }

    public void Play(AudioConfig audioConfig)
    {
        if (audioConfig.ShouldPlayAudio) FreePointSound().Play(audioConfig, audioMixerContainer);
        MoveMixer(audioConfig);
    }

    public void Play(Vector3 position, AudioConfig audioConfig)
    {
        if (audioConfig.ShouldPlayAudio) FreePointSound().Play(position, audioConfig, audioMixerContainer);
        MoveMixer(audioConfig);
    }

    public void Play(SnapshotConfig snapshotConfig) =>
        audioMixerContainer.TransitionToSnapshot(snapshotConfig.SnapshotName, snapshotConfig.TransitionTime, snapshotConfig.MixerGroupType);

    public bool IsFading(MixerGroupType group) => audioMixerContainer.IsMoving(group);

    public void Stop(AudioConfig audioConfig)
    {
        foreach (var sound in pointSounds)
            if (sound.IsUsingConfig(audioConfig) && !sound.IsAvailable) sound.Stop();
    }

    protected override void Created()
    {
        audioMixerContainer = Get<AudioMixerContainer>()!;
        while (pointSounds.Count < InitialPoolSize) AddPointSound();
    }

    private void MoveMixer(AudioConfig config)
    {
        if (config.ShouldPlayAudioSnapshotTransition)
            audioMixerContainer.TransitionToSnapshot(config.SnapshotName, config.SnapshotTransitionTime, config.MixerGroupType);
    }

    private PointSound FreePointSound()
    {
        foreach (var sound in pointSounds)
            if (sound.IsAvailable) return sound;
        logger.Warning($"Creating new point sound: {pointSounds.Count}");
        return AddPointSound();
    }

    private PointSound AddPointSound()
    {
        var sound = new SceneObject($"PointSound {pointSounds.Count:00}", Object).Add<PointSound>();
        pointSounds.Add(sound);
        return sound;
    }
}

internal sealed class AudioInstaller : Installer
{
    public override void InstallBindings() => Bind<AudioView>().ToSelfAndInterfaces().FromTemplate().AtOnce();
}
