/*
 * Keeps the completion actions of sent commands in sending order and links each to the drop
 * feedback of its packet. An element subscribes to its feedback when it is enqueued. It leaves
 * either through a dequeue, where the caller runs the action, or through a drop, where the element
 * itself runs it with false.
 */
using DeviceSdk.Devices;
using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>Passes on that a packet was dropped, to one observer.</summary>
internal sealed class ObservablePacketDropFeedback : IPacketDropFeedback
{
    private static readonly ILog log = LogManager.GetLogger<ObservablePacketDropFeedback>();

    private Action? onDropped;

    /// <summary>
    /// Holds a single observer: a second call replaces the first.
    /// </summary>
    public void Subscribe(Action action) => onDropped = action;
    public void Unsubscribe() => onDropped = null;

    public void OnDropped()
    {
        if (onDropped is { } observer) observer();
        else log.Error("Packet OnDropped is lost - no observer!");
    }
}

/// <summary>What to call when the commands on their way end, the oldest first. One whose packet is dropped leaves by itself.</summary>
internal sealed class CommandCompletionQueue
{
    private readonly LinkedList<Element> elements = [];

    public int Count => elements.Count;
    public bool IsEmpty => Count == 0;

    public void Enqueue(ObservablePacketDropFeedback observable, Action<bool>? completionAction) =>
        elements.AddLast(new Element(this, observable, completionAction));

    public Action<bool>? Dequeue() =>
        TryDequeue(out var completionAction)
            ? completionAction
            : throw new InvalidOperationException("Invalid state: Dequeueing an empty queue.");

    /// <summary>
    /// The return value tells whether there was an element. True with a null action means that the
    /// command had none.
    /// </summary>
    public bool TryDequeue(out Action<bool>? completionAction)
    {
        var oldest = elements.First?.Value;
        oldest?.Remove();
        completionAction = oldest?.CompletionAction;
        return oldest is not null;
    }

    private sealed class Element
    {
        private readonly CommandCompletionQueue queue;
        private readonly ObservablePacketDropFeedback observable;

        public Element(CommandCompletionQueue queue, ObservablePacketDropFeedback observable, Action<bool>? completionAction)
        {
            (this.queue, this.observable, CompletionAction) = (queue, observable, completionAction);
            observable.Subscribe(OnDropped);
        }

        public Action<bool>? CompletionAction { get; }

        public void Remove()
        {
            queue.elements.Remove(this);
            // Without this, a drop reported after the dequeue would complete the command a second
            // time.
            observable.Unsubscribe();
        }

        private void OnDropped()
        {
            // Leaves the queue before the action runs, so that an action which looks at the queue
            // or enqueues again does not meet this element.
            Remove();
            CompletionAction?.Invoke(false);
        }
    }
}
