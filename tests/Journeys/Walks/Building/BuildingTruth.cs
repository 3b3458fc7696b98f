using System.Globalization;
using App;
using App.Data;
using App.Field.Training.Lessons;
using App.Play;
using DesignSystem.Buttons;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ProductGlue.Progress;

namespace Journeys.Walks.Building;

/// <summary>Compares what the instructions and the sets' pages show with the sets' data.</summary>
internal sealed class BuildingTruth(BuildingWalk walk) : WalkTruth(walk)
{
    /// <summary>The path that stops at a choice, and goes on elsewhere.</summary>
    private const string PathWithChoice = "81304 Duck or Boat";

    /// <summary>The step at which each path was last seen, and the one before.</summary>
    private readonly Dictionary<string, (int Step, int Before)> places = [];

    /// <summary>The paths whose last step has been reached, and the sets in the field.</summary>
    private readonly HashSet<string> built = [], owned = [];
    private string openPath = "";
    private double nextRecord;
    private bool hasStartedAgain;

    protected override double LongestStay => 15;

    public override void StartAgain()
    {
        base.StartAgain();
        (hasStartedAgain, openPath, nextRecord) = (true, "", 0);
    }

    protected override void CheckMore()
    {
        if (Engine.Injection.Services.Current?.Find<IDataManager>() is not { } data) return;
        FollowCollection(data);
        if (Shown.Now is { } shown) CheckInstructions(shown);
        else
        {
            openPath = "";
            Claim(Scenes.FindAny<LoadingScreenPresentation>() is { Object.ActiveInScene: true }, "Instructions: load for ever", 20);
        }
        CheckDone(data);
        if (!Journey.IsChangingScreen && Screen == UiScreenType.TrainingGroup) CheckPage();
    }

    /// <summary>A set that has been removed begins again.</summary>
    private void FollowCollection(IDataManager data)
    {
        foreach (var set in Way.All.GroupBy(static way => way.Content))
        {
            if (data.IsInDigitalCollection(set.Key)) owned.Add(set.Key);
            else if (owned.Remove(set.Key))
                foreach (var way in set)
                {
                    places.Remove(way.Key);
                    built.Remove(way.Key);
                }
        }
    }

    private void CheckInstructions(Shown shown)
    {
        var (timeline, step) = (shown.Timeline, shown.Timeline.GetCurrentStep());
        var where = $"{shown.Key} {timeline.Cursor} {step?.GetType().Name}";
        FollowSteps(shown);
        if (!shown.IsDelayed)
        {
            if (shown.HasArrived && Scenes.FindAny<SliderControl>() is { IsDragged: false } slider)
                Claim(slider.GetProgressValue() != timeline.Cursor, "Slider: another step than the one shown", 6,
                    $"{where}, slider {slider.GetProgressValue()}");
            CheckRecord(shown, where);
        }
        Claim(shown.IsDelayed, "Instructions: a reached step is never shown", 5, where);
        // The list of parts that fills the screen, a card, and a bag wait for the child.
        var isWaiting = shown.Transition is BagOpeningTransitionHandler
            || Scenes.FindAny<AlignmentElementsPresentation>() is { } card && card.IsShowing()
            || TestingInterface.Instance!.GetElementOverviewState() == ElementOverviewState.Fullscreen;
        Claim(shown.Transition is { IsCompleted: false } && !isWaiting && step is BiStep, "Instructions: a transition without end", 40,
            $"{where} {shown.Transition?.GetType().Name}");
        if (Scenes.FindAny<BagVisualizerPresentation>() is { } bag && bag.IsShowing()) CheckBag(bag, step, where);
        if (shown.IsAtRest && step is BiStep building)
        {
            CheckModel(building, shown, where);
            CheckParts(building, where);
            CheckControls(building, timeline, where);
        }
    }

    private void FollowSteps(Shown shown)
    {
        var (timeline, key) = (shown.Timeline, shown.Key);
        var isKnown = places.TryGetValue(key, out var last);
        if (openPath != key)
        {
            walk.Note($"   {key}: step {timeline.Cursor + 1} of {timeline.StepCount}");
            // What was done in the last moment before a kill may be lost.
            if (isKnown && key != PathWithChoice)
                Claim(timeline.Cursor != last.Step && !(hasStartedAgain && timeline.Cursor == last.Before),
                    "Instructions: continue at another step", 0,
                    $"{key} at {timeline.Cursor}, but left at {last.Step} (before {last.Before})");
            openPath = key;
        }
        hasStartedAgain = false;
        if (!isKnown || last.Step != timeline.Cursor)
        {
            places[key] = (timeline.Cursor, last.Step);
            walk.Note($"   step {timeline.Cursor + 1} {shown.Transition?.GetType().Name}");
        }
        if (timeline.IsFinished) built.Add(key);
    }

