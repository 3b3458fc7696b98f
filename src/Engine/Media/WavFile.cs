using System.Buffers.Binary;

namespace Engine.Media;

internal static class WavFile
{
    private const int Whole = 1, Floating = 3, Extended = 0xFFFE;

    public static Sound? Read(ReadOnlySpan<byte> file, string name)
    {
        if (file.Length < 12 || !file[8..12].SequenceEqual("WAVE"u8)) return null;
        int kind = 0, channels = 0, rate = 0, bits = 0;
        for (var rest = file[12..]; rest.Length >= 8;)
        {
            var size = (int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]), rest.Length - 8);
            var id = rest[..4];
            var body = rest.Slice(8, size);
            if (id.SequenceEqual("fmt "u8) && size >= 16)
            {
                kind = BinaryPrimitives.ReadUInt16LittleEndian(body);
                channels = BinaryPrimitives.ReadUInt16LittleEndian(body[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(body[4..]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(body[14..]);
                if (kind == Extended && size >= 26) kind = BinaryPrimitives.ReadUInt16LittleEndian(body[24..]);
            }
            else if (id.SequenceEqual("data"u8)) return Read(body, name, kind, channels, rate, bits);
            rest = rest[Math.Min(8 + size + (size & 1), rest.Length)..];
        }
        return null;
    }

    private static Sound? Read(ReadOnlySpan<byte> data, string name, int kind, int channels, int rate, int bits)
    {
        var width = bits / 8;
        if (channels is < 1 or > 8 || rate is < 1000 or > 384_000 || (kind, bits) is not ((Whole, 8 or 16 or 24 or 32) or (Floating, 32)))
            return null;
        // Of more than two channels, only the first two are kept: the front ones.
        var kept = Math.Min(channels, 2);
        var frames = Math.Min(data.Length / (width * channels), Sound.MostFrames);
        var samples = new short[frames * kept];
        for (var frame = 0; frame < frames; frame++)
            for (var channel = 0; channel < kept; channel++)
            {
                var at = data.Slice((frame * channels + channel) * width, width);
                samples[frame * kept + channel] = (kind, bits) switch
                {
                    (Floating, _) => (short)(Math.Clamp(BinaryPrimitives.ReadSingleLittleEndian(at), -1, 1) * short.MaxValue),
                    (_, 8) => (short)((at[0] - 128) << 8),
                    _ => BinaryPrimitives.ReadInt16LittleEndian(at[^2..]),
                };
            }
        return new(name, samples, kept, rate);
    }
}
