using Foundation.Collections;

namespace Foundation.Tests.Collections;

public sealed class NodeTests
{
    private readonly Node<string> r = new("r"), a, b, c, d;

    public NodeTests()
    {
        a = r.Add("a");
        b = r.Add("b");
        c = a.Add("c");
        d = a.Add("d");
    }

    private static string Text(IEnumerable<Node<string>> nodes) => string.Concat(nodes.Values());

    [Fact]
    public void The_tree_is_walked_in_its_order()
    {
        Assert.Equal(("racdb", "acdb", "ab", "rab"), (Text(r.SelfAndDescendants), Text(r.Descendants), Text(r), Text(r.SelfAndChildren)));
        Assert.Equal(("ar", "car", "d", "cd"), (Text(c.Ancestors), Text(c.SelfAndAncestors), Text(c.Siblings), Text(c.SelfAndSiblings)));
        Assert.Equal(("ab", "", "d", "racdb", 2),
            (Text(c.GetNodesAtLevel(1)), Text(c.GetNodesAtLevel(3)), Text(c.SameLevel), Text(d.All), d.Level));
        Assert.Equal(("r", "", 0), (Text(r.SelfAndSiblings), Text(r.Ancestors), r.Level));
    }

    [Fact]
    public void Nodes_move_only_as_whole_trees()
    {
        r.Add("x", 1);
        r.AddFirstChild("y");
        c.AddLastSibling("z");
        Assert.Equal("yacdzxb", Text(r.Descendants));
        a.Disconnect();
        Assert.Equal(("yxb", "acdz", true), (Text(r.Descendants), Text(d.All), a.IsRoot));
        r.AddParent(a);
        Assert.Equal("acdzryxb", Text(b.All));
    }

    [Fact]
    public void Changes_that_would_break_the_tree_are_refused()
    {
        static string Refused(Action action) => Assert.ThrowsAny<Exception>(action).Message;
        Assert.Equal("The index can not be lower then -1", Refused(() => r.Add("x", -2)));
        Assert.StartsWith("The index (2) can not be higher then index of the last iten.", Refused(() => r.Add("x", 2)));
        Assert.StartsWith("The index (0) can not be higher", Refused(() => b.AddFirstChild("x")));
        Assert.Equal("The child node with value [c] can not be added because it is not a root node.", Refused(() => b.Add(c)));
        Assert.Equal("The child node with value [r] is the rootnode of the parent.", Refused(() => c.Add(r)));
        Assert.Equal("The root node [r] can not get disconnected from a parent.", Refused(r.Disconnect));
        Assert.StartsWith("This node [a] already has a parent", Refused(() => a.AddParent("x")));
        Refused(() => r.AddFirstSibling("x"));
        Assert.Equal("racdb", Text(r.All));
    }
}
