using System.Diagnostics;

namespace Journeys;

public sealed class RealRunTests
{
    /// <summary>Runs with the hand-driven clock draw only on demand; this one draws every frame, as in normal use.</summary>
    [Fact]
    public async Task The_program_runs_by_the_machines_clock_until_it_is_asked_to_end()
    {
        var folder = Directory.CreateTempSubdirectory("companion-run-").FullName;
        string[] options = ["--offscreen", "--data", Path.Combine(folder, "user"), "--services", Path.Combine(folder, "services"),
            "--log", "info"];
        var start = new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Desktop"), options)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        using var program = Process.Start(start)!;
        try
        {
            var errors = program.StandardError.ReadToEndAsync();
            while (program.StandardOutput.ReadLine() is { } line && !line.Contains("Changing Screen: Intro", StringComparison.Ordinal)) { }
            var rest = program.StandardOutput.ReadToEndAsync(); // the program would block if its output were not read
            Assert.False(program.WaitForExit(TimeSpan.FromSeconds(3)), "It ended by itself.");
            using (var ending = Process.Start("kill", ["-TERM", $"{program.Id}"])) ending.WaitForExit();
            Assert.True(program.WaitForExit(TimeSpan.FromSeconds(20)), "It does not end.");
            Assert.Equal((0, ""), (program.ExitCode, await errors));
            await rest;
        }
        finally
        {
            if (!program.HasExited) program.Kill();
            program.WaitForExit();
            Directory.Delete(folder, recursive: true);
        }
    }
}
