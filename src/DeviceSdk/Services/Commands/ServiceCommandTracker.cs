using DeviceSdk.Devices;
using Foundation.Logging;

namespace DeviceSdk.Services.Commands;

/// <summary>
/// Pairs the hub's feedback with the commands sent. The hub does not say which command it means: it tells the state of
/// its buffer, of one running and one waiting command, and the outcomes belong to the oldest ones.
/// </summary>
internal sealed class ServiceCommandTracker(Action onReadyForNextCommand)
{
    private const int SERVICE_QUEUE_SIZE = 2;

    private static readonly ILog log = LogManager.GetLogger<ServiceCommandTracker>();

    private readonly List<SentCommand> sent = []; // the oldest first
    private State state = State.Idle;

    private enum State { Idle, BusyEmpty, BusyFull }

    [Flags]
    private enum InEvent { BusyEmpty = 1, Completed = 2, Discarded = 4, Idle = 8, BusyFull = 16 }

    public bool HasRoomForMoreQueued => sent.Count < SERVICE_QUEUE_SIZE;

    public SentCommand NewCommand(Action<bool>? completionAction) => new(this, completionAction);
    public void CommandSent(SentCommand command) => sent.Add(command);

    public void FeedbackReceived(byte feedback)
    {
        var happened = (InEvent)(feedback & 0x1F);
        (state, var outcomes) = Next(happened);
        foreach (var isCompleted in outcomes) OnCommandDone(isCompleted);
    }

    /// <summary>Nothing sent before will be answered any more.</summary>
    public void Clear()
    {
        state = State.Idle;
        var lost = sent.ToArray();
        sent.Clear(); // first, as a completion can send again
        foreach (var command in lost) command.Complete(false);
    }

    /// <summary>The buffer's new state and the outcomes that its feedback tells, of the oldest command first.</summary>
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
            _ => throw new InvalidOperationException($"Unexpected event: {happened} in state: {state}"),
        };
    }

    private void OnCommandDone(bool isCompleted)
    {
        if (sent.Count == 0)
        {
            log.Info("Non-existent command completed - queue is extra empty.");
            return;
        }
        var oldest = sent[0];
        sent.RemoveAt(0);
        oldest.Complete(isCompleted);
        if (sent.Count < SERVICE_QUEUE_SIZE) onReadyForNextCommand();
    }

    private void OnDropped(SentCommand command)
    {
        if (sent.Remove(command)) command.Complete(false);
        else log.Error("Packet OnDropped is lost - no observer!");
    }

    /// <summary>A command on its way; it hears itself when its packet is dropped.</summary>
    public sealed class SentCommand(ServiceCommandTracker tracker, Action<bool>? completionAction) : IPacketDropFeedback
    {
        public void OnDropped() => tracker.OnDropped(this);
        public void Complete(bool isCompleted) => completionAction?.Invoke(isCompleted);
    }
}
