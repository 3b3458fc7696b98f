using System.Diagnostics;

namespace Engine.Media;

/// <summary>
/// The installed program that decodes videos and compressed sounds. Its input files may come from anywhere, so it may read only the given
/// file and no others that this one refers to.
/// </summary>
internal static class VideoProgram
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    /// <summary>Starts the program; null if it is not installed.</summary>
    public static Process? Start(string program, IEnumerable<string> arguments)
    {
        var start = new ProcessStartInfo(program, arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        try
        {
            var process = Process.Start(start);
            process?.ErrorDataReceived += static (_, _) => { }; // read, or the program would block on a full buffer
            process?.BeginErrorReadLine();
            return process;
        }
        catch (System.ComponentModel.Win32Exception) { return null; }
    }

    /// <summary>Decodes any sound; null if the file contains none.</summary>
    public static Sound? ReadSound(byte[] file, string name) => ReadSound("pipe:0", file, name, "0:a:0");

    /// <summary>Decodes one sound track of a video.</summary>
    public static Sound? ReadSound(string path, MediaTrack track) =>
        ReadSound("file:" + path, [], Path.GetFileName(path), $"0:{track.Index}");

    private static Sound? ReadSound(string input, byte[] piped, string name, string track)
    {
        using var process = Start("ffmpeg",
        [
            "-v", "quiet", "-protocol_whitelist", input[..4], "-i", input, "-map", track,
            "-t", $"{Sound.MostFrames / 48_000}", "-c:a", "pcm_s16le", "-f", "wav", "pipe:1",
        ]);
        if (process is null) return null;
        using var limit = new Timer(_ => Stop(process), null, patience, Timeout.InfiniteTimeSpan);
        var writing = Task.Run(() =>
        {
            try
            {
                process.StandardInput.BaseStream.Write(piped);
                process.StandardInput.Close();
            }
            catch (IOException) { } // the program has read enough and closed its input
        });
        var samples = new MemoryStream();
        process.StandardOutput.BaseStream.CopyTo(samples);
        writing.Wait();
        return WavFile.Read(samples.GetBuffer().AsSpan(0, (int)samples.Length), name);
    }

    public static void Stop(Process process)
    {
        try { process.Kill(); }
        catch (InvalidOperationException) { } // the program has already ended by itself
    }
}
