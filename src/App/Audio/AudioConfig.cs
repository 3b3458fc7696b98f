using App.Utility;
using Engine.Maths;
using Engine.Media;
using Foundation.Logging;

namespace App.Audio;

/// <summary>Each but the first has a mixer of its own.</summary>
public enum MixerGroupType { None = -1, UI, Ambience, Music, Transition }

/// <summary>How loud a group of sounds becomes, and in how many seconds.</summary>
public sealed record SnapshotConfig(MixerGroupType MixerGroupType = MixerGroupType.None, string SnapshotName = "", float TransitionTime = 1);

/// <summary>A sound as designers set it: one of several clips each time. Everybody who plays it goes through one sequence.</summary>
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

    /// <summary>If it has a name, its mixer moves there whenever the sound begins.</summary>
    public string SnapshotName { get; init; } = "";

    public float SnapshotTransitionTime { get; init; } = 1;

    public bool ShouldPlayAudio => audioClips.Count > 0;
    public bool ShouldPlayAudioSnapshotTransition => SnapshotName.Length > 0;

    /// <summary>The next clip; each reading counts as one choice.</summary>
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
                SelectMode.RandomNoRepeat when previousClip >= 0 && audioClips.Count > 1 => (previousClip + 1 + Chance.Below(audioClips.Count - 1)) % audioClips.Count,
                SelectMode.Random or SelectMode.RandomNoRepeat => Chance.Below(audioClips.Count),
                _ => 0,
            };
            return audioClips[previousClip];
        }
    }

    public void ResetSequence() => previousClip = -1;

    public override string ToString() => name;
}
