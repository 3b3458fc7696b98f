using System.Runtime.CompilerServices;
using Engine.Content;
using Engine.Media;

namespace App.Audio;

/// <summary>
/// Finds the recorded sounds. A file is named after the property that holds the sound, followed by "-1", "-2" … if there are
/// several clips.
/// </summary>
internal static class SoundKit
{
    public static AudioConfig Effect([CallerMemberName] string name = "") => new(name, Clips(name)) { MixerGroupType = MixerGroupType.UI };

    public static AudioConfig Steps([CallerMemberName] string name = "") =>
        new(name, Clips(name)) { MixerGroupType = MixerGroupType.UI, Mode = AudioConfig.SelectMode.Sequential };

    /// <summary>
    /// Creates a sound that plays until it is stopped. It turns its mixer up again, which the previous sound has left turned
    /// off.
    /// </summary>
    public static AudioConfig Loop(MixerGroupType type, float fadeIn, [CallerMemberName] string name = "") =>
        new(name, Clips(name)) { MixerGroupType = type, Loop = true, SnapshotName = "default", SnapshotTransitionTime = fadeIn };

    /// <summary>Reads the sound of that name, or all that have it with a number.</summary>
    private static Sound[] Clips(string name)
    {
        var count = Enumerable.Range(1, 99).LastOrDefault(number => Packaged.Named($"{name}-{number}").Count > 0);
        return [.. Enumerable.Range(1, count).Select(number => $"{name}-{number}").DefaultIfEmpty(name)
            .Select(static one => Packaged.Load<Sound>("sounds/" + one)).OfType<Sound>()];
    }
}
