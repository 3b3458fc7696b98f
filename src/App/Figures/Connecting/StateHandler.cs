using DeviceSdk.Devices;
using Foundation.Logging;
using Stateless;

namespace App.Figures.Connecting;

/// <summary>What the app is doing with figures.</summary>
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

/// <summary>
/// The road of a figure, from the search to its services; the states say themselves what they do. A command that is given
/// while another is carried out waits for its end.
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
        // A command that had to wait may find that its way is gone.
        machine.OnUnhandledTrigger((state, command) => logger.Info($"{command} | {state}: no longer possible"));
        machine.Configure(State.Idling).Permit(Command.Activate, State.Active).Permit(Command.RestoreDevice, State.Active).PermitReentry(Command.Cancel);
    }

    /// <summary>With the new state, before it does anything.</summary>
    public event Action<State>? OnStateChanged;

    public State CurrentState => machine.State;
    public bool IsIn(State state) => machine.IsInState(state);
    public StateMachine<State, Command>.StateConfiguration Configure(State state) => machine.Configure(state);

    /// <summary>A command with what it is about: a device or a figure.</summary>
    public static StateMachine<State, Command>.TriggerWithParameters<T> With<T>(Command command) => new(command);

    /// <summary>False if there is no such way from here.</summary>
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
    /// Answers whether the machine is still where it is now. What arrives for a state that was left gives no commands: it
    /// would disturb the next attempt.
    /// </summary>
    public Func<bool> Here()
    {
        var entry = entries;
        return () => entry == entries;
    }

    public void StartScanning()
    {
        if (CurrentState is not (State.Scanning or State.AwaitingPermissions)) TryFire(Command.Activate);
    }

    /// <summary>Only from the search; a second tap on a card changes nothing.</summary>
    public bool Connect(IZEKODevice device) => CurrentState == State.Scanning && TryFire(Command.Connect, device);
}
