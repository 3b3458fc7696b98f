using App.Counts;
using App.Toys;
using DeviceSdk.Devices;
using Foundation.Logging;
using Stateless;

namespace App.Figures.Connecting;

/// <summary>
/// Connects one figure: first the device, then its services. The figure's versions are checked in between. Whatever ends this before the
/// services are there also ends the connection, because nothing else in the app knows of it.
/// </summary>
internal sealed class ConnectingStates
{
    private const int MaximumNumberOfRetries = 3;
    private const int IdLength = 4;

    private readonly IMoskLogger logger = new MoskLogger<ConnectingStates>();
    private readonly StateHandler states;
    private readonly Action onConnectionFailed;
    private readonly Action<IFigureModel> onFigureConnected;
    private IFigureModel? figureToConnect;

    /// <summary>Whether the figure was connected completely before. It is updated again, and stays connected without that.</summary>
    private bool isRestored;

    public ConnectingStates(StateHandler states, IConnectionHandler connections, Action onConnectionFailed,
        Action<IFigureModel> onFigureConnected)
    {
        (this.states, this.onConnectionFailed, this.onFigureConnected) = (states, onConnectionFailed, onFigureConnected);

        states.Configure(State.Connecting).SubstateOf(State.Active)
            .Permit(Command.Connect, State.ConnectingBLE)
            .Permit(Command.CancelRestore, State.Idling)
            .Ignore(Command.Activate) // a search continues after the connection, and does not break it off
            .OnEntryFrom(StateHandler.With<IZEKODevice>(Command.Connect), device =>
            {
                logger.Info("ConnectingState.OnEntry");
                (figureToConnect, isRestored) =
                    (new FigureModel(device, FigureConstants.GetFigureConstants(device.SystemDeviceNumber)), false);
                states.TryFire(Command.Connect, figureToConnect);
            })
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.RestoreDevice), figure => (figureToConnect, isRestored) = (figure, true))
            .OnExit(Leave);

        states.Configure(State.ConnectingBLE).SubstateOf(State.Connecting)
            .Permit(Command.ConnectServices, State.ConnectingServices)
            .Permit(Command.EnsureDeviceVersions, State.EnsuringDeviceVersions)
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.Connect), figure =>
            {
                logger.Info("ConnectingBLEState.OnEntry");
                connections.ConnectZekoDevice(figure, connected => LinkCompleted(figure, connected));
            })
            .OnExit(TellIfBrokenOff);

        states.Configure(State.ConnectingServices).SubstateOf(State.Connecting)
            .Permit(Command.Continue, State.Idling)
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.ConnectServices), figure =>
            {
                logger.Debug("ConnectingServicesState.OnEntry");
                AnalyticsEventBus.NavigationEvent.Publish("ble_connect_success");
                ConnectServices(figure, attempt: 1);
            })
            .OnExit(transition =>
            {
                logger.Debug("ConnectingServicesState.OnExit");
                TellIfBrokenOff(transition);
            });
    }

    private void TellIfBrokenOff(StateMachine<State, Command>.Transition transition)
    {
        if (transition.IsBrokenOff) onConnectionFailed();
    }

    private void Leave(StateMachine<State, Command>.Transition transition)
    {
        logger.Info($"ConnectingState.OnExit with command: {transition.Trigger}");
        var figure = figureToConnect;
        figureToConnect = null; // its late results no longer count
        if (transition.Trigger == Command.Cancel || transition.IsBrokenOff && !isRestored) figure?.Disconnect();
    }

    private void LinkCompleted(IFigureModel figure, bool connected)
    {
        if (figure != figureToConnect)
        {
            if (connected) figure.Disconnect();
        }
        else if (!connected) states.TryFire(Command.Cancel);
        else
        {
            var name = DeviceInfoSerializer.DeserializedDeviceInfo(figure.DeviceName);
            if (name.DeviceID.Length == 0) name = name with { DeviceID = DeviceIdGenerator.GenerateRandomString(IdLength) };
            figure.SetName(DeviceInfoSerializer.SerializedDeviceInfo(name));
            states.TryFire(Command.EnsureDeviceVersions, figure);
        }
    }

    private void ConnectServices(IFigureModel figure, int attempt) => figure.ActivateEventModeOnGameEngine()
        .Then(figure.TryActivateFriendshipService)
        .Then(static friendship =>
            friendship.RequestFigureFriendshipStatus(static party => party == FriendshipServiceAccess.FriendshipSystemType.App))
        .Then(() =>
        {
            if (figure != figureToConnect) return;
            logger.Info("Figure connected successfully, awaiting friendship manager");
            AnalyticsEventBus.NavigationEvent.Publish("services_connect_success");
            states.TryFire(Command.Continue);
            onFigureConnected(figure);
        })
        .Catch(error =>
        {
            if (figure != figureToConnect) return;
            logger.Error("The figure's services could not be connected", error);
            if (attempt < MaximumNumberOfRetries)
            {
                logger.Warning($"Couldn't establish services. Retries: ({attempt} < {MaximumNumberOfRetries}).");
                ConnectServices(figure, attempt + 1);
                return;
            }
            logger.Error($"Reached maximum number of retries ({MaximumNumberOfRetries}), connection failed.");
            states.TryFire(Command.Cancel);
        });
}
