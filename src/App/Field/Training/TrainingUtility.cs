using App.Data.UserData;
using App.Instructions;
using App.Play;
using App.Play.Levels;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Videos;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using static App.UI.Navigation.TransitionConfigType;
using static App.UiScreenType;

namespace App.Field.Training;

/// <summary>A request to open the building instructions; the set's page shows a picture first.</summary>
public readonly record struct ZorvLoadedEventArgs(ZORVParameters ZorvParameters, ExerciseVisit Visit);

/// <summary>Opens the target of an exercise.</summary>
public sealed class TrainingUtility(INavigationController navigationController, IDownloadManagementSystem downloads,
    CollectionRoom collection)
{
    private static readonly IMoskLogger logger = new MoskLogger<TrainingUtility>();

    /// <summary>Returns the action for the exercise's button; null if exercises of this kind are not opened here.</summary>
    /// <param name="onCompletionCallback">Called with true when the exercise is completed.</param>
    public Action? GetButtonAction(ExerciseVisit visit, Action<bool> onCompletionCallback, Action<ZorvLoadedEventArgs> loadZORVCallback) =>
        visit.ExerciseData.ExerciseType switch
        {
            ExerciseType.Video => () => RunVideoExercise(visit, onCompletionCallback),
            ExerciseType.BuildingInstruction => () => RunZorvExercise(visit, loadZORVCallback),
            ExerciseType.Blueprint => () =>
                Open(ExerciseBuildingInstructions, SlideInFromBottom, new ScreenParameterExerciseBlueprint(visit, onCompletionCallback)),
            ExerciseType.Play => () => RunPlayExercise(visit, onCompletionCallback, isRace: false),
            ExerciseType.PlayRace => () => RunPlayExercise(visit, onCompletionCallback, isRace: true),
            ExerciseType.DeviceRosterShortcut => RunDeviceRosterShortcut,
            _ => null,
        };

    private void RunVideoExercise(ExerciseVisit visit, Action<bool> onCompletionCallback)
    {
        var (content, address) = (visit.ContentData, visit.ExerciseData.ExerciseAddress ?? "");
        if (content.IsDownloadable && !downloads.IsDownloaded(address))
        {
            var all = downloads.VideoCollection(content.ContentIdentifier);
            var missing = all.Where(name => !downloads.IsDownloaded(name)).ToArray();
            downloads.DownloadVideoCollectionWithPopup(missing.Length > 0 ? missing : all, content.ContentIdentifier, TrainingGroup, null,
                onlyCollection: missing.Length > 0).Unawaited();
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
        var (skuNumber, model, path) = ZorvAddress.Parse(address);
        var unlocks = address == content.UnlockExercisePath && !collection.IsUnboxed(content.ContentIdentifier);
        loadZORVCallback(new(new(skuNumber, model, path, content.IsCollectible, TrainingGroup, unlocks ? ScanTagToUnlock : TrainingGroup,
            null), visit));
    }

    private void RunPlayExercise(ExerciseVisit visit, Action<bool> onCompletionCallback, bool isRace) =>
        Open(isRace ? RaceStartCue : LevelStartCue, PlayPromptIn, new ScreenParameterLevelStartCue
        {
            PlayLoopContext = new(TrainingGroup, CreationType: CreationType.Starter, OnComplete: () => onCompletionCallback(true),
                IsRace: isRace),
            PositionInTraining = visit.PositionInTraining,
            TrainingGroupAnalyticsIdentifier = visit.ContentData.ContentIdentifier,
            FigureToShow = SkuToFigureTypeLookup.GetFigureType(visit.ContentData.ContentIdentifier),
        });

    /// <summary>Opens the figure roster. The exercise is completed automatically when a figure has been connected.</summary>
    private void RunDeviceRosterShortcut()
    {
        var parameters = new ScreenParameterDevicePairing { ReturnScreenType = navigationController.CurrentScreenType };
        logger.Debug($"DeviceRosterShortcut set returnScreenType to: {parameters.ReturnScreenType}.");
        Open(DeviceRoster, SlideInFromBottom, parameters);
    }

    private void Open<T>(UiScreenType screen, TransitionConfigType transitionIn, T parameters) where T : ScreenParameter =>
        navigationController.RequestChangeScreen(screen, None, transitionIn, parameters);
}

internal sealed class TrainingUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<TrainingUtility>();
}
