namespace App.Audio;

/// <summary>Plays the app's sounds.</summary>
public interface IAudioView
{
    void Play(AudioConfig audioConfig);
}
