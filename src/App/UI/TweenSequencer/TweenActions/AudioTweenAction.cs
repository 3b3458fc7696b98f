using App.Audio;
using Engine;
using Engine.Motion;

namespace App.UI.TweenSequencer.TweenActions;

/// <summary>Plays a sound and lasts as long as one of its clips, or for a time of its own.</summary>
public sealed class AudioTweenAction : ATweenAction
{
    /// <summary>Hands the app's sounds to these actions, which nobody injects.</summary>
    public sealed class TweenAudioView
    {

    static TweenAudioView() => EngineRun.Cleared += static () => AudioView = null;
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
