using System.Globalization;
using App;
using App.Audio;
using Engine.Injection;
using Engine.Media;
using Engine.Objects;

namespace Journeys.Walks;

// Each page has the music and the ambience that belong to it, and nothing else goes on sounding.
internal abstract partial class WalkTruth
{
    /// <summary>Seconds in which one sound has made room for another.</summary>
    private const double LongestFade = 3;

    /// <summary>Volumes between those of the moods: a page turns the music of the tab below it down, or off.</summary>
    private const float Off = 0.05f, Low = 0.25f, High = 0.9f;

    private void CheckSounds()
    {
        if (Journey.IsChangingScreen || Services.Current is null || Scenes.FindAny<AudioMixerContainer>() is not { } mixers) return;
        var (tabs, change) = (Walk.Get<AmbienceAndMusicAudio.Configs>(), Walk.Get<SceneTransitionAudio.Configs>());
        var playing = Scenes.FindAll<PointSound>().FindAll(static one => !one.IsAvailable);
        var (music, birds) = (Playing(tabs.MySetsMusic, tabs.MyCreationsMusic, tabs.InspirationMusic, tabs.IntroScreenMusic),
            Playing(tabs.MySetsAmbient));
        var (musicVolume, birdVolume) = (VolumeOf(MixerGroupType.Music, music), VolumeOf(MixerGroupType.Ambience, birds));
        var heard = string.Create(CultureInfo.InvariantCulture,
            $"music [{string.Join(", ", music)}] at {musicVolume:0.0}, {birds.Length} × birds at {birdVolume:0.0}");

        Deny(Playing(change.SceneTransitionAudioLoop).Length > 0, "the noise of a change goes on");
        Deny(music.Length > 1 || birds.Length > 1, "the same twice, or two at once");
        Deny(birdVolume > Off && Screen is UiScreenType.PlayCenter or UiScreenType.Community or UiScreenType.Intro,
            "birds away from the field");
        // The instructions, levels and videos have sounds of their own.
        Deny(!IsQuiet && Scenes.FindAll<SoundSource>().Exists(static one =>
            one is { IsPlaying: true, Loops: true } && one.Get<PointSound>() is null), "something else goes on");
        switch (Screen)
        {
            case UiScreenType.FieldUi:
                Deny(!music.Contains(tabs.MySetsMusic) || musicVolume < High, "not its music");
                Deny(birdVolume < High, "no birds");
                break;
            case UiScreenType.PlayCenter: Deny(!music.Contains(tabs.InspirationMusic) || musicVolume < High, "not its music"); break;
            case UiScreenType.Community: Deny(!music.Contains(tabs.MyCreationsMusic) || musicVolume < High, "not its music"); break;
            case UiScreenType.Intro: Deny(!music.Contains(tabs.IntroScreenMusic) || musicVolume < Low, "not its music"); break;
            case UiScreenType.AppStartPolicy: break;
            case UiScreenType.TakePhoto or UiScreenType.SaveCreation: // quiet after a level, else not
                Deny(musicVolume > High, "too loud");
                break;
            case var _ when IsQuiet: Deny(musicVolume > Off || birdVolume > Off, "not quiet"); break;
            default:
                Deny(musicVolume < Low, "no music");
                Deny(musicVolume > High, "too loud");
                break;
        }

        AudioConfig[] Playing(params AudioConfig[] sounds) =>
            [.. playing.SelectMany(one => sounds.Where(one.IsUsingConfig))];

        float VolumeOf(MixerGroupType group, AudioConfig[] sounds) => sounds.Length == 0 ? 0 : mixers.GetMixerGroup(group)!.Volume;

        void Deny(bool isWrong, string what) => Claim(isWrong, $"Heard on {Screen}: {what}", LongestFade, heard);
    }

    private static bool IsQuiet => Screen is UiScreenType.LevelPlayScreen or UiScreenType.LevelPlayRecap or UiScreenType.VideoContent
        or UiScreenType.DevicePairing or UiScreenType.Zorv or UiScreenType.ZorvPreLoadingScreen;
}
