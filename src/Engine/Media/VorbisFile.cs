using NVorbis;

namespace Engine.Media;

internal static class VorbisFile
{
    public static Sound? Read(byte[] file, string name)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file, writable: false));
            if (reader.Channels is < 1 or > 2) return null;
            var samples = new List<short>((int)Math.Clamp(reader.TotalSamples, 0, Sound.MostFrames) * reader.Channels);
            var buffer = new float[16384];
            while (samples.Count < (long)Sound.MostFrames * reader.Channels && reader.ReadSamples(buffer, 0, buffer.Length) is > 0 and var count)
                foreach (var value in buffer.AsSpan(0, count)) samples.Add((short)(Math.Clamp(value, -1, 1) * short.MaxValue));
            return new(name, [.. samples], reader.Channels, reader.SampleRate);
        }
        catch (Exception error) when (error is InvalidDataException or ArgumentException or InvalidOperationException) { return null; }
    }
}
