using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.Figures.Updating.Screens;

/// <summary>The figure disconnected during its update. As soon as it is found again it is connected, and the update continues.</summary>
public sealed class NavigationScreenDeviceFlashFigureDisconnected : UpdateTroubleScreen<ScreenParameterDeviceFlashFigureDisconnected>
{
    private IConnectionStateManager connections = null!;
    private ScreenParameterDeviceFlashFigureDisconnected? parameters;
    private Action? endSearch;

    private UiScreenType ReturnScreen => parameters?.ReturnScreenType ?? UiScreenType.FieldUi;

    public void InjectDependencies(IConnectionStateManager connections) => this.connections = connections;

    public override void OnTransitionInStart()
    {
        if (Update is { Figure: var figure })
        {
            var labels = figure.FigureConstants.FigureLabels.ReconnectLabels;
            Title.ShowComposed(() => labels.FigureIsDisconnected.Localize());
            Body.ShowComposed(() => labels.ConnectFigureAgain.Localize());
            Show(figure.FigureType);
        }
        if (parameters is { ShouldFadeFromBlue: true }) FadeFromBlue();
        Search();
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashFigureDisconnected? parameters) => this.parameters = parameters;

    protected override void Enabled()
    {
        connections.OnFigureConnected += FigureConnected;
        connections.OnFlashingRequired += FlashingRequired;
        connections.OnConnectionFailed += SearchAgain;
    }

    protected override void Disabled()
    {
        connections.OnFigureConnected -= FigureConnected;
        connections.OnFlashingRequired -= FlashingRequired;
        connections.OnConnectionFailed -= SearchAgain;
        EndSearch();
    }

    protected override void Close()
    {
        if (!NavigationController.RequestChangeScreen(ReturnScreen, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.None)) return;
        EndSearch();
        Update?.Question.CancelFlashFigure(parameters?.ShouldDisconnectDeviceOnCancel ?? true);
    }

    /// <summary>Searches for this figure only: a closer one has nothing to do with the update.</summary>
    private void Search()
    {
        EndSearch();
        if (Update is not null) endSearch = connections.ConnectToDevice(Update.Figure.DeviceID, this, timeoutDuration: 0);
    }

    private void SearchAgain() => Loop.Next(Phase.EachFrame, () =>
    {
        if (this.Exists() && Object.ActiveInScene && NavigationController.CurrentScreenType == ScreenType) Search();
    });

    private void EndSearch()
    {
        endSearch?.Invoke();
        endSearch = null;
    }

    /// <summary>If this figure connects without needing another update, the update is complete.</summary>
    private void FigureConnected(IFigureModel figure)
    {
        if (figure.DeviceID == Update?.Figure.DeviceID)
            GoOn(UiScreenType.DeviceFlashFinish, TransitionConfigType.PopupOut, TransitionConfigType.None,
                new ScreenParameterDeviceFlashFinish(ReturnScreen));
    }

    private void FlashingRequired(FigureFlashContainer container) =>
        GoOn(UiScreenType.DeviceFlashBegin, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom,
            new ScreenParameterDeviceFlashBegin(ReturnScreen, previousScreen: null, shouldDisconnectDeviceOnCancel: true));

    private void GoOn<T>(UiScreenType next, TransitionConfigType leave, TransitionConfigType arrive, T with) where T : ScreenParameter =>
        Run(AskFromHere(() => NavigationController.RequestChangeScreen(next, leave, arrive, with)));
}

[Template("Screens/DeviceFlashFigureDisconnected", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashFigureDisconnectedTemplate
{
    internal static NavigationScreenDeviceFlashFigureDisconnected Make()
    {
        var stage = UpdateStage.Put("DeviceFlashFigureDisconnected", FigureMood.Sad);
        return stage.Root.Add<NavigationScreenDeviceFlashFigureDisconnected>(screen =>
        {
            screen.ScreenType = UiScreenType.DeviceFlashFigureDisconnected;
            screen.NavigationAnalyticsEvent = "figure_update_disconnected";
            screen.Take(stage);
        });
    }
}
