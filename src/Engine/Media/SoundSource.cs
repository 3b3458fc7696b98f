using Engine.Objects;
using Engine.Time;

namespace Engine.Media;

/// <summary>
/// Plays sounds. Its state follows the program's clock, whether there is a loudspeaker or not; the position of its object has no effect.
/// </summary>
public sealed class SoundSource : Component
{
    private enum State { Stopped, Playing, Paused }

    [Designed] private Sound? sound;
    [Designed] private MixerGroup? group;
    [Designed] private float volume = 1, pitch = 1;
    [Designed] private bool loops;

    private readonly List<(Voice Voice, double Until)> extras = [];
    private State state;
    private Voice? voice;
    private double delay, time;

    /// <summary>The sound to play. Setting another one stops the present one.</summary>
    public Sound? Sound
    {
        get => sound;
        set
        {
            if (sound == value) return;
            Stop();
            sound = value;
        }
    }

    public MixerGroup? Group { get => group; set => Set(ref group, value); }
    public float Volume { get => volume; set => Set(ref volume, Math.Clamp(value, 0, 1)); }

    /// <summary>The playback speed, which also changes the pitch.</summary>
    public float Pitch { get => pitch; set => Set(ref pitch, float.IsFinite(value) ? Math.Max(value, 0) : 0); }

    /// <summary>Whether the sound loops; a change takes effect at the next start.</summary>
    public bool Loops { get => loops; set => loops = value; }

    [field: Designed] public bool PlaysWhenEnabled { get; set; }

    /// <summary>True from the call that starts the sound, including its delay, until the sound ends; false while it is paused.</summary>
    public bool IsPlaying => state == State.Playing;

    /// <summary>The position within the sound, in seconds.</summary>
    public double Time
    {
        get => time;
        set
        {
            time = Math.Clamp(value, 0, sound?.Length ?? 0);
            if (voice is not null) voice.At = time * sound!.Rate;
        }
    }

    /// <summary>Plays the sound from the beginning, after an optional delay in seconds.</summary>
    public void Play(double after = 0)
    {
        Stop();
        if (sound is null || !IsActiveAndOn) return;
        (state, delay) = (State.Playing, after);
        if (after <= 0) Sounds();
    }

    /// <summary>Plays another sound once, on top of everything else. It is cut short only if this source is destroyed.</summary>
    public void PlayOnce(Sound? extra, float loudness = 1)
    {
        if (extra is null || !IsActiveAndOn) return;
        var one = new Voice(extra, loops: false) { Volume = volume * loudness, Pitch = pitch, Group = group };
        extras.Add((one, Clock.RealNow + extra.Length / Math.Max(pitch, 0.01)));
        Speaker.Add(one);
    }

    public void Pause()
    {
        if (state != State.Playing) return;
        state = State.Paused;
        if (voice is not null) voice.IsPaused = true;
    }

    public void Resume()
    {
        if (state != State.Paused) return;
        state = State.Playing;
        if (voice is not null) voice.IsPaused = false;
    }

    public void Stop()
    {
        if (voice is not null) Speaker.Remove(voice);
        voice = null;
        state = State.Stopped;
        delay = 0;
        time = 0;
    }

    protected override void Enabled()
    {
        if (PlaysWhenEnabled) Play();
    }

    protected override void Disabled()
    {
        Stop();
        foreach (var (one, _) in extras) Speaker.Remove(one);
        extras.Clear();
    }

    protected override void EachFrame()
    {
        for (var i = extras.Count - 1; i >= 0; i--)
        {
            if (Clock.RealNow < extras[i].Until) continue;
            Speaker.LetEnd(extras[i].Voice);
            extras.RemoveAt(i);
        }
        if (state != State.Playing) return;
        var passed = (double)Clock.RealDelta;
        if (voice is null)
        {
            delay -= passed;
            if (delay > 0) return;
            passed = -delay;
            Sounds();
        }
        time += passed * pitch;
        if (time < sound!.Length) return;
        if (loops && sound.Length > 0)
        {
            time %= sound.Length;
            return;
        }
        Speaker.LetEnd(voice!);
        voice = null;
        Stop();
    }

    private void Sounds()
    {
        voice = new(sound!, loops) { Volume = volume, Pitch = pitch, Group = group };
        Speaker.Add(voice);
    }

    protected override void SettingChanged()
    {
        if (voice is not null) (voice.Volume, voice.Pitch, voice.Group) = (volume, pitch, group);
    }
}
