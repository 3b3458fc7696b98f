namespace Engine.Media;

/// <summary>One sound on its way to the loudspeaker. The main thread sets its values, the sound thread mixes it.</summary>
internal sealed class Voice(Sound sound, bool loops)
{
    public volatile float Volume = 1, Pitch = 1;
    public volatile MixerGroup? Group;
    public volatile bool IsPaused, IsOver;
    private double at;

    /// <summary>Where it is, in frames of the sound.</summary>
    public double At
    {
        get => Volatile.Read(ref at);
        set => Volatile.Write(ref at, value);
    }

    /// <summary>Adds its next part to two channels that take turns.</summary>
    public void Mix(Span<float> into, int rate)
    {
        if (IsPaused || IsOver) return;
        var (samples, channels, frames) = (sound.Samples, sound.Channels, sound.Frames);
        var (place, step) = (At, (double)Pitch * sound.Rate / rate);
        var gain = Volume * (Group?.Gain ?? 1) / short.MaxValue;
        for (var i = 0; i < into.Length; i += 2)
        {
            if (place >= frames)
            {
                if (!loops || frames == 0)
                {
                    IsOver = true;
                    break;
                }
                place %= frames;
            }
            var frame = (int)place;
            var next = frame + 1 < frames ? frame + 1 : loops ? 0 : frame;
            var part = (float)(place - frame);
            var left = samples[frame * channels] * (1 - part) + samples[next * channels] * part;
            var right = channels == 1 ? left : samples[frame * 2 + 1] * (1 - part) + samples[next * 2 + 1] * part;
            into[i] += left * gain;
            into[i + 1] += right * gain;
            place += step;
        }
        At = place;
    }
}
