using System.Collections;
using System.Runtime;
using App;
using App.AccountService;
using App.Data;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using ServiceSdk.Windows;

namespace Benchmarks.App;

/// <summary>
/// A child's first way through the app, from the loading bar to a level and its recap: how late frames are while each screen
/// opens for the first time, and how much of the latest frame the main thread has spent on compiling and on collecting
/// memory.
/// </summary>
internal sealed class FirstOpenings : IBenchmark
{
    private const string Back = "back";

    private static readonly string[] way =
    [
        "Intro/Start", "SkuConstructionSiteTemplate(Clone)", Back,
        "MainNavigationBar/Card/Play", "GnarlokButton", Back,
        "MainNavigationBar/Card/Community", "WeeklyChallenge", Back,
        "TovanBar/ConnectionPrompt", Back,
    ];

    private readonly List<Opening> openings = [];
    private Opening? running;
    private (double Now, double Work, double Compiling, double Collecting) last;

    public void Run()
    {
        WholeProgram.Play(new(), program =>
        {
            Loop.Every(Phase.Input, Count);
            NavigationEventBus.OnScreenChanging.Subscribe(static _ => GetAcquainted());
            return Go(program.Toys.Pelto);
        });
        foreach (var one in openings)
            Console.WriteLine(
                $"  {one.Name,-36} {one.Late,3} of {one.Frames,3} frames late, the latest by {one.Latest.Late,5:0.0} ms: " +
                    $"{one.Latest.Work:0} ms of work, {one.Latest.Compiling:0} of it compiling, {one.Latest.Collecting:0} collecting");
        var share = (double)openings.Sum(one => one.Late) / openings.Sum(one => one.Frames);
        Limits.Check(share <= 0.01, $"  {share:P1} late (at most 1 %)");
    }

    private static void GetAcquainted()
    {
        var (gate, onboarding) = (Services.Current!.Get<IUIManagerFacade>(), Services.Current.Get<UserOnboardingManager>());
        if (gate.GetStatus() == AgeGateStatus.Undecided)
            gate.OnClosedEvent(new()
            {
                Age = 8,
                BirthYear = Clock.UtcNow.Year - 8,
                AgeStatus = AgeGateStatus.Child,
                ResponseTimestamp = Clock.UtcNow,
            });
        if (!onboarding.HasSeenIntroVideo) onboarding.UpdateFirstTimeUserFlowToCompleted();
    }

    private void Count()
    {
        var before = last;
        last = (Clock.Running, MainThread.Seconds, JitInfo.GetCompilationTime(currentThread: true).TotalSeconds,
            GC.GetTotalPauseDuration().TotalSeconds);
        running?.Add((last.Now - before.Now - 1.0 / 60) * 1000, (last.Work - before.Work) * 1000,
            (last.Compiling - before.Compiling) * 1000, (last.Collecting - before.Collecting) * 1000);
    }

    private IEnumerator Go(Figure figure)
    {
        yield return Wait.Until(() => Scenes.IsLoaded("EntryScene"));
        Begin("loading bar");
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        var model = Services.Current!.Get<INavigationModel>();
        Begin("first screen");
        yield return Wait.While(model.IsInTransition);
        yield return Wait.RealSeconds(1);
        foreach (var name in way)
        {
            running = null;
            SceneObject? control = null;
            if (name != Back)
                yield return Wait.Until(() => (control = Find(name)) is { ActiveInScene: true }
                    && Canvases.At(Hand.Middle(control.Rect)) is { } hit && hit.Object.IsUnder(control));
            yield return Wait.RealSeconds(0.2);
            Begin(name);
            if (control is null) Hand.Hold(Key.Escape);
            else Hand.Press(Hand.Middle(control.Rect));
            yield return null;
            yield return null;
            if (control is null) Hand.LetGo(Key.Escape);
            else Hand.Release(Hand.Middle(control.Rect));
            yield return Wait.Until(model.IsInTransition);
            yield return Wait.While(model.IsInTransition);
            yield return Wait.RealSeconds(0.3); // elements that appear after the screen are measured with it
        }
        running = null;
        figure.SwitchOn();
        Services.Current.Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        yield return Wait.Until(() => Services.Current.Get<IFigureModelManager>().FigureModels.Count > 0);
        yield return Wait.RealSeconds(1);
        Begin("level");
        figure.StartLevel();
        for (var coins = 0; coins < 8; coins++)
        {
            yield return Wait.RealSeconds(0.5);
            figure.CollectCoin();
        }
        Begin("recap");
        figure.Finish();
        yield return Wait.Until(() => model.CurrentScreenType == UiScreenType.LevelPlayRecap && !model.IsInTransition());
        yield return Wait.RealSeconds(3);
        Loop.Quit();
    }

    private static SceneObject? Find(string name) =>
        Scenes.FindObject(name) ?? (name.Split('/', 2) is [var first, var rest] ? Scenes.FindObject(first)?.Child(rest) : null);

    private void Begin(string name) => openings.Add(running = new(name));

    private sealed class Opening(string name)
    {
        public readonly string Name = name;
        public int Frames, Late;
        public (double Late, double Work, double Compiling, double Collecting) Latest;

        public void Add(double late, double work, double compiling, double collecting)
        {
            Frames++;
            if (late > 1000 / 120.0) Late++;
            if (late > Latest.Late) Latest = (late, work, compiling, collecting);
        }
    }
}
