using Engine;

namespace App.Audio;

/// <summary>Gives animations access to the app's sounds, as no dependencies are injected into them.</summary>
public sealed class TweenAudioView
{
    static TweenAudioView() => StaticState.Cleared += static () => AudioView = null;
    public TweenAudioView(IAudioView audioView) => AudioView = audioView;

    public static IAudioView? AudioView { get; private set; }
}
