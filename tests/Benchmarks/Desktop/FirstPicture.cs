using System.Diagnostics;
using Engine.Devices;

namespace Benchmarks.Desktop;

/// <summary>From the program's start to its first picture, against a start that only prints its options.</summary>
internal sealed class FirstPicture : IBenchmark
{
    public void Run()
    {
        var data = Directory.CreateTempSubdirectory("companion-");
        try
        {
            var whole = Measure.Milliseconds(() => RunUntil(Window.FirstPicture, "--offscreen", "--log", "info", "--data", data.FullName));
            var bare = Measure.Milliseconds(() => RunUntil("./run", "--help"));
            Console.WriteLine($"  first picture after {whole / 1000:0.00} s (about 1.5 wanted), {bare / 1000:0.00} for a start without engine and window");
        }
        finally { data.Delete(recursive: true); }
    }

    private static void RunUntil(string line, params string[] options)
    {
        var start = new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Desktop"), options) { RedirectStandardOutput = true };
        using var program = Process.Start(start)!;
        while (program.StandardOutput.ReadLine() is { } said)
        {
            if (!said.Contains(line, StringComparison.Ordinal)) continue;
            program.Kill();
            program.WaitForExit();
            return;
        }
        throw new InvalidOperationException($"The program ended without saying \"{line}\".");
    }
}
