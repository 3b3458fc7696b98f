using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Toys;

namespace FigureSimulator.Hubs;

/// <summary>
/// A port runs one command and keeps one more waiting. Each change is told in one byte: what became of the commands,
/// and what room there is.
/// </summary>
/// <param name="start">Starts a command and answers how many seconds it runs; 0 when it is done at once.</param>
/// <param name="end">Called when a command has run its time.</param>
internal sealed class CommandBuffer(Func<MessagePortOutputCommand, double> start, Action end, Action<int> tell)
{
    private const int BusyEmpty = 1, Completed = 2, Discarded = 4, Idle = 8, BusyFull = 16;
    private const byte ExecuteImmediately = 0x10;

    private Routine? running;
    private MessagePortOutputCommand? waiting;

    /// <summary>False when there is no room.</summary>
    public bool Accept(MessagePortOutputCommand command)
    {
        if ((command.startupAndCompletion & ExecuteImmediately) == 0 && running is not null)
        {
            if (waiting is not null) return false;
            waiting = command;
            tell(BusyFull);
            return true;
        }
        var replaced = running is null ? 0 : Discarded;
        Clear();
        tell(replaced | (GoesOn(command) ? BusyEmpty : Completed | Idle));
        return true;
    }

    public void Clear()
    {
        running?.Stop();
        (running, waiting) = (null, null);
    }

    private bool GoesOn(MessagePortOutputCommand command)
    {
        var seconds = start(command);
        if (seconds <= 0) return false;
        running = Later.In(seconds, Finish);
        return true;
    }

    private void Finish()
    {
        var next = waiting;
        (running, waiting) = (null, null);
        end();
        tell(next is not null && GoesOn(next) ? Completed | BusyEmpty : Completed | Idle);
    }
}
