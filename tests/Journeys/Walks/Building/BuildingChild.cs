using App;
using App.Data;
using App.Field.Training;
using App.Play;
using App.Toys;
using App.UI.Navigation;
using Engine.Devices;
using Engine.Objects;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Steps;

namespace Journeys.Walks.Building;

/// <summary>
/// Builds at random. Afterwards it must reach the last step of its path and the confetti, and come back to a page that counts the path.
/// </summary>
internal sealed class BuildingChild(BuildingWalk walk, IReadOnlyList<string> setting) : WalkChild(walk)
{
    /// <summary>How many steps the obvious child presses through; it slides over those before.</summary>
    private const int LastSteps = 8;

    private readonly bool isBusy = setting.Contains("busy");
    private readonly Way[] ways = [.. setting.Where(static line => line.StartsWith("way ", StringComparison.Ordinal))
        .Select(static line => Way.All.First(way => way.Key == line[4..]))];
    private bool wantsFigure = setting.Contains("connected");

    public override double LongestPause => isBusy ? 1 : 3;

    public static IEnumerable<string> MakeSetting(Random random)
    {
        yield return random.Next(2) == 0 ? "tablet" : "phone";
        var first = Any(random, Way.All);
        yield return "way " + first.Key;
        if (random.Next(3) == 0) yield return "connected";
        if (random.Next(2) == 0) yield return "busy";
        if (random.Next(2) == 0) yield break;
        // A second path, which often belongs to the same set.
        var isSameSet = random.Next(2) == 0;
        Way[] others = [.. Way.All.Where(way => way != first && (way.Set == first.Set || !isSameSet))];
        if (others.Length > 0) yield return "way " + Any(random, others).Key;
    }

    public override string Choose(Random random)
    {
        if (wantsFigure)
        {
            wantsFigure = false;
            return "connect";
        }
        var way = Any(random, ways);
        switch (isBusy && Screen == UiScreenType.Zorv && random.Next(8) > 0 ? 100 : random.Next(100))
        {
            case < 2: return Any(random, ["kill", "quit"]);
            case < 4: return "network " + (Device.HasNetwork ? "off" : "on");
            case < 6: return LinkTo(way);
            case < 8: return Any(random, ["on", "off", "begin", "begin", "coin", "coin", "finish"]) + " Pelto";
            case < 14: return WaitAWhile(random);
            case < 16: return "back";
        }
        var buttons = Pressable.All().ConvertAll(static button => button.Name);
        if (Screen == UiScreenType.Zorv) return Build(random, buttons);
        if (Screen == UiScreenType.ZorvPreLoadingScreen && random.Next(4) > 0) return "wait 1";
        if (!isBusy && random.Next(2) == 0)
            return random.Next(20) == 0 ? $"{Any(random, ["add", "remove"])} {way.Content}" : TapAny(random, buttons);
        return Screen switch
        {
            UiScreenType.TrainingGroup when Pressable.Find("/" + way.Link) is { } exercise => TapAny(random, [exercise.Name]),
            UiScreenType.TrainingGroup => random.Next(10) == 0 ? "give-away" : TapAny(random, buttons),
            UiScreenType.FieldUi when Pressable.Find(way.Set) is { } tile => TapAny(random, [tile.Name]),
            _ => LinkTo(way),
        };
    }

    public override void DoTheObvious()
    {
        Device.HasNetwork = true;
        walk.Take("finish Pelto");
        var way = ways[0];
        if (!Reach("the instructions", () => Shown.Now?.Key == way.Key, () => Open(way))) return;
        walk.Wait(3);
        if (Shown.Now is { Timeline: { IsFinished: true, StepCount: > 3 } })
            Reach("an earlier step", static () => Shown.Now is { Timeline.IsFinished: false }, () => walk.Tap("/Previous"));
        if (!ReachLastStep(way)) return;
        walk.Wait(4);
        if (!Walk.Get<IDataManager>().GetCompletedExercises().Any(one => one.UID == way.Exercise))
            walk.Truth.Find("Done: a built path does not count at its end", way.Key);
        // After the last step there may be a choice of what to build next.
        Reach("the set's page", static () => Screen == UiScreenType.TrainingGroup && !Journey.IsChangingScreen,
            () => Press("/Next", "CloseButtonId", "/Back"));
        walk.Wait(7);
        if (walk.HasLostPlay || !Walk.Get<IFigureModelManager>().IsFigureConnected) return;
        var coins = Walk.Get<IDataManager>().GetTotalCoinCount() + Walk.Get<IGameController>().DisconnectedPlayCoins;
        if (coins != walk.Coins) walk.Truth.Find("Coins: not as many as collected", $"{coins} of {walk.Coins}");
    }

