using System.Collections;
using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Progress;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Devices;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Updating.Screens;

/// <summary>
/// Shows an update from its first image until the figure is connected again, across all restarts in between. Every outcome leads to a
/// screen that tells the user what to do next.
/// </summary>
public sealed class NavigationScreenDeviceFlashing : NavigationScreenGeneric<ScreenParameterDeviceFlashing>
{
    private const double FadeDuration = 0.5, SecondsUntilFinish = 3;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenDeviceFlashing>();
    private IConnectionStateManager connections = null!;
    private IDeviceFlashManager flashManager = null!;
    private DeviceFlashStepProvider steps = null!;
    private ScreenParameterDeviceFlashing? parameters;
    private FigureUpdate update = null!;

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public UiGroup TitleGroup { get; set; } = null!;
    [field: Designed] public ProgressBar ProgressBar { get; set; } = null!;
    [field: Designed] public Label ProgressBarInfo { get; set; } = null!;
    [field: Designed] public Label DoNotTurnOff { get; set; } = null!;
    [field: Designed] public UiGroup UpdateInfo { get; set; } = null!;
    [field: Designed] public List<SceneObject> GameObjectsDisabledOnSuccessfulUpdate { get; set; } = [];

    /// <summary>The update continues while a popup covers this screen, and ends if the popup leads to another screen.</summary>
    private bool IsWanted => parameters is { FlashingTriggered: true } && NavigationController.ScreenInFront == ScreenType;
    private FigureLabels Labels => update.Figure.FigureConstants.FigureLabels;

    public void InjectDependencies(IConnectionStateManager connections, IDeviceFlashManager flashManager, DeviceFlashStepProvider steps) =>
        (this.connections, this.flashManager, this.steps) = (connections, flashManager, steps);

    /// <summary>The update ends when the user leaves it.</summary>
    public override bool CanComeBack => false;
    public override bool CanBeInterrupted => false;

    public override void OnTransitionInStart()
    {
        steps.OnFlashStepUpdated += ShowStep;
        Transfer();
    }

    public override void OnTransitionOutStart()
    {
        steps.OnFlashStepUpdated -= ShowStep;
        if (NavigationController.ScreenInFront != ScreenType) parameters?.FlashingTriggered = false;
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashing? parameters)
    {
        if (this.parameters == parameters) return; // a popup has closed over the update
        (this.parameters, update) = (parameters, flashManager.Update!);
        ShowFigure();
    }

    protected override void Enabled()
    {
        foreach (var thing in GameObjectsDisabledOnSuccessfulUpdate) thing.Active = true;
        connections.OnFlashingRequired += FlashingRequired;
        flashManager.OnFigureUpdateFailed += UpdateFailed;
        flashManager.OnReconnectAttempt += ShowReconnecting;
        flashManager.OnUpdateProgress += ShowProgress;
        flashManager.CancelAutoConnectHandle += FigureStayedAway;
        flashManager.OnFigureUpdated += Finish;
    }

    protected override void Disabled()
    {
        connections.OnFlashingRequired -= FlashingRequired;
        flashManager.OnFigureUpdateFailed -= UpdateFailed;
        flashManager.OnReconnectAttempt -= ShowReconnecting;
        flashManager.OnUpdateProgress -= ShowProgress;
        flashManager.CancelAutoConnectHandle -= FigureStayedAway;
        flashManager.OnFigureUpdated -= Finish;
    }

    private void ShowFigure()
    {
        FigureCollection.ToggleFigure(update.Figure.FigureType);
        FigureCollection.InitializeBellyScreenOnFigure(update.Figure.FigureType);
        Title.ShowComposed(() => Labels.UpdateLabels.FigureIsUpdating.Localize());
        DoNotTurnOff.ShowComposed(() => Labels.UpdateLabels.DoNotTurnFigureOff.Localize());
        ProgressBarInfo.ShowComposed(static () => "");
    }

    /// <summary>The figure has restarted and needs further images; or its backup firmware again, which then begins another update.</summary>
    private void FlashingRequired(FigureFlashContainer container)
    {
        if (!IsWanted || container.FigureToFlash.DeviceID != update.Figure.DeviceID) return;
        if (flashManager.Update == update)
        {
            ShowFigure();
            Loop.Next(Phase.EachFrame, Transfer); // a frame later, when all have heard of it
            return;
        }
        logger.Info("Navigating to [Connect again] screen, after missed pairing dialog");
        container.CancelFlashFigure(true);
        LeaveForConnectAgain();
    }

    private void Transfer()
    {
        if (this.Exists() && IsWanted && !flashManager.AttemptFlash()) LeaveForFigureDisconnected();
    }

    private void ShowProgress(float completed) => ProgressBar.SetProgress(update.Progress(completed));

