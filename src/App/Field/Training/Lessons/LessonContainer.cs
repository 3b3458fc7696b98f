using System.Globalization;
using App.Data.UserData;
using App.Sets;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;

namespace App.Field.Training.Lessons;

/// <summary>A lesson on a set's page: its number, its name and its exercises.</summary>
public sealed class LessonContainer : Component
{
    private readonly IMoskLogger logger = new MoskLogger<LessonContainer>();
    private readonly List<ExerciseButton> exerciseButtons = [];
    private OnboardingRoom onboarding = null!;
    private TrainingRoom training = null!;
    private TrainingUtility trainingUtility = null!;
    private int lessonIndex;

    [field: Designed] public Label LessonNumberLabel { get; set; } = null!;
    [field: Designed] public Localize LessonLabel { get; set; } = null!;
    [field: Designed] public SceneObject ExerciseRoot { get; set; } = null!;

    public IReadOnlyList<ExerciseButton> ExerciseButtons => exerciseButtons;

    public void InjectDependencies(OnboardingRoom onboarding, TrainingRoom training, TrainingUtility trainingUtility) =>
        (this.onboarding, this.training, this.trainingUtility) = (onboarding, training, trainingUtility);

    /// <param name="lessonNumber">The lesson's number, counted from 1.</param>
    /// <param name="onComplete">Called when an exercise is completed.</param>
    public void Initialize(MoskContentData contentData, MoskLessonData lesson, int lessonNumber, Action<ExerciseVisit> onComplete,
        Action<ZorvLoadedEventArgs> onLoadZorv)
    {
        lessonIndex = lessonNumber;
        LessonNumberLabel.Text = lessonNumber.ToString(CultureInfo.InvariantCulture);
        LessonLabel.Object.Active = lesson.LocalizationTag.Length > 0;
        if (LessonLabel.Object.Active) LessonLabel.SetTerm("MOSK_TRAINING/" + lesson.LocalizationTag);
        for (var i = 0; i < lesson.Exercises.Length; i++)
        {
            var visit = new ExerciseVisit(contentData, lesson.Exercises[i], (lessonNumber, i + 1));
            var button = ExerciseRoot.PutExerciseButton(visit.ExerciseData.ExerciseType);
            try
            {
                button.SetUpButton(visit, trainingUtility.GetButtonAction(visit, done => { if (done) onComplete(visit); }, onLoadZorv));
                exerciseButtons.Add(button);
            }
            catch (InvalidOperationException error)
            {
                // Exercises of a kind that this version of the app does not know are skipped.
                logger.Error(error.Message);
                button.Object.Destroy();
            }
        }
    }

    /// <param name="completedExercises">The completed exercises in the order of their completion.</param>
    /// <param name="newlyCompleted">The exercises completed since the last visit; only the latest one is celebrated.</param>
    public void SetUnlockState(IReadOnlyList<int> completedExercises, IReadOnlyCollection<int> newlyCompleted)
    {
        foreach (var button in exerciseButtons)
        {
            var uid = button.Visit.ExerciseData.exerciseUid;
            var isComplete = completedExercises.Contains(uid);
            var isLatest = completedExercises is [.., var latest] && latest == uid && newlyCompleted.Contains(uid);
            if (!isComplete && button.Visit.ExerciseData.ExerciseType == ExerciseType.DeviceRosterShortcut
                && onboarding.HasUserBeenConnectedToFigure(Math.Max(button.Visit.ExerciseData.BuildCount, 1)))
            {
                training.SetExerciseCompleted(uid);
                isComplete = isLatest = true;
            }
            button.Complete(isComplete, isLatest);
            button.SetGetStarted(isComplete, isFirst: lessonIndex == 1 && button == exerciseButtons[0]);
        }
    }

    public ExerciseButton? GetFirstUncompletedExercise() =>
        exerciseButtons.Find(button => !button.IsCompleted && button.Visit.ExerciseData.ExerciseType == ExerciseType.BuildingInstruction);

    public ExerciseButton? GetExerciseWithDeepLinkingId(string id) =>
        // links are in lower case
        exerciseButtons.Find(button => string.Equals(button.Visit.ExerciseData.DeepLinkingId, id, StringComparison.OrdinalIgnoreCase));
}

[Template]
internal static class LessonTemplate
{
    public const int Columns = 4;

    public static int Inset => Device.IsTablet ? 20 : 14;
    public static int Spacing => Device.IsTablet ? 16 : 10;

    /// <summary>The width of a lesson with all columns of exercises.</summary>
    public static float Width => Columns * ExerciseButtonConfig.Size.X + (Columns - 1) * Spacing + 2 * Inset;

    internal static LessonContainer Make()
    {
        var root = SceneObject.NewUi("Lesson");
        root.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        root.Add<Column>(column => (column.Padding, column.Spacing) = (new(Inset, Inset - 4, Inset, Inset + (int)Button.Lip), Spacing));
        var head = root.Put<Row>("Head", row => (row.Spacing, row.Align) = (12, Align.Left)).Object;
        var size = Device.IsTablet ? 36 : 26;
        var circle = head.Put<Shape>("Number", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.DarkBlue)).Object;
        circle.Add<SizeHints>(hints =>
        {
            hints.MinWidth = size;
            hints.Width = size;
            hints.MinHeight = size;
            hints.Height = size;
        });
        var number = circle.PutLabel("Text", "", Device.IsTablet ? 20 : 15, 700);
        (number.Tint, number.Align, number.Stand) = (ColorLibrary.White, TextAlign.Centre, TextStand.Capitals);
        number.Rect.Fill();
        var title = head.PutText("Title", "", Device.IsTablet ? 22 : 16, 700);
        (title.Wraps, title.Stand) = (false, TextStand.Capitals);
        var exercises = root.Put<Grid>("Exercises", grid =>
        {
            grid.Cell = ExerciseButtonConfig.Size;
            grid.Spacing = new(Spacing, Spacing + Button.Lip);
            grid.Columns = Columns;
        }).Object;
        return root.Add<LessonContainer>(lesson =>
        {
            lesson.LessonNumberLabel = number;
            lesson.LessonLabel = title.Get<Localize>()!;
            lesson.ExerciseRoot = exercises;
        });
    }
}
