namespace Engine.Media;

/// <summary>One sound that is being played. The main thread sets its properties, the sound thread mixes it.</summary>
internal sealed class Voice(Sound sound, bool loops)
{
    /// <summary>A start rises within a 200th of a second: a longer rise would take the force from a first beat.</summary>
    private const int RiseAtStart = 200;

    public volatile float Volume = 1, Pitch = 1;
    public volatile MixerGroup? Group;
    public volatile bool IsPaused, IsOver;
    private readonly SoundTrack track = sound.Track;
    private double at;
    private float? gainBefore;
    private volatile bool isEnding;

    public bool Loops => loops;

    /// <summary>The current position, in frames of the sound.</summary>
    public double At
    {
        get => Volatile.Read(ref at);
        set => Volatile.Write(ref at, value);
    }

    /// <summary>Ends the sound with the next buffer.</summary>
    public void End() => isEnding = true;

    /// <summary>Adds the next part of the sound to a buffer of two interleaved channels.</summary>
    public void Mix(Span<float> into, int rate)
    {
        if (IsOver) return;
        var (ends, fades) = (isEnding, isEnding || IsPaused);
        if (fades && gainBefore is null or 0)
        {
            IsOver = ends;
            return;
        }
        var samples = track.Samples;
        var (ready, channels, frames) = (track.Ready, sound.Channels, sound.Frames);
        if (ready == 0 && frames > 0) return; // it begins as soon as it is decoded
        var (place, step) = (At, (double)Pitch * sound.Rate / rate);
        // A change of volume is spread over the whole buffer: a sudden one would be heard as a click. So would a sudden end, and a sudden
        // start in the midst of a sound, which is where each loop starts.
        var target = fades ? 0 : Volume * (Group?.Gain ?? 1) / short.MaxValue;
        var gain = gainBefore ?? (loops || place > 0 ? 0 : target);
        var change = gainBefore is null ? Math.Min(rate / RiseAtStart * 2, into.Length) : into.Length;
        var gainStep = (target - gain) / (change / 2);
        gainBefore = target;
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
            if (Math.Max(frame, next) >= ready) break; // the rest has not been decoded yet
            var part = (float)(place - frame);
            var left = samples[frame * channels] * (1 - part) + samples[next * channels] * part;
            var right = channels == 1 ? left : samples[frame * 2 + 1] * (1 - part) + samples[next * 2 + 1] * part;
            if (i < change) gain += gainStep;
            into[i] += left * gain;
            into[i + 1] += right * gain;
            place += step;
        }
        At = place;
        IsOver |= ends;
        GC.KeepAlive(track);
    }
}
