using App.AccountService;
using App.Audio;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Objects;
using Foundation.Logging;

namespace App.Settings;

/// <summary>The connected figures, each on its own panel, and the settings. It follows the connections also while it is hidden.</summary>
public sealed class NavigationScreenPeltoAndSettings : NavigationScreenBase
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenPeltoAndSettings>();
    private IFigureModelManager figureModelManager = null!;
    private IUIManagerFacade uiManagerFacade = null!;

    [Designed] public Button backButton = null!;

    /// <summary>In the order in which they are filled.</summary>
    [Designed] public PeltoPanel[] peltoPanels = [];

    public void InjectDependencies(IFigureModelManager figureModelManager, IUIManagerFacade uiManagerFacade)
    {
        (this.figureModelManager, this.uiManagerFacade) = (figureModelManager, uiManagerFacade);
        figureModelManager.ConnectedSubscription.Subscribe(OnConnectionChanged);
        Own(FeedbackEventBus.OnBeginLevelPlay.Subscribe(OnLevelPlayStarted));
    }

    public override void Return() =>
        Return(TransitionConfigType.PeltoMenuOverviewOut, TransitionConfigType.None);

    public override void OnTransitionInStart() => SetupReturnScreens();

    public void OnConnectionChanged(string deviceId, FigureConnectedState state)
    {
        logger.Info($"PeltoAndSettings: device {deviceId} changed connected state to {state.IsConnected}");
        var seat = Array.Find(peltoPanels, panel => panel.GetDeviceId == deviceId)
            ?? Array.Find(peltoPanels, static panel => !panel.HasConnectedDevice);
        if (seat is null) logger.Warning($"All seats are taken! Can't find a place for: {deviceId}");
        else if (state.IsConnected) seat.SetDeviceConnected(deviceId, state.FigureType);
        else seat.SetDeviceDisconnected(deviceId);
        HighlightFirstFreeSeat();
    }

    /// <summary>Closes the account service's window, which would cover the level.</summary>
    public void OnLevelPlayStarted() => uiManagerFacade.CloseCurrentWindow();

    protected override void Created()
    {
        backButton.Clicked += Return;
        HighlightFirstFreeSeat();
    }

    protected override void Destroyed() => figureModelManager.ConnectedSubscription.Unsubscribe(OnConnectionChanged);

    /// <summary>A screen has one main button, even if both figures are missing.</summary>
    private void HighlightFirstFreeSeat()
    {
        var first = Array.Find(peltoPanels, static panel => !panel.HasConnectedDevice);
        foreach (var panel in peltoPanels) panel.connectButton.Look = panel == first ? ButtonLook.Main : ButtonLook.Second;
    }

    private void SetupReturnScreens()
    {
        foreach (var panel in peltoPanels) (panel.ReturnScreen, panel.PeltoAndSettings) = (NavigationController.WayBack, Object);
    }
}
