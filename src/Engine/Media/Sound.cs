using System.Runtime.InteropServices;

namespace Engine.Media;

/// <summary>
/// A sound, ready to be mixed. A packed one is unpacked beside the main thread while it already plays: all of them at the
/// start would take as much memory as everything else together, and hold up the first screens.
/// </summary>
public sealed class Sound : IMortal, IDisposable
{
    /// <summary>Half an hour of music; what is longer is no sound for this program.</summary>
    internal const int MostFrames = 48_000 * 60 * 30;

    /// <summary>In seconds. What lasts longer keeps its samples only while somebody plays it.</summary>
    private const int MostKept = 10;

    internal readonly int Channels, Rate, Frames;
    private readonly Action<SoundTrack>? unpack;
    private readonly WeakReference<SoundTrack?> lent = new(null);
    private SoundTrack? kept;

    public Sound(string name, short[] samples, int channels, int rate) : this(name, samples.Length / Math.Max(channels, 1), channels, rate, null) =>
        samples.CopyTo((kept = new(samples.Length) { Ready = Frames }).Samples);

    internal Sound(string name, int frames, int channels, int rate, Action<SoundTrack>? unpack)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(channels, 2);
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        (Name, Frames, Channels, Rate, this.unpack) = (name, frames, channels, rate, unpack);
    }

    public string Name { get; }
    public bool IsGone { get; private set; }

    /// <summary>In seconds.</summary>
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

    /// <summary>Reads a WAV, Ogg Vorbis or MPEG file; none if it is no sound.</summary>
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
            track.Ready = Frames; // a damaged rest is silence
        });
        return track;
    }
}

/// <summary>
/// A sound's samples; one or two channels, taking turns. Music has millions: they lie outside the collected memory, or a
/// collection would hold up the frame in which it begins.
/// </summary>
internal sealed unsafe class SoundTrack(int length)
{
    private readonly short* samples = (short*)NativeMemory.AllocZeroed((nuint)length, sizeof(short));

    /// <summary>So many frames are there.</summary>
    public volatile int Ready;

    ~SoundTrack() => NativeMemory.Free(samples);

    /// <summary>Only while somebody holds on to the track.</summary>
    public Span<short> Samples => new(samples, length);
}
