using Foundation.Logging;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Sets;

/// <summary>Queries on the graph that defines the order of the instructions in a file.</summary>
public static class GraphNodeExtensions
{
    /// <summary>Returns the instructions below a node: first those of nested graphs, then those of choices, then its own.</summary>
    public static List<BINode> GetAllBINodes(this BaseNode? node)
    {
        if (node is BINode instruction) return [instruction];
        var children = ChildrenOf(node);
        return
        [
            .. children.OfType<GraphNode>().SelectMany(static graph => graph.GetAllBINodes()),
            .. children.OfType<ChoiceNode>().SelectMany(static choice => choice.GetAllBINodes()),
            .. children.OfType<BINode>(),
        ];
    }

    /// <summary>Returns all nodes of type <typeparamref name="T"/>, parents before their children.</summary>
    public static IEnumerable<T> GetAllNodes<T>(this BaseNode? rootNode) where T : BaseNode
    {
        IEnumerable<T> own = rootNode is T node ? [node] : [];
        return own.Concat(ChildrenOf(rootNode).SelectMany(static child => child.GetAllNodes<T>()));
    }

    /// <summary>Whether the graph has more than one instruction; otherwise it is ignored.</summary>
    public static bool IsGraphValid(this GraphNode? graph) => graph.GetAllBINodes().Count > 1;

    /// <summary>Returns the instructions without the closing one if that has only one step.</summary>
    public static List<BINode> GetAllBINodesWithSteps(this GraphNode? graph)
    {
        var nodes = graph.GetAllBINodes();
        if (nodes.Count > 0 && graph!.GetEOAHBINode() is { BI.ChronologicalSteps.Count: <= 1 } end) nodes.Remove(end);
        return nodes;
    }

    public static bool EqualsOrContains(this BaseNode? node, BINode instruction) =>
        node is BINode ? node.PersistentId == instruction.PersistentId : ChildrenOf(node).Any(child => child.EqualsOrContains(instruction));

    /// <summary>Returns the instructions that are built before the one with this root, directly or through others.</summary>
    public static IReadOnlyCollection<BuildingInstruction> GetPredecessors(this GraphNode? graph, SubBuild root)
    {
        var dependencies = graph.GetAllNodes<GraphNode>().SelectMany(static one => one.Dependencies).ToList();
        var found = new HashSet<BuildingInstruction>();
        var open = new Queue<BINode>(graph.GetAllBINodes().Where(node => node.BI?.RootSubBuild == root));
        while (open.TryDequeue(out var node))
            foreach (var earlier in dependencies.Where(one => one.Successor.EqualsOrContains(node))
                .SelectMany(static one => one.Predecessor.GetAllBINodes()))
                if (earlier.BI is { } instruction && instruction.RootSubBuild != root && found.Add(instruction)) open.Enqueue(earlier);
        return found;
    }

    /// <summary>Returns the nearest graph above the node; null for the root.</summary>
    public static GraphNode? GetParentGraphNode(this BaseNode node)
    {
        for (var above = node.Parent; above is not null; above = above.Parent)
            if (above is GraphNode graph) return graph;
        return null;
    }

    /// <summary>Returns the last node in the graph's own dependencies.</summary>
    public static BaseNode? GetLastDependencyNode(this GraphNode graph) => graph.Dependencies
        .Select(static dependency => dependency.Successor)
        .FirstOrDefault(successor => successor is { Parent: not null }
            && !graph.Dependencies.Exists(dependency => dependency.Predecessor == successor));

    /// <summary>Returns the instruction that closes the set with a view of the whole model, or null. Call it on the root.</summary>
    public static BINode? GetEOAHBINode(this GraphNode graph)
    {
        if (!IsRoot(graph, nameof(GetEOAHBINode))) return null;
        switch (graph.GetLastDependencyNode())
        {
            case BINode node: return node.BI?.ChronologicalSteps.LastOrDefault() is { EndOnHighViews.Count: > 0 } ? node : null;
            case GraphNode: return null;
            case null:
                ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Generic, "Last dependency node is null.");
                return null;
            case var other:
                ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Generic,
                    $"Root dependency with successor {other.GetType().FullName} is not a BINode or a GraphNode.");
                return null;
        }
    }

    public static bool HasEOAHView(this GraphNode graph) => graph.GetEOAHBINode() is not null;

    public static (Step? Step, EndOnHighView? View) GetEOAHViewAndStepInfo(this GraphNode graph) =>
        graph.GetEOAHBINode()?.BI!.ChronologicalSteps[^1] is { } step ? (step, step.EndOnHighViews[^1]) : default;

    /// <summary>Returns the choice at the end of the graph, or null. Call it on the root.</summary>
    public static ChoiceNode? GetRootChoiceNode(this GraphNode graph) =>
        IsRoot(graph, "HasRootChoice") ? graph.GetLastDependencyNode() as ChoiceNode : null;

    public static bool HasRootChoice(this GraphNode graph) => graph.GetRootChoiceNode() is not null;

    private static List<BaseNode> ChildrenOf(BaseNode? node) => node switch
    {
        GraphNode graph => graph.Children,
        ChoiceNode choice => choice.Children,
        _ => [],
    };

    private static bool IsRoot(GraphNode graph, string caller)
    {
        if (graph.Parent is null) return true;
        ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic,
            $"{caller} was called on a GraphNode that isn't the root of the graph. This method should only be called on the root node.");
        return false;
    }
}
