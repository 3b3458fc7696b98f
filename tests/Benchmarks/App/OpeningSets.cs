using System.Collections;
using App;
using App.AccountService;
using App.Data;
using App.UI.Navigation;
using Engine.Graphics;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;
using ServiceSdk.Windows;

namespace Benchmarks.App;

/// <summary>
/// The time from the tap on "Build" to the first step, and from the tap on the cross back to the set's page, in the whole
/// program.
/// </summary>
internal sealed class OpeningSets : IBenchmark
{
    private const int Visits = 5;
    private const double LongestOpening = 1, LongestLeaving = 0.5;

    public void Run()
    {
        Measure("81202", "build");
        Measure("81501", "town");
    }

    private static void Measure(string set, string exercise)
    {
        // Without a graphics card, a set's shaders are made when it is opened for the first time ever. The system keeps them.
        Visit(set, exercise, times: 1);
        var (bricks, opening, leaving) = Visit(set, exercise, Visits);
        Limits.Check(opening[0] <= LongestOpening && Middle(opening) <= LongestOpening && Middle(leaving) <= LongestLeaving,
            $"  {bricks} bricks: the first step after {opening[0]:0.00} s, then {Middle(opening):0.00} (at most {LongestOpening:0.0}); " +
                $"back after {Middle(leaving):0.00} (at most {LongestLeaving:0.0})");
    }

    private static (int Bricks, List<double> Opening, List<double> Leaving) Visit(string set, string exercise, int times)
    {
        var bricks = 0;
        var (opening, leaving) = (new List<double>(), new List<double>());
        WholeProgram.Play(new() { Link = $"https://companion.example/go/371/{set}/build/{exercise}" }, _ =>
        {
            NavigationEventBus.OnScreenChanging.Subscribe(static _ => GetAcquainted());
            return Play();
        });
        return (bricks, opening, leaving);

        IEnumerator Play()
        {
            yield return Wait.Until(() => IsAt(UiScreenType.TrainingGroup));
            for (var visit = 0; visit < times; visit++)
            {
                yield return Wait.RealSeconds(2);
                var start = Clock.Running;
                yield return Tap(exercise);
                do yield return Wait.EndOfFrame; // the frame has been drawn by then
                while (Scenes.FindAny<TimelineViewPresentation>() is null || Scenes.FindAny<LoadingScreenPresentation>() is not null);
                Gpu.Gl.Finish();
                opening.Add(Clock.Running - start);
                bricks = Scenes.FindAll<SceneBrick>(Inactive.Include).Count;
                yield return Wait.RealSeconds(1);
                start = Clock.Running;
                yield return Tap("TimelineView_CloseButtonId");
                yield return Wait.Until(() => IsAt(UiScreenType.TrainingGroup));
                leaving.Add(Clock.Running - start);
            }
            Loop.Quit();
        }
    }

    private static bool IsAt(UiScreenType screen) =>
        Services.Current?.Find<INavigationController>()?.CurrentScreenType == screen
            && !Services.Current.Get<INavigationModel>().IsInTransition();

    /// <summary>Skips the question for the age and the first video.</summary>
    private static void GetAcquainted()
    {
        var gate = Services.Current!.Get<IUIManagerFacade>();
        if (gate.GetStatus() == AgeGateStatus.Undecided)
            gate.OnClosedEvent(new()
            {
                Age = 8,
                BirthYear = Clock.UtcNow.Year - 8,
                AgeStatus = AgeGateStatus.Child,
                ResponseTimestamp = Clock.UtcNow,
            });
        Services.Current.Get<UserOnboardingManager>().UpdateFirstTimeUserFlowToCompleted();
    }

    private static IEnumerator Tap(string name)
    {
        var pixel = Hand.Middle(Scenes.FindObject(name)!.Rect);
        Hand.Press(pixel);
        yield return null;
        Hand.Release(pixel);
    }

    private static double Middle(List<double> times) => times.Skip(1).Order().ElementAt((times.Count - 1) / 2);
}
