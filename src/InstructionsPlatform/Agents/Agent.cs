using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;

namespace InstructionsPlatform.Agents;

/// <summary>
/// Describes how one kind of agent is built. It stands beside the agent's control as one line and is found by its type:
/// <code>
/// internal sealed class TopPanelAgent() : Agent&lt;ITopPanelControl&gt;(made =>
///     new TopPanelControl(made.Presentation&lt;TopPanelPresentation>(), new(), made.Parent, made.Service&lt;IAudioManager>()));
/// </code>
/// </summary>
public abstract class Agent
{
    private protected Agent(Type request) => Request = request;

    /// <summary>The type of the message that requests this agent.</summary>
    internal Type Request { get; }

    internal abstract void Create(CreateControlEventArgument request, AgentFactory factory);
}

/// <summary>An agent that is requested by the interface of its control alone.</summary>
public abstract class Agent<TControl>(Func<AgentParts, TControl> make) : Agent(typeof(CreateControlEventArgument<TControl>))
    where TControl : class, IControl
{
    internal sealed override void Create(CreateControlEventArgument request, AgentFactory factory) =>
        ((CreateControlEventArgument<TControl>)request).OnComplete(make(new(request, factory)));
}

/// <summary>An agent that is requested with options.</summary>
public abstract class Agent<TControl, TOptions>(Func<AgentParts, TOptions, TControl> make)
    : Agent(typeof(CreateControlEventArgument<TControl, TOptions>))
    where TControl : class, IControl
{
    internal sealed override void Create(CreateControlEventArgument request, AgentFactory factory)
    {
        var asked = (CreateControlEventArgument<TControl, TOptions>)request;
        asked.OnComplete(make(new(request, factory), asked.Options));
    }
}

/// <summary>Gives an agent's constructor the parts that it needs.</summary>
public readonly struct AgentParts(CreateControlEventArgument request, AgentFactory factory)
{
    public IMediator Parent => request.Parent;

    /// <summary>Creates a presentation of this class and places it in the scene and in the sort order.</summary>
    public T Presentation<T>(bool useNaturalScale = false) where T : Presentation =>
        factory.Presentations.Create<T>(request.PresentationRoot, request.SortOrderArgument, useNaturalScale);

    /// <summary>One of the experience's services.</summary>
    public T Service<T>() where T : class => factory.Services.Get<T>();

    /// <summary>One of the experience's services; null where there is none.</summary>
    public T? FindService<T>() where T : class => factory.Services.Find<T>();

    /// <summary>The sounds; null where there are none.</summary>
    public IAudioManager? Sounds => FindService<IAudioManager>();

    /// <summary>The debug settings for developers; where there are none, all of them are off.</summary>
    public DebugSettingsController DebugSettings => FindService<DebugSettingsController>() ?? new();
}
