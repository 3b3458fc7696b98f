using Engine.Maths;
using Engine.Media;
using Foundation.Logging;

namespace App.Audio;

/// <summary>A sound as designers set it: one of several clips each time. Everybody who plays it goes through one sequence.</summary>
public sealed class AudioConfig(string name, params IReadOnlyList<Sound> audioClips)
{
    public enum SelectMode { Random, RandomNoRepeat, Sequential }

    private readonly IMoskLogger logger = new MoskLogger<AudioConfig>();
    private int previousClip = -1;

    public SelectMode Mode { get; init; }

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