    /// <summary>Reads the record once a second at the most.</summary>
    private void CheckRecord(Shown shown, string where)
    {
        if (Clock.Now < nextRecord) return;
        var model = Way.All.First(way => way.Key == shown.Key).Model;
        var progress = new SkuProgressHelper(BuildingProgress.UserId).GetProgress(shown.Set);
        var kept = progress?.GetSubModel(model)?.GetPath(shown.Path)?.savedStepIndex;
        var isWrong = kept != shown.Timeline.Cursor;
        Claim(isWrong, "Progress: another step is kept than the one shown", 3, $"{where}, kept {kept}");
        if (!isWrong) nextRecord = Clock.Now + 1;
    }

    private void CheckBag(BagVisualizerPresentation bag, TimelineStep? step, string where)
    {
        var texts = bag.Object.AllBelow<Label>().Select(static label => label.Text);
        var number = texts.FirstOrDefault(static text => int.TryParse(text, out _)) ?? "";
        var isWanted = step switch
        {
            BiStep building => building.Bags.Contains(int.Parse("0" + number, CultureInfo.InvariantCulture)),
            MediaStep media => (media.StoryItem as BagOpeningData)?.BagNumber == number,
            _ => false,
        };
        Claim(!isWanted, "Bag: another one than the step's", 3, $"{where}, bag {number}");
    }

    private void CheckModel(BiStep step, Shown shown, string where)
    {
        Claim(Scenes.FindAny<BagVisualizerPresentation>()?.IsShowing() == true, "Bag: stays before the model", 4, where);
        if (step.HasRightVsWrong || step.HasAdvCalloutsData || step.HasAlignmentValidation) return;
        var wanted = step.CurrentView.ActiveBricks.ToHashSet();
        var missing = wanted.Count(static brick => !brick.IsVisible);
        Claim(missing > 0, "Model: bricks of the step are hidden", 4, $"{where}: {missing} of {wanted.Count}");
        var more = shown.View.Data.SceneBricksList.Count(brick => brick.IsVisible && !wanted.Contains(brick));
        Claim(more > 0, "Model: shows bricks of another step", 4, $"{where}: {more}");
    }

    private void CheckParts(BiStep step, string where)
    {
        var control = TestingInterface.Instance!.GetEopWidgetController();
        var isOpen = control is { State: not ElementOverviewState.Hidden };
        if (isOpen && !control!.InStateTransition() && Scenes.FindAny<ElementOverviewPresentation>() is { } panel)
        {
            var listed = panel.BricksWidget.Step;
            Claim(listed != step, "Parts: those of another step", 4, $"{where}, listed {listed?.IndexInCurrentTimeline}");
            Claim(!step.HasEopContent, "Parts: a panel for a step without parts", 4, where);
        }
        else if (step is { HasEopContent: true, DontShowEop: false, IsLastInCurrentTimeline: false, HasRightVsWrong: false })
            Claim(!isOpen, "Parts: no panel", 4, where);
    }

    private void CheckControls(BiStep step, IInstructionsTimeline timeline, string where)
    {
        if (Scenes.FindAny<MultiBuildPreviewPresentation>() is { } copies)
        {
            var hasCopies = (step as QbxfStep)?.FindParentMultiBuild() is not null;
            Claim(copies.IsShowing() && !hasCopies, "Copies: a bar for a step without copies", 5, where);
            Claim(!copies.IsShowing() && hasCopies, "Copies: no bar", 5, where);
        }
        if (Scenes.FindObject("StepNavigation")?.AllBelow<ConfigurableButton>().FirstOrDefault(static one => one.Object.Name == "Next")
            is not { } next) return;
        Claim(next.GetOptions().Icon == Types.Icon.Checkmark && !timeline.IsFinished, "Next: a tick before the end", 4, where);
        Claim(!next.IsReachable, "Next: not to be pressed at a step at rest", 5, where);
    }

    /// <summary>A path counts as built once its last step has been reached, and never before.</summary>
    private void CheckDone(IDataManager data)
    {
        var done = data.GetCompletedExercises().Select(static exercise => exercise.UID).ToHashSet();
        foreach (var way in Way.All)
        {
            Claim(done.Contains(way.Exercise) && !built.Contains(way.Key), "Done: a path counts that was never built", 0, way.Key);
            Claim(!done.Contains(way.Exercise) && built.Contains(way.Key), "Done: a built path does not count", 5, way.Key);
        }
        foreach (var set in Way.All.GroupBy(static way => way.Content))
            Claim(data.IsUnboxed(set.Key) && set.Any(way => !built.Contains(way.Key)), "Done: a set counts that is not built", 0,
                set.Key);
        var coins = data.GetTotalCoinCount() + Walk.Get<IGameController>().DisconnectedPlayCoins;
        Claim(coins > walk.Coins, "Coins: more than collected", 2, $"{coins} of {walk.Coins}");
    }

    private void CheckPage()
    {
        foreach (var exercise in Scenes.FindAll<ExerciseButtonZorv>())
            if (Way.All.FirstOrDefault(way => way.Exercise == exercise.Visit.ExerciseData.exerciseUid) is { } way)
                Claim(exercise.IsCompleted != built.Contains(way.Key), "Page: a tick that is not so", 5,
                    $"{way.Key} {exercise.IsCompleted}");
    }
}
