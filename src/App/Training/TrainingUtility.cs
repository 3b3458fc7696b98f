using System.Globalization;
using App.Data.UserData;
using App.Figures;
using App.Play;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Navigation.Screens.ConnectionFlow;
using App.UI.Navigation.Screens.LevelPlay;
using App.UI.Navigation.Screens.MainMap;
using App.UI.Navigation.Screens.VideoPlayer;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using static App.UI.Navigation.TransitionConfigType;
using static App.UI.Navigation.UiScreenType;

namespace App.Training;

/// <summary>An exercise on its set's page. Lessons and their exercises count from 1.</summary>
public sealed record ExerciseVisit(MoskContentData ContentData, MoskExerciseData ExerciseData, (int Lesson, int Exercise) PositionInTraining)
{
    /// <summary>How analytics call it.</summary>
    public string AnalyticsIdentifier => $"{ContentData.ContentIdentifier}_training_module_{PositionInTraining.Lesson}_{PositionInTraining.Exercise}";
}

/// <summary>The wish to build; the set's page shows a picture first.</summary>
public readonly record struct ZorvLoadedEventArgs(ZORVParameters ZorvParameters, ExerciseVisit Visit);

/// <summary>Opens what an exercise is about.</summary>
public sealed class TrainingUtility(INavigationController navigationController, IDownloadManagementSystem downloads, CollectionRoom collection)
{
    private static readonly IMoskLogger logger = new MoskLogger<TrainingUtility>();

    /// <summary>For the exercise's button; none for a kind that is not opened here.</summary>
    /// <param name="onCompletionCallback">Called with true when the exercise is done.</param>
    public Action? GetButtonAction(ExerciseVisit visit, Action<bool> onCompletionCallback, Action<ZorvLoadedEventArgs> loadZORVCallback) => visit.ExerciseData.ExerciseType switch
    {
        ExerciseType.Video => () => RunVideoExercise(visit, onCompletionCallback),
        ExerciseType.BuildingInstruction => () => RunZorvExercise(visit, loadZORVCallback),
        ExerciseType.Blueprint => () => Open(ExerciseBuildingInstructions, SlideInFromBottom, new ScreenParameterExerciseBlueprint(visit, onCompletionCallback)),
        ExerciseType.Play => () => RunPlayExercise(visit, onCompletionCallback, isRace: false),
        ExerciseType.PlayRace => () => RunPlayExercise(visit, onCompletionCallback, isRace: true),
        ExerciseType.DeviceRosterShortcut => RunDeviceRosterShortcut,
        _ => null,
    };

    /// <summary>Set number, sub-model and path, between semicolons; set number -1 for any other text.</summary>
    public static (int SkuNumber, string Model, string Path) ParseZorvParameters(string? address)
    {
        if (address?.Split(';') is [var number, var model, var path] && int.TryParse(number, CultureInfo.InvariantCulture, out var skuNumber)) return (skuNumber, model, path);
        logger.Warning("Invalid zorv parameter format in exercise!");
        return (-1, "", "");
    }

    private void RunVideoExercise(ExerciseVisit visit, Action<bool> onCompletionCallback)
    {
        var (content, address) = (visit.ContentData, visit.ExerciseData.ExerciseAddress ?? "");
        if (content.IsDownloadable && !downloads.IsDownloaded(address))
        {
            var all = downloads.VideoCollection(content.ContentIdentifier);
            var missing = all.Where(name => !downloads.IsDownloaded(name)).ToArray();
            downloads.DownloadVideoCollectionWithPopup(missing.Length > 0 ? missing : all, content.ContentIdentifier, TrainingGroup, null, onlyCollection: missing.Length > 0).Unawaited();
            return;
        }
        Open(VideoContent, SlideInFromBottom, new ScreenParameterVideoPlayer(!content.IsDownloadable, address, TrainingGroup)
        {
            NextTransitionOut = SlideOutToBottom, NextTransitionIn = None,
            VideoCompleteCallback = onCompletionCallback, AnalyticsIdentifier = visit.AnalyticsIdentifier,
        });
    }

    private void RunZorvExercise(ExerciseVisit visit, Action<ZorvLoadedEventArgs> loadZORVCallback)
    {
        var (content, address) = (visit.ContentData, visit.ExerciseData.ExerciseAddress);
        var (skuNumber, model, path) = ParseZorvParameters(address);
        var unlocks = address == content.UnlockExercisePath && !collection.IsUnboxed(content.ContentIdentifier);
        loadZORVCallback(new(new(skuNumber, model, path, content.IsCollectible, TrainingGroup, unlocks ? ScanTagToUnlock : TrainingGroup, null), visit));
    }

    private void RunPlayExercise(ExerciseVisit visit, Action<bool> onCompletionCallback, bool isRace) => Open(isRace ? RaceStartCue : LevelStartCue, PlayPromptIn, new ScreenParameterLevelStartCue
    {
        PlayLoopContext = new(TrainingGroup, CreationType: CreationType.Starter, OnComplete: () => onCompletionCallback(true), IsRace: isRace),
        PositionInTraining = visit.PositionInTraining,
        TrainingGroupAnalyticsIdentifier = visit.ContentData.ContentIdentifier,
        FigureToShow = SkuToFigureTypeLookup.GetFigureType(visit.ContentData.ContentIdentifier),
    });

    /// <summary>This exercise is done by itself once a figure has been connected.</summary>
    private void RunDeviceRosterShortcut()
    {
        var parameters = new ScreenParameterDevicePairing { ReturnScreenType = navigationController.CurrentScreenType };
        logger.Debug($"DeviceRosterShortcut set returnScreenType to: {parameters.ReturnScreenType}.");
        Open(DeviceRoster, SlideInFromBottom, parameters);
    }

    private void Open<T>(UiScreenType screen, TransitionConfigType transitionIn, T parameters) where T : ScreenParameter =>
        navigationController.RequestChangeScreen(screen, None, transitionIn, parameters, usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
}

internal sealed class TrainingUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<TrainingUtility>();
}
