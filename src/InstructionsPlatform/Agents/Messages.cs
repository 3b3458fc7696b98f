namespace InstructionsPlatform.Agents;

/// <summary>A message on its way up the tree of agents. Its class tells what happened, its properties contain the details.</summary>
public abstract class EventArgument;

/// <summary>Receives messages from below: a control, or the experience at the root of all agents.</summary>
public interface IMediator
{
    void Notify(EventArgument argument);
}
