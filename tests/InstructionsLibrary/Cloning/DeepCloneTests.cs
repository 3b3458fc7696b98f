/*
 * Checks DeepClone on one object graph full of cycles and shared references, held in fields of
 * many kinds, and on a chain far too long for a recursive copy. Node and its base class exist to
 * supply those kinds of fields.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Cloning;

namespace InstructionsLibrary.Tests.Cloning;

public sealed class DeepCloneTests
{
    private class Base
    {
        /// <summary>
        /// Private to the base class, so a copier that looked at the fields of Node alone would
        /// miss it.
        /// </summary>
        private readonly List<string> hidden = ["kept"];
        public List<string> Hidden => hidden;
    }

    private sealed class Node : Base
    {
        public string Name = "";
        public Node? Next;
        public Node? Same;
        public Node?[,]? Grid;
        public Dictionary<Node, int> Map = [];
        public HashSet<Node> Set = [];
        public (Node? Inside, int Number) Pair;
        public Action? Callback;
        public Brick? Brick;
    }

    [Fact]
    public void The_copy_has_the_shape_of_the_source_and_shares_only_bricks_and_texts()
    {
        var source = new Node { Name = "a", Callback = () => { }, Brick = new() };
        // Next and Same hold one object whose Next leads back to source, so the copy has both a
        // shared reference and a cycle to keep.
        source.Next = source.Same = new() { Name = "b", Next = source };
        source.Grid = new[,] { { null, source }, { source.Next, null } };
        source.Map[source.Next] = 7;
        source.Set.Add(source);
        source.Pair = (source, 3);

        var copy = source.DeepClone();
        Assert.NotSame(source, copy);
        Assert.NotSame(source.Next, copy.Next);
        Assert.Same(copy.Next, copy.Same);
        Assert.Same(copy, copy.Next!.Next);
        Assert.Same(copy, copy.Grid![0, 1]);
        Assert.Same(copy.Next, copy.Grid[1, 0]);
        Assert.Equal(7, copy.Map[copy.Next]); // the copied dictionary finds the copied key by its identity
        Assert.Contains(copy, copy.Set);
        Assert.Equal((copy, 3), copy.Pair);
        Assert.Null(copy.Callback);
        Assert.Same(source.Brick, copy.Brick);
        copy.Hidden.Add("new");
        Assert.Equal(["kept"], source.Hidden);
        Assert.Null(((Node?)null).DeepClone());
    }

    [Fact]
    public void Long_chains_need_no_deep_stack()
    {
        var first = new Node();
        // The new node is first linked behind the old last one and then becomes last itself.
        for (var (i, last) = (0, first); i < 200_000; i++) last = last.Next = new();
        Assert.NotNull(first.DeepClone().Next);
    }
}
