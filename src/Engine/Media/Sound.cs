namespace Engine.Media;

/// <summary>A sound in memory, ready to be mixed.</summary>
public sealed class Sound : IMortal, IDisposable
{
    /// <summary>Half an hour of music; what is longer is no sound for this program.</summary>
    internal const int MostFrames = 48_000 * 60 * 30;

    /// <summary>One or two channels, taking turns.</summary>
    internal readonly short[] Samples;
    internal readonly int Channels, Rate;

    public Sound(string name, short[] samples, int channels, int rate)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(channels, 2);
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        (Name, Samples, Channels, Rate) = (name, samples, channels, rate);
    }

    public string Name { get; }
    public bool IsGone { get; private set; }

    /// <summary>In seconds.</summary>
    public double Length => (double)Frames / Rate;

    internal int Frames => Samples.Length / Channels;

    /// <summary>Reads a WAV, Ogg Vorbis or MPEG file; none if it is no sound.</summary>
    public static Sound? FromFile(byte[] file, string name) => file switch
    {
        [(byte)'R', (byte)'I', (byte)'F', (byte)'F', ..] => WavFile.Read(file, name),
        [(byte)'O', (byte)'g', (byte)'g', (byte)'S', ..] => VorbisFile.Read(file, name),
        _ => VideoProgram.ReadSound(file, name),
    };

    public void Dispose() => IsGone = true;

    public override string ToString() => Name;
}
