using App.Figures.Connecting;
using App.Figures.Connecting.Screens;
using App.Figures.Pictures;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Objects;

namespace App.Figures.Updating.Screens;

/// <summary>Tells the user to connect a figure again that does not reconnect by itself.</summary>
public sealed class NavigationScreenDeviceConnectAgain : NavigationScreenGeneric<ScreenParameterDeviceConnectAgain>
{
    private IConnectionStateManager connections = null!;
    private ScreenParameterDeviceConnectAgain parameters = new(FigureType.Pelto);

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Label Body { get; set; } = null!;
    [field: Designed] public Label DoNotTurnOff { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Button ConnectAgainButton { get; set; } = null!;

    public override bool CanComeBack => false;

    /// <summary>Another attempt would fail, too, until they make room.</summary>
    private bool AreOthersConnected => parameters.Trouble == FriendshipTrouble.TwoAreConnected;

    public void InjectDependencies(IConnectionStateManager connections) => this.connections = connections;

    public override void OnTransitionInStart()
    {
        var (figureType, trouble, friend) = (parameters.FigureType, parameters.Trouble, parameters.Friend);
        FigureCollection.ToggleFigure(figureType);
        FigureCollection.InitializeBellyScreenOnFigure(figureType);
        var labels = FigureLabelGetter.GetFigureLabels(figureType);
        var again = labels.ReconnectLabels;
        Title.ShowComposed(() => FriendshipTexts.Title(trouble, friend, figureType) ?? again.BleConnectAgainTitle.Localize());
        Body.ShowComposed(() => FriendshipTexts.Body(trouble) ?? again.BleConnectAgainBody.Localize());
        DoNotTurnOff.Object.Parent!.Active = trouble is not (FriendshipTrouble.AreNotFriends or FriendshipTrouble.TwoAreConnected);
        ConnectAgainButton.Label().Get<Localize>()!.SetTerm(
            AreOthersConnected ? "MOSK_SETTINGS/Disconnect" : "MOSK_DEVICE_UPDATE/Connect Again");
        DoNotTurnOff.ShowComposed(() => labels.UpdateLabels.DoNotTurnFigureOff.Localize());
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceConnectAgain? parameters) =>
        this.parameters = parameters ?? this.parameters;

    protected override void Created()
    {
        ConnectAgainButton.Clicked += () =>
        {
            if (NavigationController.RequestChangeScreen(UiScreenType.DeviceRoster) && AreOthersConnected)
                connections.DisconnectAllDevices();
        };
        CloseButton.Clicked += () =>
            NavigationController.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.SlideOutToTop, TransitionConfigType.Appear);
    }
}

[Template("Screens/ConnectAgain", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceConnectAgainTemplate
{
    internal static NavigationScreenDeviceConnectAgain Make()
    {
        var stage = UpdateStage.Put("ConnectAgain", FigureMood.Friendly);
        var close = stage.Root.PutBackButton(LineIcon.Cross);
        var (title, body) = (stage.PutTitle(), stage.PutBody("Information"));
        var warning = stage.PutWarning();
        var again = stage.PutAction("ConnectAgainButton", "MOSK_DEVICE_UPDATE/Connect Again", FigureIcons.Connect);
        return stage.Root.Add<NavigationScreenDeviceConnectAgain>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ConnectAgain, "figure_connect_again");
            stage.Prepare(screen);
            screen.FigureCollection = stage.Figures;
            screen.Title = title;
            screen.Body = body;
            screen.DoNotTurnOff = warning;
            (screen.CloseButton, screen.ConnectAgainButton) = (close, again);
        });
    }
}
