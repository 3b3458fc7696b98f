using System.Numerics;

namespace App.Audio;

/// <summary>Plays the app's sounds.</summary>
public interface IAudioView
{
    void Play(AudioConfig audioConfig);

    /// <summary>Changes the volume of a group of sounds.</summary>
    void Play(SnapshotConfig snapshotConfig);

    /// <summary>Whether the volume of a group of sounds is still changing.</summary>
    bool IsFading(MixerGroupType group);

    void Play(Vector3 position, AudioConfig audioConfig);

    /// <summary>Stops all playbacks of the sound.</summary>
    void Stop(AudioConfig audioConfig);
}