    /// <summary>The parts of a bundle have no links of their own; their pages are opened as the bundle's page does.</summary>
    private static string LinkTo(Way way) => way.Content == way.Set ? $"link 371/{way.Set}/build/{way.Link}" : $"page {way.Content}";

    private string Build(Random random, List<string> buttons)
    {
        if (buttons.Exists(static name => name.Contains("/Choice ", StringComparison.Ordinal)) && random.Next(2) == 0)
            return $"choose {random.Next(1, 4)}{Any(random, ["", " twice"])}";
        switch (random.Next(100))
        {
            case < 30:
                var pause = random.Next(3) switch { 0 => 0.05, 1 => random.NextDouble() * 1.5, _ => random.NextDouble() * 6 };
                return $"next {random.Next(1, 9)} {Short(Math.Max(pause, 0.05))}"; // no finger presses twice within a picture
            case < 42: return $"slide {Short(random.Next(4) == 0 ? random.Next(2) : random.NextDouble())}";
            case < 47: return $"turn {Short(random.NextDouble())} {Short(random.NextDouble())}";
            case < 50: return $"zoom {random.Next(-5, 6)}";
            case < 55: return $"parts {Short(random.Next(2) == 0 ? 0.05 : random.NextDouble())}";
            case < 59: return $"at {Short(random.NextDouble())} {Short(random.NextDouble())}";
            case < 62: return "key " + Any(random, ["Left", "Right"]);
        }
        if (random.Next(isBusy ? 20 : 3) > 0) buttons.RemoveAll(static name => name.Contains("Close", StringComparison.Ordinal));
        return TapAny(random, buttons);
    }

    /// <summary>Goes to the path as a child would that knows where it is.</summary>
    private void Open(Way way)
    {
        if (Screen == UiScreenType.Zorv) Press(Shown.Now is null ? "/Start" : "CloseButtonId");
        else if (Screen != UiScreenType.TrainingGroup) walk.Take(LinkTo(way));
        else if (Scenes.FindAny<NavigationScreenTrainingGroup>()?.Exercises
            .FirstOrDefault(one => one.Visit.ExerciseData.exerciseUid == way.Exercise) is not { } exercise) walk.Take(LinkTo(way));
        else if (!walk.Tap("/" + exercise.Object.Name)) Walk.Get<INavigationController>().GoToTrainingPage(way.Content, way.Link);
    }

    private bool ReachLastStep(Way way)
    {
        var hasConfetti = false;
        TimelineStep? before = null;
        if (!Reach("the last step", HasArrived, GoOn)) return false;
        if (!hasConfetti && before is BiStep && Shown.Now!.Timeline.Timeline[^1] is BiStep)
            walk.Truth.Find("Confetti: none at the end", way.Key);
        return true;

        bool HasArrived() => Shown.Now is { IsDelayed: false, Timeline.IsFinished: true } shown && shown.Key == way.Key;

        void GoOn()
        {
            if (Shown.Now is not { Timeline: var timeline })
            {
                Open(way);
                return;
            }
            before = timeline.GetCurrentStep();
            if (timeline.StepCount - timeline.Cursor > LastSteps * 2 && walk.Slide(1 - (double)LastSteps / timeline.StepCount)) return;
            walk.Until(static () => Pressable.Find("/Next") is not null, 10); // comes back after a long transition
            Press("/Next");
            hasConfetti |= walk.Until(static () => Scenes.FindAny<ParticleEffectsPresentation>()?.IsShowing() == true, 2);
        }
    }
}
