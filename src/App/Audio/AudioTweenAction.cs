using Engine.Motion;
using UiTools.TweenSequencer.TweenActions;

namespace App.Audio;

/// <summary>Plays a sound. It lasts as long as one of the sound's clips, or for a given time.</summary>
public sealed class AudioTweenAction : ATweenAction
{
    public required AudioConfig Audio { get; set; }
    public float Delay { get; set; }
    public bool UseAudioDuration { get; set; } = true;
    public float ManualDuration { get; set; }

    public override Tween GetTween() => new Sequence()
        .AppendCall(() => TweenAudioView.AudioView?.Play(Audio))
        .AppendInterval(UseAudioDuration ? Audio.AudioClip?.Length ?? 0 : ManualDuration)
        .After(Delay);
}
