using Foundation.Logging;

namespace DeviceSdk.Services;

internal interface IServiceStateMachineListener
{
    void OnCommandDone(bool isCompleted);
}

/// <summary>
/// Follows the hub's command buffer, which holds one running and one waiting command. Each feedback tells its new state;
/// what became of the commands follows from the one before.
/// </summary>
internal sealed class ServiceStateMachine(IServiceStateMachineListener listener)
{
    private static readonly ILog log = LogManager.GetLogger<ServiceStateMachine>();

    private State state = State.Idle;

    public enum State { Idle, BusyEmpty, BusyFull }

    [Flags]
    public enum InEvent { BusyEmpty = 1, Completed = 2, Discarded = 4, Idle = 8, BusyFull = 16 }

    public bool IsCommandInProgress => state != State.Idle;
    public bool IsBufferFull => state == State.BusyFull;

    public void Clear() => state = State.Idle;

    public void HandleEvent(InEvent happened)
    {
        (state, var outcomes) = Next(happened);
        foreach (var isCompleted in outcomes) listener.OnCommandDone(isCompleted);
    }

    /// <summary>The new state, and the outcomes of the oldest commands.</summary>
    private (State, bool[]) Next(InEvent happened)
    {
        if (state == State.Idle && happened == (InEvent.Discarded | InEvent.Idle))
            log.Info($"Non-existent command discarded - hub non-compliance detected : {happened}");
        return (state, happened) switch
        {
            (State.Idle, InEvent.BusyEmpty) => (State.BusyEmpty, []),
            (State.Idle, InEvent.Completed | InEvent.Idle) => (State.Idle, [true]),
            (State.Idle, InEvent.Discarded | InEvent.Idle) => (State.Idle, []),
            (State.BusyEmpty, InEvent.BusyEmpty | InEvent.Discarded) => (State.BusyEmpty, [false]),
            (State.BusyEmpty, InEvent.Completed | InEvent.Idle) => (State.Idle, [true]),
            (State.BusyEmpty, InEvent.Discarded | InEvent.Idle) => (State.Idle, [false]),
            (State.BusyEmpty, InEvent.Completed | InEvent.Discarded | InEvent.Idle) => (State.Idle, [false, true]),
            (State.BusyEmpty, InEvent.BusyFull) => (State.BusyFull, []),
            (State.BusyFull, InEvent.BusyEmpty | InEvent.Completed) => (State.BusyEmpty, [true]),
            (State.BusyFull, InEvent.BusyEmpty | InEvent.Discarded) => (State.BusyEmpty, [false, false]),
            (State.BusyFull, InEvent.Completed | InEvent.Idle) => (State.Idle, [true, true]),
            (State.BusyFull, InEvent.Discarded | InEvent.Idle) => (State.Idle, [false, false]),
            (State.BusyFull, InEvent.Completed | InEvent.Discarded | InEvent.Idle) => (State.Idle, [false, false, true]),
            _ => throw new ArgumentException($"Unexpected event: {happened} in state: {state}"),
        };
    }
}
