using System.Runtime.CompilerServices;
using Engine.Content;
using Engine.Media;

namespace App.Audio;

/// <summary>Finds the recorded sounds. They are called like the entry that holds them, with "-1", "-2" … if it has several.</summary>
internal static class SoundKit
{
    public static AudioConfig Effect([CallerMemberName] string name = "") => new(name, Clips(name)) { MixerGroupType = MixerGroupType.UI };

    public static AudioConfig Steps([CallerMemberName] string name = "") =>
        new(name, Clips(name)) { MixerGroupType = MixerGroupType.UI, Mode = AudioConfig.SelectMode.Sequential };

    /// <summary>Plays on until it is stopped. What played before it has left its mixer off, so it turns it up again.</summary>
    public static AudioConfig Loop(MixerGroupType type, float fadeIn, [CallerMemberName] string name = "") =>
        new(name, Clips(name)) { MixerGroupType = type, Loop = true, SnapshotName = "default", SnapshotTransitionTime = fadeIn };

    private static Sound[] Clips(string name) => Packaged.Load<Sound>($"sounds/{name}") is { } only ? [only]
        : [.. Enumerable.Range(1, 99).Select(number => Packaged.Load<Sound>($"sounds/{name}-{number}")).TakeWhile(clip => clip is not null)!];
}
