using System.Numerics;

namespace App.Audio;

/// <summary>Plays the app's sounds.</summary>
public interface IAudioView
{
    void Play(AudioConfig audioConfig);

    /// <summary>Makes a group of sounds louder or softer.</summary>
    void Play(SnapshotConfig snapshotConfig);

    void Play(Vector3 position, AudioConfig audioConfig);

    /// <summary>Wherever it plays.</summary>
    void Stop(AudioConfig audioConfig);
}
