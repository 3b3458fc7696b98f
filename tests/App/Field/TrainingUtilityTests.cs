using App.Atlases;
using App.Field.Training;
using App.Instructions;
using App.Play.Levels;
using App.Sets;
using App.Tests.UI.Navigation;
using App.Toys;
using App.UI.Navigation;
using App.Videos;
using Engine.Injection;
using Engine.Time;

namespace App.Tests.Field;

public sealed class TrainingUtilityTests : IDisposable
{
    private readonly Frame frame = new Frame().PutUsual();
    private readonly List<string> done = [];
    private ZorvLoadedEventArgs building;

    public TrainingUtilityTests()
    {
        foreach (var screen in new[] { UiScreenType.LevelStartCue, UiScreenType.RaceStartCue, UiScreenType.ExerciseBuildingInstructions })
            frame.Put(screen, UiScreenDisplayLayer.Overlay);
        frame.Open(more: [new AtlasManagementSystemInstaller(), new DownloadManagementSystemInstaller(), new TrainingUtilityInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.TrainingGroup);
    }

    public void Dispose() => frame.Dispose();

    private static ExerciseVisit Visit(string set, ExerciseType type)
    {
        var content = Services.Current!.Get<ContentIndex>().FindFirst(set)!;
        return new(content, content.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
            .First(exercise => exercise.ExerciseType == type), (2, 1));
    }

    private void Press(ExerciseVisit visit, UiScreenType opens)
    {
        Services.Current!.Get<TrainingUtility>().GetButtonAction(visit, isDone => done.Add($"{visit.ExerciseData.ExerciseType} {isDone}"),
            args => building = args)!();
        frame.Settle();
        Assert.Equal(opens, frame.Model.CurrentScreenType);
    }

    [Fact]
    public void Each_type_of_exercise_opens_its_screen_with_the_way_back()
    {
        Press(Visit("81101", ExerciseType.Video), UiScreenType.VideoContent); // this video comes with the program
        var film = Assert.IsType<ScreenParameterVideoPlayer>(frame.Model.CurrentParameters);
        Assert.Equal((true, UiScreenType.TrainingGroup, "81101_training_module_2_1"),
            (film.IsLocalVideo, film.ReturnScreen, film.AnalyticsIdentifier));
        film.VideoCompleteCallback!(true);

        frame.Go(UiScreenType.TrainingGroup);
        Press(Visit("81201", ExerciseType.Play), UiScreenType.LevelStartCue);
        var cue = Assert.IsType<ScreenParameterLevelStartCue>(frame.Model.CurrentParameters);
        Assert.Equal((FigureType.Pelto, false), (cue.FigureToShow, cue.PlayLoopContext.IsRace));
        cue.PlayLoopContext.OnComplete!();
        Assert.Equal(["Video True", "Play True"], done);

        frame.Go(UiScreenType.TrainingGroup);
        Press(Visit("81203", ExerciseType.PlayRace), UiScreenType.RaceStartCue);
        frame.Go(UiScreenType.TrainingGroup);
        Press(Visit("81201", ExerciseType.Blueprint), UiScreenType.ExerciseBuildingInstructions);
        Assert.IsType<ScreenParameterExerciseBlueprint>(frame.Model.CurrentParameters);
        frame.Go(UiScreenType.TrainingGroup);
        Press(Visit("81201", ExerciseType.BuildingInstruction), UiScreenType.TrainingGroup); // the page first shows a picture
        Assert.Equal((81201, "model", "Pond House", UiScreenType.ScanTagToUnlock),
            (building.ZorvParameters.Sku, building.ZorvParameters.ModelIdentifier, building.ZorvParameters.PathIdentifier,
                building.ZorvParameters.BuildCompleteReturnScreen));
        Press(Visit("81101", ExerciseType.DeviceRosterShortcut), UiScreenType.DeviceRoster);
    }

    [Theory]
    [InlineData("81201;model;Pond House", 81201, "model", "Pond House")]
    [InlineData("81201;;", 81201, "", "")]
    [InlineData("81201;model", -1, "", "")]
    [InlineData("pond;a;b", -1, "", "")]
    [InlineData(null, -1, "", "")]
    public void Addresses_of_instructions_have_three_fields(string? address, int number, string model, string path) =>
        Assert.Equal((number, model, path), ZorvAddress.Parse(address));
}
