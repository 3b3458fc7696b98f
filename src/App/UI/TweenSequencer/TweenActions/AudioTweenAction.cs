using App.Audio;
using Engine;
using Engine.Motion;

namespace App.UI.TweenSequencer.TweenActions;

/// <summary>Plays a sound. It lasts as long as one of the sound's clips, or for a given time.</summary>
public sealed class AudioTweenAction : ATweenAction
{
    /// <summary>Gives these actions access to the app's sounds, as no dependencies are injected into them.</summary>
    public sealed class TweenAudioView
    {

        static TweenAudioView() => StaticState.Cleared += static () => AudioView = null;
        public TweenAudioView(IAudioView audioView) => AudioView = audioView;

        public static IAudioView? AudioView { get; private set; }
    }

    public required AudioConfig Audio { get; set; }
    public float Delay { get; set; }
    public bool UseAudioDuration { get; set; } = true;
    public float ManualDuration { get; set; }

    public override Tween GetTween() => new Sequence()
        .AppendCall(() => TweenAudioView.AudioView?.Play(Audio))
        .AppendInterval(UseAudioDuration ? Audio.AudioClip?.Length ?? 0 : ManualDuration)
        .After(Delay);
}
