using Engine.Layout;

namespace InstructionsPlatform.Agents;

/// <summary>Asks the root for an agent. The request's own type says which one.</summary>
public abstract class CreateControlEventArgument : EventArgument
{
    /// <summary>The agent's user interface goes below this.</summary>
    public UiRect? PresentationRoot { get; init; }
    public SortOrderArgument? SortOrderArgument { get; init; }
    public required IMediator Parent { get; init; }

    /// <summary>The one who asks can do without it, where there is no such agent.</summary>
    public bool IsOptional { get; init; }
}

/// <summary>Asks for the agent that has this face.</summary>
public class CreateControlEventArgument<TControl> : CreateControlEventArgument where TControl : class, IControl
{
    public Action<TControl> OnComplete { get; set; } = static _ => { };
}

/// <summary>The same with what the agent needs to know at its making.</summary>
public sealed class CreateControlEventArgument<TControl, TOptions> : CreateControlEventArgument<TControl> where TControl : class, IControl
{
    public required TOptions Options { get; init; }
}
