using InstructionsPlatform.Services.Tracking;
using InstructionsPlatform.Settings;

namespace InstructionsPlatform.Agents;

/// <summary>
/// How one kind of agent is put together. Stands beside the agent's control as one line and is found by its type:
/// <code>
/// internal sealed class TopPanelAgent() : Agent&lt;ITopPanelControl&gt;(made =>
///     new TopPanelControl(made.Presentation&lt;TopPanelPresentation>(), new(), made.Parent, made.Service&lt;IAudioManager>()));
/// </code>
/// </summary>
public abstract class Agent
{
    private protected Agent(Type request) => Request = request;

    /// <summary>The message that asks for it.</summary>
    internal Type Request { get; }

    internal abstract void Create(CreateControlEventArgument request, AgentFactory factory);
}

/// <summary>An agent that is asked for by its control's interface alone.</summary>
public abstract class Agent<TControl>(Func<AgentParts, TControl> make) : Agent(typeof(CreateControlEventArgument<TControl>))
    where TControl : class, IControl
{
    internal sealed override void Create(CreateControlEventArgument request, AgentFactory factory) =>
        ((CreateControlEventArgument<TControl>)request).OnComplete(make(new(request, factory)));
}

/// <summary>An agent that is asked for with options.</summary>
public abstract class Agent<TControl, TOptions>(Func<AgentParts, TOptions, TControl> make) : Agent(typeof(CreateControlEventArgument<TControl, TOptions>))
    where TControl : class, IControl
{
    internal sealed override void Create(CreateControlEventArgument request, AgentFactory factory)
    {
        var asked = (CreateControlEventArgument<TControl, TOptions>)request;
        asked.OnComplete(make(new(request, factory), asked.Options));
    }
}

/// <summary>What an agent under construction can be made of.</summary>
public readonly struct AgentParts(CreateControlEventArgument request, AgentFactory factory)
{
    public IMediator Parent => request.Parent;

    /// <summary>A new presentation of this class, at its place in the scene and in the sort order.</summary>
    public T Presentation<T>(bool useNaturalScale = false) where T : Presentation =>
        factory.Presentations.Create<T>(request.PresentationRoot, request.SortOrderArgument, useNaturalScale);

    /// <summary>One of the experience's services.</summary>
    public T Service<T>() where T : class => factory.Services.Get<T>();

    /// <summary>Takes what is worth counting; where no experience counts, nothing comes of it.</summary>
    public ITrackingService Tracking => factory.Services.Find<ITrackingService>() ?? new NoTrackingService();

    /// <summary>The developers' switches, all off where there are none.</summary>
    public DebugSettingsController DebugSettings => factory.Services.Find<DebugSettingsController>() ?? new();
}
