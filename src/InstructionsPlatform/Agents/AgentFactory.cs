using Engine;

namespace InstructionsPlatform.Agents;

/// <summary>Creates agents on request. The experience passes it all requests that reach the root.</summary>
public sealed class AgentFactory(PresentationFactory presentations, DependencyContainer services)
{
    [OutlivesRun("they hold nothing but how agents are made")]
    private static readonly Lazy<Dictionary<Type, Agent>> agents = new(Find);

    internal PresentationFactory Presentations => presentations;
    internal DependencyContainer Services => services;

    /// <summary>Creates the agent. The sender's callback has received it when this returns.</summary>
    public void Create(CreateControlEventArgument request)
    {
        if (!agents.Value.TryGetValue(request.GetType(), out var agent))
        {
            if (request.IsOptional) return;
            throw new ArgumentOutOfRangeException(nameof(request),
                $"Received unexpected create control event of type: {request.GetType().FullName}");
        }
        agent.Create(request, this);
    }

    /// <summary>Maps each request type to its agent. An agent of the product replaces the platform's one for the same request.</summary>
    private static Dictionary<Type, Agent> Find()
    {
        var found = new Dictionary<Type, Agent>();
        foreach (var type in HouseTypes.All.Where(type => type.IsSubclassOf(typeof(Agent)) && !type.IsAbstract)
            .OrderBy(type => type.Assembly != typeof(Agent).Assembly))
        {
            var agent = (Agent)Activator.CreateInstance(type, nonPublic: true)!;
            found[agent.Request] = agent;
        }
        return found;
    }
}
