using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>
/// Pairs the hub's feedback with the commands sent. The hub does not say which command it means: the outcomes that the
/// <see cref="ServiceStateMachine"/> reads from its feedback belong to the oldest ones.
/// </summary>
internal sealed class ServiceCommandTracker : IServiceStateMachineListener
{
    private const int SERVICE_QUEUE_SIZE = 2;

    private static readonly ILog log = LogManager.GetLogger<ServiceCommandTracker>();

    private readonly Action onReadyForNextCommand;
    private readonly ServiceStateMachine stateMachine;
    private CommandCompletionQueue commandCompletionActions = new();

    public ServiceCommandTracker(Action onReadyForNextCommand) =>
        (this.onReadyForNextCommand, stateMachine) = (onReadyForNextCommand, new(this));

    public bool HasRoomForMoreQueued => commandCompletionActions.Count < SERVICE_QUEUE_SIZE;

    public void CommandSent(Action<bool>? completionAction, ObservablePacketDropFeedback observableFeedback) =>
        commandCompletionActions.Enqueue(observableFeedback, completionAction);

    public void FeedbackReceived(byte feedback) => stateMachine.HandleEvent((ServiceStateMachine.InEvent)(feedback & 0x1F));

    /// <summary>Fails all commands that were sent: none of them will be answered any more.</summary>
    public void Clear()
    {
        stateMachine.Clear();
        var lost = commandCompletionActions;
        commandCompletionActions = new(); // first, as a completion can send again
        while (lost.TryDequeue(out var completionAction)) completionAction?.Invoke(false);
    }

    void IServiceStateMachineListener.OnCommandDone(bool isCompleted)
    {
        if (!commandCompletionActions.TryDequeue(out var completionAction))
        {
            log.Info("Non-existent command completed - queue is extra empty.");
            return;
        }
        completionAction?.Invoke(isCompleted);
        if (HasRoomForMoreQueued) onReadyForNextCommand();
    }
}
