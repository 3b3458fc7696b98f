using App.Utility;
using Engine.Maths;
using Engine.Media;
using Foundation.Logging;

namespace App.Audio;

/// <summary>The groups of sounds. Each group except <see cref="None"/> has its own mixer.</summary>
public enum MixerGroupType { None = -1, UI, Ambience, Music, Transition }

/// <summary>The target snapshot of a group's mixer and the seconds in which it is reached.</summary>
public sealed record SnapshotConfig(MixerGroupType MixerGroupType = MixerGroupType.None, string SnapshotName = "",
    float TransitionTime = 1);

/// <summary>A sound as configured by designers: each playback uses one of several clips. All callers share one sequence of clips.</summary>
public sealed class AudioConfig(string name, params IReadOnlyList<Sound> audioClips)
{
    public enum SelectMode { Random, RandomNoRepeat, Sequential }

    private readonly IMoskLogger logger = new MoskLogger<AudioConfig>();
    private int previousClip = -1;

    public SelectMode Mode { get; init; }
    public MixerGroupType MixerGroupType { get; init; } = MixerGroupType.None;
    public bool Loop { get; init; }

    /// <summary>In seconds.</summary>
    public float Delay { get; init; }

    public MinMaxFloat Volume { get; init; } = new(1, 1);
    public MinMaxFloat Pitch { get; init; } = new(1, 1);

    /// <summary>The snapshot to which the mixer changes whenever the sound begins; none if empty.</summary>
    public string SnapshotName { get; init; } = "";

    public float SnapshotTransitionTime { get; init; } = 1;

    public bool ShouldPlayAudio => audioClips.Count > 0;
    public bool ShouldPlayAudioSnapshotTransition => SnapshotName.Length > 0;

    /// <summary>The next clip. Each read access advances the sequence.</summary>
    public Sound? AudioClip
    {
        get
        {
            if (audioClips.Count == 0)
            {
                logger.Error($"No assigned audio clips to the {name} audio config!");
                return null;
            }
            previousClip = Mode switch
            {
                SelectMode.Sequential => (previousClip + 1) % audioClips.Count,
                SelectMode.RandomNoRepeat when previousClip >= 0 && audioClips.Count > 1 =>
                    (previousClip + 1 + Chance.Below(audioClips.Count - 1)) % audioClips.Count,
                SelectMode.Random or SelectMode.RandomNoRepeat => Chance.Below(audioClips.Count),
                _ => 0,
            };
            return audioClips[previousClip];
        }
    }

    public void ResetSequence() => previousClip = -1;

    public override string ToString() => name;
}
