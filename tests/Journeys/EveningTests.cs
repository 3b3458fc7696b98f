using System.Diagnostics;
using App;
using App.Data;
using App.Play;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Time;

namespace Journeys;

/// <summary>Each coin of an evening is counted once, whatever happens to the radio and to the program.</summary>
public sealed class EveningTests
{
    private const string FolderOfVictim = "COMPANION_TEST_PLAYS_UNTIL_KILLED_IN", EndOfVictim = "COMPANION_TEST_IS_KILLED_IN";

    /// <summary>The exit code of a process that was killed; one whose test has failed ends with another.</summary>
    private const int Killed = 128 + 9;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Every_coin_of_a_random_evening_is_counted_once(int seed)
    {
        using var journey = new Journey();
        var evening = new Evening(journey, seed);
        evening.Begin();
        while (evening.Rounds < 12) evening.PlayRound();
    }

    /// <summary>
    /// Simulates ten hours in some minutes. Run it with -explicit only -method
    /// Journeys.EveningTests.Ten_hours_of_play_need_no_more_memory
    /// </summary>
    [Fact(Explicit = true)]
    public void Ten_hours_of_play_need_no_more_memory()
    {
        const double hour = 3600;
        using var journey = new Journey();
        var evening = new Evening(journey, seed: 3);
        evening.Begin();
        var memory = new List<long>();
        for (var hours = 1; hours <= 10; hours++)
        {
            while (Clock.Now < hours * hour) evening.PlayRound();
            memory.Add(GC.GetTotalMemory(forceFullCollection: true) >> 20);
            Console.WriteLine(
                $"{hours} h, {evening.Rounds} rounds, {Evening.Coins} coins, {memory[^1]} MB, {Environment.WorkingSet >> 20} MB in all");
        }
        Assert.True(memory[^1] < memory[0] * 1.5 + 20, "It needs more and more memory.");
    }

    /// <summary>
    /// The figure has reported three coins earned while disconnected, and five in a level that was running or finished at
    /// the kill.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void No_coins_are_lost_when_the_program_is_killed(bool isLevelTold)
    {
        var folder = Directory.CreateTempSubdirectory("companion-killed-").FullName;
        try
        {
            var start = new ProcessStartInfo(Environment.ProcessPath!,
                ["-explicit", "only", "-method", $"{typeof(EveningTests)}.{nameof(Play_until_killed)}"])
            { RedirectStandardOutput = true, Environment = { [FolderOfVictim] = folder, [EndOfVictim] = isLevelTold ? "recap" : "level" } };
            using (var victim = Process.Start(start)!)
            {
                victim.WaitForExit();
                Assert.Equal(Killed, victim.ExitCode);
            }
            using var journey = new Journey(data: folder);
            var evening = new Evening(journey, seed: 1);
            evening.Begin();
            var waiting = isLevelTold ? 0 : 3; // the three coins wait for the end of a level
            Assert.Equal((8 - waiting, waiting, isLevelTold ? 1 : 0),
                (Evening.Coins, Services.Current!.Get<IGameController>().DisconnectedPlayCoins,
                    Services.Current!.Get<IDataManager>().GetUserCreationCount()));
            evening.PlayLevel(journey.Toys.Varno);
            Assert.Equal(8 + journey.Toys.Varno.Coins, Evening.Coins);
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    /// <summary>The child process of the test above.</summary>
    [Fact(Explicit = true)]
    public void Play_until_killed()
    {
        if (Environment.GetEnvironmentVariable(FolderOfVictim) is not { } folder) return;
        using var journey = new Journey(data: folder);
        var varno = journey.Toys.Varno;
        varno.SwitchOn();
        varno.StartLevel();
        varno.CollectCoins(FigureSimulator.Figures.Figure.CoinTag, 3);
        varno.Finish();
        HandClock.Advance(6);
        new Evening(journey, seed: 1).Begin();
        varno.StartLevel();
        HandClock.Advance(1);
        varno.CollectCoins(FigureSimulator.Figures.Figure.CoinTag, 5);
        HandClock.Advance(0.2);
        if (Environment.GetEnvironmentVariable(EndOfVictim) == "recap")
        {
            varno.Finish();
            journey.WaitFor("the recap",
                static () => Services.Current!.Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayRecap);
            HandClock.Advance(1);
        }
        Process.GetCurrentProcess().Kill();
    }
}
