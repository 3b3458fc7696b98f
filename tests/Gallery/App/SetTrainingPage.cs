using App;
using App.Data;
using App.Field.Training;
using App.Sets;
using App.UI.Navigation.Screens;
using Engine.Objects;

namespace Gallery.App;

public sealed class SetTrainingPage : AppPage
{
    public override string Title => "A set's own page: its lessons, and how much of it is built";
    public override double BestAfter => 6;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Build the next", () => Do(ExerciseType.BuildingInstruction)), new("Watch the next", () => Do(ExerciseType.Video)),
        new("Refresh", Refresh), new("Next step", () => Screen?.ProgressButton.Button.Click()),
        new("Manage", () => Screen?.ContentManagerButton.Click()),
        new("Remove", () => Screen?.FooterView.SkuItem.ActionButton.Click()),
        .. new[] { "wind", "build", "friend", "pelto" }
            .Select(exercise => new PageState("Open " + exercise,
                () => Screen?.Exercises.FirstOrDefault(each => each.Name == exercise)?.Button.Click())),
        .. new[] { "81301", "81501", "81101", "81111", "81203", "81401_03", "81601", "80065", "80103", "80146", "81304" }
            .Select(set => new PageState(set, () => Open(set))),
    ];

    /// <summary>Null while another screen is shown.</summary>
    private static NavigationScreenTrainingGroup? Screen => Scenes.FindAll<NavigationScreenTrainingGroup>().FirstOrDefault();

    protected override void Begin() => Open("81301");

    private void Open(string set) =>
        Go(() => Controller.CurrentScreenType != UiScreenType.TrainingGroup || Controller.RequestChangeScreen(UiScreenType.FieldUi))
            .ContinueWith(
                _ => Go(() => Controller.RequestChangeScreen(UiScreenType.TrainingGroup, new ScreenParameterTrainingGroup
                {
                    ContentId = new ContentIdDeepLink(set, null),
                    ReturnScreenType = UiScreenType.FieldUi,
                })),
                TaskScheduler.FromCurrentSynchronizationContext());

    private static void Do(ExerciseType kind)
    {
        if (Screen?.Exercises
            .FirstOrDefault(exercise => exercise.Visit.ExerciseData.ExerciseType == kind && !exercise.IsCompleted) is { } next)
            Get<IDataManager>().SetExerciseCompleted(next.Visit.ExerciseData.exerciseUid);
        Refresh();
    }

    private static void Refresh()
    {
        Screen?.SetParameters(null);
        Screen?.OnTransitionInEnd();
    }
}
