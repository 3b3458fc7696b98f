using InstructionsLibrary.Instructions;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Tests.Sets;

public sealed class GraphTests
{
    [Fact]
    public void Instructions_of_nested_graphs_and_choices_come_first()
    {
        var a = Node("a");
        var b = Node("b");
        var d = Node("d");
        var e = Node("e");
        var f = Node("f");
        var (graph, choice) = (Under(new GraphNode(), b), Under(new ChoiceNode(), d, e));
        var root = Under(new GraphNode(), a, graph, choice, f);
        Assert.Equal([b, d, e, a, f], root.GetAllBINodes());
        Assert.Equal([a, b, d, e, f], root.GetAllNodes<BINode>());
        Assert.Same(root, graph.GetParentGraphNode());
        Assert.True(root.EqualsOrContains(b));
        Assert.False(choice.EqualsOrContains(b));
        Assert.Equal((true, false, false), (root.IsGraphValid(), graph.IsGraphValid(), ((GraphNode?)null).IsGraphValid()));
    }

    [Fact]
    public void The_end_of_the_graph_closes_the_set_or_lets_choose()
    {
        var (a, b, end) = (Node("a"), Node("b"), Node("end", closes: true));
        var root = Under(new GraphNode(), a, b, end);
        root.Dependencies = [new() { Predecessor = a, Successor = b }, new() { Predecessor = b, Successor = end }];
        Assert.Same(end, root.GetEOAHBINode());
        Assert.Equal([a, b], root.GetAllBINodesWithSteps());
        Assert.Same(end.BI!.ChronologicalSteps[0], root.GetEOAHViewAndStepInfo().Step);
        Assert.False(root.HasRootChoice());

        var choice = Under(new ChoiceNode(), Node("c"), Node("d"));
        Under(root, choice);
        root.Dependencies = [new() { Predecessor = a, Successor = choice }];
        using var log = new HeardLog();
        Assert.Null(root.GetEOAHBINode());
        Assert.Same(choice, root.GetRootChoiceNode());
        Assert.Null(Under(root, new GraphNode()).Children.OfType<GraphNode>().Single().GetEOAHBINode());
        Assert.Equal(["WARN Root dependency with successor InstructionsLibrary.Instructions.ChoiceNode is not a BINode or a GraphNode.",
            "ERROR GetEOAHBINode was called on a GraphNode that isn't the root of the graph. "
            + "This method should only be called on the root node."], log.Lines);
    }

    private static BINode Node(string id, bool closes = false)
    {
        var instruction = new BuildingInstruction { Name = id };
        instruction.ChronologicalSteps.Add(new() { EndOnHighViews = closes ? [new EndOnHighView()] : [] });
        return new() { PersistentId = id, BI = instruction };
    }

    private static T Under<T>(T parent, params BaseNode[] children) where T : BaseNode
    {
        foreach (var child in children) child.Parent = parent;
        (parent as GraphNode)?.Children.AddRange(children);
        (parent as ChoiceNode)?.Children.AddRange(children);
        return parent;
    }
}
