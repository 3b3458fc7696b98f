using System.Runtime.InteropServices;

namespace Engine.Media;

/// <summary>
/// A sound that can be mixed. A compressed one is decoded off the main thread while it is already playing: decoding all of them at the
/// start would use as much memory as the rest of the program, and delay the first screens.
/// </summary>
public sealed class Sound : IMortal, IDisposable
{
    /// <summary>The longest sound that is accepted: half an hour.</summary>
    internal const int MostFrames = 48_000 * 60 * 30;

    /// <summary>In seconds. The samples of longer sounds are kept only while they are played.</summary>
    private const int MostKept = 10;

    internal readonly int Channels, Rate, Frames;
    private readonly Action<SoundTrack>? unpack;
    private readonly WeakReference<SoundTrack?> lent = new(null);
    private SoundTrack? kept;

    public Sound(string name, short[] samples, int channels, int rate)
        : this(name, samples.Length / Math.Max(channels, 1), channels, rate, null) =>
        samples.CopyTo((kept = new(samples.Length) { Ready = Frames }).Samples);

    internal Sound(string name, int frames, int channels, int rate, Action<SoundTrack>? unpack)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(channels, 2);
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        Name = name;
        Frames = frames;
        Channels = channels;
        Rate = rate;
        this.unpack = unpack;
    }

    public string Name { get; }
    public bool IsGone { get; private set; }

    /// <summary>The length in seconds.</summary>
    public double Length => (double)Frames / Rate;

    internal SoundTrack Track
    {
        get
        {
            if (kept is not null) return kept;
            if (lent.TryGetTarget(out var track)) return track;
            track = Unpack();
            if (Length <= MostKept) kept = track;
            else lent.SetTarget(track);
            return track;
        }
    }

    /// <summary>Reads a WAV, Ogg Vorbis or MPEG file; null if it is not a sound.</summary>
    public static Sound? FromFile(byte[] file, string name) => file switch
    {
        [(byte)'R', (byte)'I', (byte)'F', (byte)'F', ..] => WavFile.Read(file, name),
        [(byte)'O', (byte)'g', (byte)'g', (byte)'S', ..] => VorbisFile.Read(file, name),
        _ => VideoProgram.ReadSound(file, name),
    };

    public void Dispose() => IsGone = true;

    public override string ToString() => Name;

    private SoundTrack Unpack()
    {
        var track = new SoundTrack(Frames * Channels);
        Task.Run(() =>
        {
            try { unpack!(track); }
            catch (Exception error) { EngineLog.Error(error, Name); }
            track.Samples[(track.Ready * Channels)..].Clear(); // the missing rest of a damaged file is silence
            track.Ready = Frames;
        });
        return track;
    }
}

/// <summary>
/// A sound's samples, with one or two interleaved channels. Music has millions of samples, so they are kept in unmanaged memory: a garbage
/// collection would delay the frame in which the music begins, and so would clearing it: what is not <see cref="Ready"/> is undefined.
/// </summary>
internal sealed unsafe class SoundTrack(int length)
{
    private readonly short* samples = (short*)NativeMemory.Alloc((nuint)length, sizeof(short));

    /// <summary>The number of frames that have been decoded so far.</summary>
    public volatile int Ready;

    ~SoundTrack() => NativeMemory.Free(samples);

    /// <summary>The samples. The span is valid only while the track itself is referenced.</summary>
    public Span<short> Samples => new(samples, length);
}
