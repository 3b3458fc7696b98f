using DeviceSdk.Devices;
using Foundation.Logging;
using Stateless;

namespace App.Figures.Connecting;

/// <summary>The steps of searching, connecting and updating figures.</summary>
public enum State
{
    Idling = 0,
    AwaitingPermissions = 1,
    Scanning = 2,
    ConnectingBLE = 3,
    ConnectingServices = 4,
    FlashingDevice = 5,
    CheckingVersions = 6,
    EnsuringDeviceVersions = 7,
    Connecting = 8,
    Active = 9,
}

public enum Command
{
    Scan = 0,
    Cancel = 1,
    Connect = 2,
    Continue = 3,
    ConnectServices = 4,
    CheckVersions = 5,
    FlashDevice = 6,
    RestoreDevice = 7,
    EnsureDeviceVersions = 8,
    CancelRestore = 9,
    AwaitPermissions = 10,
    Activate = 11,
}

internal static class Transitions
{
    extension(StateMachine<State, Command>.Transition transition)
    {
        /// <summary>Whether the connection ends here before the figure's services are there.</summary>
        public bool IsBrokenOff => transition.Trigger is Command.Cancel or Command.CancelRestore or Command.AwaitPermissions;
    }
}

/// <summary>
/// The state machine for a figure's connection, from the scan to its services. The actions are defined by the classes of the
/// states. A command that is given during another one is executed after it.
/// </summary>
public sealed class StateHandler
{
    private readonly IMoskLogger logger = new MoskLogger<StateHandler>();
    private readonly StateMachine<State, Command> machine = new(State.Idling, FiringMode.Queued);
    private int entries;

    public StateHandler()
    {
        machine.OnTransitioned(transition =>
        {
            entries++;
            logger.Info($"{transition.Trigger} | {transition.Source} => {transition.Destination}");
            OnStateChanged?.Invoke(transition.Destination);
        });
        // A queued command may no longer be allowed when it is executed.
        machine.OnUnhandledTrigger((state, command) => logger.Info($"{command} | {state}: no longer possible"));
        machine.Configure(State.Idling).Permit(Command.Activate, State.Active).Permit(Command.RestoreDevice, State.Active)
            .PermitReentry(Command.Cancel)
            .OnEntry(() => logger.Info("IdlingState.OnEntry"))
            .OnExit(() => logger.Info("IdlingState.OnExit"));
    }

    /// <summary>Raised with the new state before the state's actions begin.</summary>
    public event Action<State>? OnStateChanged;

    public State CurrentState => machine.State;
    public bool IsIn(State state) => machine.IsInState(state);
    public StateMachine<State, Command>.StateConfiguration Configure(State state) => machine.Configure(state);

    /// <summary>Creates a command with a parameter: a device or a figure.</summary>
    public static StateMachine<State, Command>.TriggerWithParameters<T> With<T>(Command command) => new(command);

    /// <summary>Returns false if the command is not allowed in the current state.</summary>
    public bool TryFire(Command command)
    {
        if (!machine.CanFire(command)) return false;
        machine.Fire(command);
        return true;
    }

    public bool TryFire<T>(Command command, T about)
    {
        if (!machine.CanFire(command)) return false;
        machine.Fire(With<T>(command), about);
        return true;
    }

    /// <summary>
    /// Returns a function that tells whether the state machine is still in its current state. Late results for a previous
    /// state must not fire commands, because they would disturb the next attempt.
    /// </summary>
    public Func<bool> Here()
    {
        var entry = entries;
        return () => entry == entries;
    }

    /// <summary>Has no effect while a figure is being connected: whoever searches tries again afterwards.</summary>
    public void StartScanning()
    {
        if (CurrentState is not (State.Scanning or State.AwaitingPermissions)) TryFire(Command.Activate);
    }

    /// <summary>Connects a device while scanning; has no effect in other states, such as after a second tap on a card.</summary>
    public bool Connect(IZEKODevice device) => CurrentState == State.Scanning && TryFire(Command.Connect, device);
}
