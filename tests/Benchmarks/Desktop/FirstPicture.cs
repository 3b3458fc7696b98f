using System.Diagnostics;
using Engine.Machine;

namespace Benchmarks.Desktop;

/// <summary>
/// The time from the program's start to its first picture, against a start that only prints its options; and the same with
/// the script that first checks whether something must be built.
/// </summary>
internal sealed class FirstPicture : IBenchmark
{
    public void Run()
    {
        var data = Directory.CreateTempSubdirectory("companion-");
        try
        {
            var program = Path.Combine(AppContext.BaseDirectory, "Desktop");
            string[] options = ["--offscreen", "--log", "info", "--data", data.FullName];
            var whole = Measure.Milliseconds(() => RunUntil(Window.FirstPicture, program, options));
            var bare = Measure.Milliseconds(() => RunUntil("./run", program, "--help"));
            var script = Path.Combine(AppContext.BaseDirectory, "../../../../run");
            var scripted = Measure.Milliseconds(() => RunUntil(Window.FirstPicture, script, options));
            Limits.Check(scripted <= 1200,
                $"  first picture after {whole / 1000:0.00} s, {bare / 1000:0.00} for a start without engine and window; " +
                    $"{scripted / 1000:0.00} s with ./run on an unchanged tree (1.2 wanted at most)");
        }
        finally { data.Delete(recursive: true); }
    }

    private static void RunUntil(string line, string file, params string[] options)
    {
        var start = new ProcessStartInfo(file, options) { RedirectStandardOutput = true };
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
