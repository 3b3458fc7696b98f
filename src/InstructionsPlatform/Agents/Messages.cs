namespace InstructionsPlatform.Agents;

/// <summary>A message on its way up the tree of agents. Its class says what happened, its fields the rest.</summary>
public abstract class EventArgument;

/// <summary>Takes messages from below: a control, or the experience at the root of all agents.</summary>
public interface IMediator
{
    void Notify(EventArgument argument);
}
