using System.Diagnostics;
using System.Runtime.CompilerServices;
using App.Data;
using App.Figures.Connecting;
using App.Toys;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using InstructionsPlatform.Experience.Testing;

namespace Journeys;

/// <summary>Sets are left and opened again: many times, and after the program was killed.</summary>
public sealed class ComingBackTests(ITestOutputHelper output)
{
    private const string HomeVariable = "BUILDER_HOME";
    private const int Visits = 50, First = 10;

    [Fact]
    public void Opening_a_set_fifty_times_leaks_no_objects_scenes_or_memory()
    {
        using var journey = new Journey();
        var seen = new List<(long Bytes, int Components, int Scenes)>();
        for (var visit = 0; visit < Visits; visit++)
        {
            BuildTests.Begin(journey, set: 81201, path: "Pond House");
            journey.Tap("TimelineView_CloseButtonId");
            BuildTests.WaitForField(journey);
            HandClock.Advance(1);
            if (visit % First != First - 1) continue;
            seen.Add((GC.GetTotalMemory(forceFullCollection: true), Scenes.FindAll<Component>(Inactive.Include).Count,
                Scenes.Loaded.Count));
            output.WriteLine(
                $"after {visit + 1} visits: {seen[^1].Bytes / 1e6:0.00} MB, {seen[^1].Components} components, {seen[^1].Scenes} scenes");
        }
        Assert.Single(seen.Select(static one => (one.Components, one.Scenes)).Distinct());
        Assert.InRange(seen[^1].Bytes - seen[0].Bytes, long.MinValue, 4_000_000);
    }

    [Fact]
    public void After_a_kill_a_set_opens_at_its_last_step()
    {
        var home = Directory.CreateTempSubdirectory("companion-killed-").FullName;
        try
        {
            foreach (var steps in (int[])[1, 6, 11])
            {
                var last = BuildUntilKilled(home, steps);
                using var journey = new Journey(data: home);
                var driver = TestingInterface.Open();
                BuildTests.Begin(journey);
                journey.WaitFor("the step", () => !driver.IsLoadingScreenActive());
                Assert.InRange(driver.GetCurrentStepIndex(), last, last + 1); // the next step may already have been saved
            }
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    /// <summary>The next level has as many coins as the one in which the program ended, and begins before the figure is connected.</summary>
    [Fact]
    public void The_coins_of_a_level_and_of_the_next_one_count_although_the_program_ended_in_between()
    {
        var home = Directory.CreateTempSubdirectory("companion-coins-").FullName;
        try
        {
            using (var journey = new Journey(data: home)) Collect(journey);
            using var later = new Journey(data: home);
            Collect(later);
            later.Toys.Pelto.CollectCoin();
            HandClock.Advance(1);
            later.Toys.Pelto.Finish();
            later.WaitFor("all coins are there", static () => Services.Current!.Get<IDataManager>().GetTotalCoinCount() == 11);
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    /// <summary>The figure has finished, or was lost, and the child has not answered the question about that.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_level_is_among_the_creations_although_the_program_ended_before_its_recap(bool isLost)
    {
        var home = Directory.CreateTempSubdirectory("companion-level-").FullName;
        try
        {
            using (var journey = new Journey(data: home))
            {
                Collect(journey);
                journey.Toys.Pelto.CollectCoins(Figure.CoinTag, 3); // those from before belong to no level that the app has shown
                HandClock.Advance(1);
                if (isLost) journey.Toys.Pelto.Vanish();
                else journey.Toys.Pelto.Finish();
                HandClock.Advance(2);
            }
            using var later = new Journey(data: home);
            later.Find("Intro/Start");
            var data = Services.Current!.Get<IDataManager>();
            Assert.Equal((3, 8), (data.GetUserCreations().Single().Value.CoinCount, data.GetTotalCoinCount()));
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    /// <summary>Connects a figure in the middle of a level in which it has collected five coins.</summary>
    private static void Collect(Journey journey)
    {
        journey.Tap("Intro/Start");
        BuildTests.WaitForField(journey);
        var pelto = journey.Toys.Pelto;
        pelto.SwitchOn();
        pelto.StartLevel();
        pelto.CollectCoins(Figure.CoinTag, 5);
        Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(journey);
        journey.WaitFor("Pelto is connected", static () => Services.Current!.Get<IFigureModelManager>().IsFigureConnected);
        HandClock.Advance(1);
    }

    /// <summary>Kills the building program after some steps and returns the last step that it printed.</summary>
    private static int BuildUntilKilled(string home, int steps)
    {
        var options = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        options.Environment[HomeVariable] = home;
        using var program = Process.Start(options)!;
        var last = -1;
        while (steps > 0 && program.StandardOutput.ReadLine() is { } line)
        {
            if (!line.StartsWith("step ", StringComparison.Ordinal)) continue;
            last = int.Parse(line[5..]);
            steps--;
        }
        program.Kill();
        var rest = program.StandardOutput.ReadToEnd().Split('\n').SkipLast(1)
            .LastOrDefault(static line => line.StartsWith("step ", StringComparison.Ordinal));
        program.WaitForExit();
        return rest is null ? last : int.Parse(rest[5..]);
    }

    /// <summary>The child process, which builds until it is killed.</summary>
    [ModuleInitializer]
    internal static void Build()
    {
        if (Environment.GetEnvironmentVariable(HomeVariable) is not { } home) return;
        using var journey = new Journey(data: home);
        var driver = TestingInterface.Open();
        BuildTests.Begin(journey);
        for (var step = driver.GetCurrentStepIndex(); ; step = step % 20 + 1)
        {
            driver.JumpToStep($"{step + 1}");
            Console.WriteLine($"step {step}");
            HandClock.Advance(0.1);
        }
    }
}
