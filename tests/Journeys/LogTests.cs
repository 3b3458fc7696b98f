using Desktop;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;

namespace Journeys;

public sealed class LogTests
{
    [Fact]
    public void A_start_with_logging_writes_a_file_and_keeps_the_previous_one()
    {
        var folder = Directory.CreateTempSubdirectory("companion-log-").FullName;
        try
        {
            var log = LogManager.GetLogger<LogTests>();
            string file = "";
            foreach (var day in new[] { "first", "second" })
            {
                using var program = ProgramRun.Start(new() { IsOffscreen = true, Data = folder, Log = LogLevel.INFO }, byHand: true)!;
                HandClock.Advance(0.1);
                Assert.Equal(LogLevel.INFO, LogManager.RootLevel);
                log.Info($"the {day} run");
                log.Debug("too mild");
                file = Path.Combine(Folders.Data, "companion.log");
            }
            Assert.Contains("the second run", File.ReadAllText(file));
            Assert.DoesNotContain("too mild", File.ReadAllText(file));
            Assert.Contains("the first run", File.ReadAllText(file.Replace(".log", "-previous.log")));
        }
        finally { Directory.Delete(folder, recursive: true); }
    }
}