    private void ShowStep(FlashStepType step) => ProgressBarInfo.ShowComposed(() => (step switch
    {
        FlashStepType.BackupFirmware => "MOSK_DEVICE_UPDATE/Preparing figure update",
        FlashStepType.Firmware => "MOSK_DEVICE_UPDATE/Update Figure",
        _ => "MOSK_DEVICE_UPDATE/Uploading adventures",
    }).Localize());

    private void ShowReconnecting() =>
        CrossFade(TitleGroup, () => Title.ShowComposed(() => Labels.ReconnectLabels.FigureIsReconnecting.Localize()));

    private void CrossFade(UiGroup group, Action change) => new Sequence()
        .Append(Tween.To(() => group.Opacity, opacity => group.Opacity = opacity, 0, FadeDuration)).AppendCall(change)
        .Append(Tween.To(() => group.Opacity, opacity => group.Opacity = opacity, 1, FadeDuration)).On(this);

    private void Finish()
    {
        parameters?.FlashingTriggered = false;
        CrossFade(UpdateInfo, () =>
        {
            foreach (var thing in GameObjectsDisabledOnSuccessfulUpdate) thing.Active = false;
            ProgressBarInfo.ShowComposed(static () => "");
            Title.ShowComposed(static () => "MOSK_DEVICE_UPDATE/Update successful".Localize());
        });
        Run(GoOn());

        IEnumerator GoOn()
        {
            yield return Wait.Seconds(2 * FadeDuration + SecondsUntilFinish);
            Leave(UiScreenType.DeviceFlashFinish, TransitionConfigType.None, new ScreenParameterDeviceFlashFinish(ReturnScreen),
                TransitionConfigType.PopupOut);
        }
    }

    private UiScreenType ReturnScreen => parameters?.ReturnScreenType ?? UiScreenType.DeviceRoster;

    private void UpdateFailed(FlashingException error)
    {
        if (error.FlashErrorCode == FlashErrorCode.DisconnectedDuringDownload) FigureStayedAway();
        else Leave(UiScreenType.DeviceFlashError, TransitionConfigType.SlideInFromBottom,
            new ScreenParameterDeviceFlashError(ReturnScreen, update.Figure.FigureType, backParams: null, shouldDisconnectDeviceOnCancel: true));
    }

    /// <summary>After an update with its backup firmware a figure does not reconnect by itself.</summary>
    private void FigureStayedAway()
    {
        if (update.IsAfterBackup) LeaveForConnectAgain();
        else LeaveForFigureDisconnected();
    }

    private void LeaveForConnectAgain() =>
        Leave(UiScreenType.ConnectAgain, TransitionConfigType.SlideInFromBottom,
            new ScreenParameterDeviceConnectAgain(update.Figure.FigureType));

    private void LeaveForFigureDisconnected() => Leave(UiScreenType.DeviceFlashFigureDisconnected, TransitionConfigType.SlideInFromBottom,
        new ScreenParameterDeviceFlashFigureDisconnected(ReturnScreen, shouldFadeFromBlue: true, shouldDisconnectDeviceOnCancel: true));

    private void Leave<T>(UiScreenType next, TransitionConfigType arrive, T with, TransitionConfigType leave = TransitionConfigType.None)
        where T : ScreenParameter
    {
        parameters?.FlashingTriggered = false;
        Routine.Start(AskFromHere(() =>
            NavigationController.RequestChangeScreen(next, leave, arrive, with)));
    }
}

[Template("Screens/DeviceFlashing", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashingTemplate
{
    private const string Clock = "M24 6 A18 18 0 1 1 23.9 6 Z M24 13 V24 L32 29";

    internal static NavigationScreenDeviceFlashing Make()
    {
        var stage = UpdateStage.Put("DeviceFlashing", FigureMood.Happy);
        var (title, info) = (stage.PutTitle(), stage.PutBody("Step"));
        var titleGroup = title.Object.Add<UiGroup>();
        var progress = stage.PutProgressBar();
        var (time, timeLeft) = stage.PutLine("TimeLeft", Clock);
        time.Object.Add<DeviceFlashTimeEstimator>(estimator => estimator.TimeLeftText = timeLeft);

        var warning = stage.PutWarning();
        return stage.Root.Add<NavigationScreenDeviceFlashing>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceFlashing, "figure_update");
            stage.Prepare(screen);
            screen.FigureCollection = stage.Figures;
            screen.Title = title;
            screen.TitleGroup = titleGroup;
            screen.ProgressBar = progress;
            screen.ProgressBarInfo = info;
            (screen.DoNotTurnOff, screen.UpdateInfo) = (warning, stage.Card.Add<UiGroup>());
            screen.GameObjectsDisabledOnSuccessfulUpdate = [info.Object, progress.Object, time.Object, warning.Object.Parent!];
        });
    }
}
