/*
 * Reads configurations with their nested builds, the bags by category, and the graph that orders
 * several instructions. Builds and bags refer to bricks, so the bricks must be loaded before them.
 * The graph is read by mutual recursion: ReadGraphNodes walks the children of an element, and
 * ReadGraphNode creates each node and calls back for what lies below it. Leaves look up
 * instructions that are already registered in loaded.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

// What describes the file as a whole: configurations, bags, and how several instructions follow each other.
internal partial class QbxfLoader
{
    private void ReadConfigurations(Element root)
    {
        foreach (var element in root.Child("Configurations").ChildrenNamed("Configuration"))
        {
            var configuration = loaded.AddConfiguration(GenericParser.ParseEnum<ConfigType>(element.ReadString("type")));
            foreach (var build in element.ChildrenNamed("Build")) configuration.Builds.Add(ReadBuild(build));
        }
    }

    private Build ReadBuild(Element element)
    {
        // Builds nest to any depth the file chooses, so the check runs again on each level of the
        // recursion.
        CheckDepth();
        var build = new Build(element.ReadString("uuid"), element.ReadString("name")) { Bricks = ReadBrickRefs(element) };
        foreach (var child in element.ChildrenNamed("Build")) build.NestedBuilds.Add(ReadBuild(child));
        return build;
    }

    private void ReadBags(Element root)
    {
        var bags = root.Child("Bags");
        foreach (var bag in bags.ChildrenNamed("NumberedBag")) Read(bag, Bag.BagCategory.numbered, bag.ReadString("name"));
        foreach (var bag in bags.ChildrenNamed("ColorSortedBag")) Read(bag, Bag.BagCategory.colorSorted, bag.ReadString("name"));
        foreach (var bag in bags.ChildrenNamed("ExcludedBag")) Read(bag, Bag.BagCategory.excluded, bag.ReadString("name"));
        // A loose bag is fetched with Child, so one at most is read, and it has no name.
        if (bags.Child("LooseBag") is { Exists: true } loose) Read(loose, Bag.BagCategory.loose, null);

        void Read(Element element, Bag.BagCategory category, string? name) =>
            loaded.AddBag(element.ReadString("uuid"), category, name).Bricks = ReadBrickRefs(element);
    }

    /// <summary>
    /// Elements of unknown kinds are dropped before this match, so they don't count as roots. A
    /// single ChoiceNode or BINode fails on its kind, none or several nodes on their number.
    /// </summary>
    private GraphNode ReadGraph(Element element) => ReadGraphNodes(element, null) switch
    {
        [GraphNode root] => root,
        [_] => throw new FormatException("The root of a BI Graph must be a GraphNode"),
        _ => throw new FormatException("A BI Graph must have a single root node"),
    };

    private List<BaseNode> ReadGraphNodes(Element element, BaseNode? parent)
    {
        CheckDepth();
        var nodes = new List<BaseNode>();
        foreach (var child in element.Children)
        {
            // ReadGraphNode returns null for an element that is no node, such as a Dependency,
            // which ReadDependencies picks up separately.
            if (ReadGraphNode(child) is not { } node) continue;
            // Set only after the whole subtree of the node has been read, so code that runs during
            // the descent can't rely on Parent or Name.
            node.Parent = parent;
            node.Name = child.ReadString("name");
            node.Behaviors = ReadBehaviors(child);
            nodes.Add(node);
        }
        return nodes;
    }

    private BaseNode? ReadGraphNode(Element element)
    {
        var uuid = element.ReadString("uuid");
        switch (element.Name)
        {
            case "GraphNode":
                var graph = loaded.AddNode<GraphNode>(uuid);
                graph.Children = ReadGraphNodes(element, graph);
                // Has to follow the children: reading them registers the nodes that the
                // dependencies look up by uuid.
                graph.Dependencies = ReadDependencies(element);
                return graph;
            case "ChoiceNode":
                var choice = loaded.AddNode<ChoiceNode>(uuid);
                choice.Children = ReadGraphNodes(element, choice);
                return choice;
            case "BINode":
                var leaf = loaded.AddNode<BINode>(uuid);
                leaf.BI = loaded.GetBuildingInstruction(element.ReadUuidReference("buildingInstructionRef"));
                return leaf;
            default:
                return null;
        }
    }

    private List<Dependency> ReadDependencies(Element element)
    {
        var dependencies = new List<Dependency>();
        foreach (var child in element.ChildrenNamed("Dependency"))
            dependencies.Add(new()
            {
                Predecessor = loaded.GetNode(child.ReadUuidReference("predecessorRef")),
                Successor = loaded.GetNode(child.ReadUuidReference("successorRef")),
            });
        return dependencies;
    }
}
