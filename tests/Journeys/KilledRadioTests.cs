using System.Diagnostics;
using App;
using App.Data;
using App.Toys;
using App.UI.Navigation;
using Engine;
using Engine.Injection;
using Engine.Input;
using Engine.Storage;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>
/// A figure that is reached through the machine's own Bluetooth, by programs that are killed. The figure and the Bluetooth service live on
/// in the test's own process, as they do in a child's hand.
/// </summary>
public sealed class KilledRadioTests
{
    private const string HomeVariable = "COMPANION_TEST_HOME", BusVariable = "COMPANION_TEST_BUS";

    /// <summary>The seconds after which a program ends by itself that nobody has killed.</summary>
    private const double Patience = 150;

    /// <summary>Takes two minutes by the machine's clock. Run it with -explicit only -method.</summary>
    [Fact(Explicit = true)]
    public void A_figure_is_played_with_updated_and_played_with_again_although_the_program_is_killed_in_between()
    {
        var home = Directory.CreateTempSubdirectory("companion-radio-").FullName;
        try { Play(home); }
        finally { Directory.Delete(home, recursive: true); }
    }

    private static void Play(string home)
    {
        using var run = EngineRun.Start();
        using var bus = new PrivateBus();
        Folders.User = Path.Combine(home, "toys");
        using var toys = new ToyBox();
        using var air = new BluetoothStandIn(bus, toys.Pelto);
        var pelto = toys.Pelto;
        var evening = PlayAndUpdate();
        evening.ContinueWith(static _ => Loop.Quit(), TaskScheduler.Default);
        run.Play();
        evening.GetAwaiter().GetResult();

        async Task PlayAndUpdate()
        {
            pelto.SwitchOn();
            using (var first = new Victim(home, bus))
            {
                await first.Until("connected, 0 coins");
                await CollectThreeCoins();
                await first.Until("connected, 3 coins");
            }
            Assert.True(pelto.IsConnected); // the service does not care whether the program still runs

            pelto.Firmware = new(5, 1, 0, 0);
            using var second = new Victim(home, bus);
            await second.Until(nameof(UiScreenType.DeviceFlashFinish));
            Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
            await second.Until("connected, 3 coins");
            await CollectThreeCoins();
            await second.Until("connected, 6 coins");
        }

        async Task CollectThreeCoins()
        {
            pelto.StartLevel();
            await Frames.Delay(1);
            pelto.CollectCoins(Figure.CoinTag, 3);
            await Frames.Delay(1);
            pelto.Finish();
        }
    }

    /// <summary>
    /// The program in a process of its own: connects whatever figure it finds, updates it if it is asked to, and prints what it comes to.
    /// </summary>
    [Fact(Explicit = true)]
    public void Connect_update_and_play_until_killed()
    {
        if (Environment.GetEnvironmentVariable(HomeVariable) is not { } home) return;
        using var journey = new Journey(data: home, radioBus: Environment.GetEnvironmentVariable(BusVariable));
        using var pace = Loop.Every(Phase.Routines, static async () =>
        {
            // The figure lives by the machine's clock, which the hand-driven clock of the journey has to follow.
            using var work = RealWork.Begin();
            await Task.Delay(TimeSpan.FromSeconds(HandClock.FrameTime)).ConfigureAwait(false);
        });
        journey.Tap("Intro/Start");
        for (var (last, printed) = ("", ""); Clock.Now < Patience;)
        {
            HandClock.Advance(HandClock.FrameTime);
            var screen = Get<INavigationController>().CurrentScreenType;
            var now = screen != UiScreenType.FieldUi ? $"{screen}"
                : Get<IFigureModelManager>().IsFigureConnected ? $"connected, {Get<IDataManager>().GetTotalCoinCount()} coins"
                : "alone";
            if (now != printed) Console.WriteLine(printed = now);
            if (now == last || Journey.IsChangingScreen) continue;
            last = now;
            switch (screen)
            {
                case UiScreenType.FieldUi when now == "alone": journey.Tap("TovanBar/ConnectionPrompt"); break;
                case UiScreenType.DeviceRoster:
                    var cards = journey.Find("DeviceRoster/Right/Cards/Content");
                    journey.WaitFor("the figure's card", () => cards.Children.Count > 0 && Pointers.On);
                    HandClock.Advance(1); // until the card has slid in
                    Hand.Tap(cards.Children[0].Rect);
                    break;
                case UiScreenType.DeviceFlashBegin: journey.Tap("StartUpdate"); break;
                case UiScreenType.DeviceFlashFinish: journey.Tap("Done"); break;
                case UiScreenType.LevelPlayRecap: journey.Tap("Next"); break;
                case UiScreenType.SaveCreation: journey.Tap("SaveCreation/Save"); break;
            }
        }
    }

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    /// <summary>The child process; it is killed at its end.</summary>
    private sealed class Victim : IDisposable
    {
        private readonly Process process;
        private readonly List<string> seen = [];

        public Victim(string home, PrivateBus bus) => process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!,
            ["-explicit", "only", "-method", $"{typeof(KilledRadioTests)}.{nameof(Connect_update_and_play_until_killed)}"])
        {
            RedirectStandardOutput = true,
            Environment = { [HomeVariable] = home, [BusVariable] = bus.Address },
        })!;

        public async Task Until(string line)
        {
            while (await process.StandardOutput.ReadLineAsync() is { } next)
            {
                seen.Add(next);
                if (next == line) return;
            }
            Assert.Fail($"\"{line}\" did not come, but:\n{string.Join('\n', seen)}");
        }

        public void Dispose()
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
    }
}
