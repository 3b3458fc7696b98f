using System.Collections;
using Engine.Maths;
using Engine.Media;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace ModelToolkit.Utilities;

/// <summary>Short sounds for scenes and tools.</summary>
public static class AudioUtils
{
    private const float LowestPitch = 0.75f, HighestPitch = 1.15f;

    /// <summary>Plays over what is playing; with <paramref name="hasPitch"/> each time a little higher or lower.</summary>
    public static void PlayASound(SoundSource? source, Sound? clip, bool hasPitch = false)
    {
        if (!CanPlay(source, clip is not null)) return;
        source!.Pitch = hasPitch ? Chance.Between(LowestPitch, HighestPitch) : 1;
        source.PlayOnce(clip);
    }

    /// <summary>Plays any one of the sounds.</summary>
    public static void PlayASound(SoundSource? source, IReadOnlyList<Sound>? clips, bool hasPitch = false)
    {
        if (CanPlay(source, clips is { Count: > 0 })) PlayASound(source, Chance.OneOf(clips!), hasPitch);
    }

    /// <summary>Plays in place of what is playing.</summary>
    public static void PlaySound(SoundSource? source, Sound? clip)
    {
        if (!CanPlay(source, clip is not null)) return;
        source!.Stop();
        source.Sound = clip;
        source.Play();
    }

    /// <summary>Plays after some seconds, if the manager is still there and active.</summary>
    public static void PlayASoundDelayed(Component audioManager, SoundSource? source, Sound? clip, float delay)
    {
        if (!CanPlay(source, clip is not null)) return;
        source!.Pitch = 1;
        audioManager.Run(PlayOneShotDelayed(source, clip!, delay));
    }

    public static IEnumerator PlayOneShotDelayed(SoundSource source, Sound clip, float delay)
    {
        yield return Wait.Seconds(delay);
        source.PlayOnce(clip);
    }

    public static bool IsPlaying(SoundSource? source) => source is { IsPlaying: true };

    public static void StopSound(SoundSource? source)
    {
        if (IsPlaying(source)) source!.Stop();
    }

    public static void PauseSound(SoundSource? source)
    {
        if (IsPlaying(source)) source!.Pause();
    }

    public static void ResumeSound(SoundSource source) => source.Resume();

    private static bool CanPlay(SoundSource? source, bool hasClip)
    {
        if (source is not null && hasClip) return true;
        ZEKOLogger.LogDebug(ModelSDKLogCategories.AudioUtils, source is null ? "No Audio Source Given" : "No Audio Clip Given");
        return false;
    }
}
