using System.Buffers.Binary;
using NVorbis;

namespace Engine.Media;

internal static class VorbisFile
{
    private const int FirstPacket = 28, PageHead = 27, IsLastPage = 4;

    public static Sound? Read(byte[] file, string name)
    {
        if (file.Length < FirstPacket + 30 || !file.AsSpan(FirstPacket).StartsWith("\u0001vorbis"u8)) return null;
        var (channels, rate) = (file[FirstPacket + 11], BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(FirstPacket + 12)));
        var lastPage = file.AsSpan(0, file.Length - 14).LastIndexOf("OggS"u8);
        if (!IsEnd(file.AsSpan(lastPage))) EngineLog.Warning($"The sound {name} is cut off.");
        // The length stated in the file. The decoder may return a few samples more, which would make a loop stumble.
        var frames = BinaryPrimitives.ReadInt64LittleEndian(file.AsSpan(lastPage + 6));
        if (channels is < 1 or > 2 || rate < 1 || frames is < 1 or > Sound.MostFrames) return null;
        return new(name, (int)frames, channels, rate, track => Unpack(file, channels, track));
    }

    /// <summary>Whether this is the sound's last page, and complete. Its length is the sum of the numbers after its head.</summary>
    private static bool IsEnd(ReadOnlySpan<byte> page)
    {
        if ((page[5] & IsLastPage) == 0 || page.Length < PageHead || page.Length < PageHead + page[PageHead - 1]) return false;
        var length = PageHead + page[PageHead - 1];
        foreach (var part in page[PageHead..length]) length += part;
        return page.Length >= length;
    }

    private static void Unpack(byte[] file, int channels, SoundTrack track)
    {
        using var reader = new VorbisReader(new MemoryStream(file, writable: false));
        var samples = track.Samples;
        var (buffer, done) = (new float[16384], 0);
        while (done < samples.Length && reader.ReadSamples(buffer, 0, Math.Min(buffer.Length, samples.Length - done)) is > 0 and var count)
        {
            for (var i = 0; i < count; i++) samples[done + i] = (short)(Math.Clamp(buffer[i], -1, 1) * short.MaxValue);
            done += count;
            track.Ready = done / channels;
        }
    }
}
