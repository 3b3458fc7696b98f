using Engine.Objects;

namespace InstructionsPlatform.Agents;

/// <summary>Asks the root for an agent. The type of the request determines the agent.</summary>
public abstract class CreateControlEventArgument : EventArgument
{
    /// <summary>The parent of the agent's user interface.</summary>
    public UiRect? PresentationRoot { get; init; }
    public SortOrderArgument? SortOrderArgument { get; init; }
    public required IMediator Parent { get; init; }

    /// <summary>Whether the sender accepts that there is no such agent.</summary>
    public bool IsOptional { get; init; }
}

/// <summary>Asks for the agent whose control implements <typeparamref name="TControl"/>.</summary>
public class CreateControlEventArgument<TControl> : CreateControlEventArgument where TControl : class, IControl
{
    public Action<TControl> OnComplete { get; set; } = static _ => { };
}

/// <summary>Asks for an agent that needs options when it is created.</summary>
public sealed class CreateControlEventArgument<TControl, TOptions> : CreateControlEventArgument<TControl> where TControl : class, IControl
{
    public required TOptions Options { get; init; }
}
