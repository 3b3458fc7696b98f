using Engine;

namespace InstructionsPlatform.Agents;

/// <summary>Builds every agent that somebody asks for. The experience hands it all requests that reach the root.</summary>
public sealed class AgentFactory(PresentationFactory presentations, DependencyContainer services)
{
    [OutlivesRun("they hold nothing but how agents are made")]
    private static readonly Lazy<Dictionary<Type, Agent>> agents = new(Find);

    internal PresentationFactory Presentations => presentations;
    internal DependencyContainer Services => services;

    /// <summary>The one who asked has the new agent when this returns.</summary>
    public void Create(CreateControlEventArgument request)
    {
        if (!agents.Value.TryGetValue(request.GetType(), out var agent))
        {
            if (request.IsOptional) return;
            throw new ArgumentOutOfRangeException(nameof(request), $"Received unexpected create control event of type: {request.GetType().FullName}");
        }
        agent.Create(request, this);
    }

    /// <summary>Where a product has an agent of its own for a request, it comes in place of the platform's.</summary>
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
