using Engine.Maths;
using Foundation.Collections;

namespace Foundation.Tests.Collections;

public sealed class CollectionTests
{
    [Fact]
    public void Neighbours_are_found_with_and_without_going_round()
    {
        string[] list = ["A", "B", "C"];
        Assert.Equal("B,,B,", string.Join(",", list.GetNext("A"), list.GetNext("C"), list.GetPrevious("C"), list.GetPrevious("A")));
        Assert.Equal("A,,A,,", string.Join(",", list.GetNextLoop("C", true), list.GetNextLoop("C", false), list.GetNextLoop(null, true),
            list.GetNextLoop("X", true), ""));
        Assert.Equal("C,,A", string.Join(",", list.GetPreviousLoop("A", true), list.GetPreviousLoop("A", false),
            list.GetPreviousLoop(null, true)));
        string[] one = ["A"];
        Assert.Equal(("A", "A", null), (one.GetNextLoop("A", false), one.GetPreviousLoop("A", true), one.GetNext("A")));
        Assert.Equal(0, new[] { 0, 1 }.GetNextLoop(0, true));
    }

    [Fact]
    public void Runs_of_neighbours_are_grouped()
    {
        static string Groups(params int[]? numbers) =>
            string.Join("|", numbers.GroupWhile((previous, next) => next == previous + 1).Select(group => string.Join(",", group)));
        Assert.Equal(("1,2,3|5,6|9", "4", ""), (Groups(1, 2, 3, 5, 6, 9), Groups(4), Groups(null)));
    }

    [Fact]
    public void Shuffled_items_come_in_every_order_and_repeat_with_their_seed()
    {
        int[] items = [1, 2, 3];
        Chance.Seed(1);
        var counts = Enumerable.Range(0, 6000).Select(_ => string.Concat(Chance.Shuffle(items))).CountBy(order => order).ToList();
        Assert.Equal(6, counts.Count);
        Assert.All(counts, order => Assert.InRange(order.Value, 850, 1150));
        Assert.Equal([1, 2, 3], items);
        Chance.Seed(1);
        var first = Chance.Shuffle(Enumerable.Range(0, 50));
        Chance.Seed(1);
        Assert.Equal(first, Chance.Shuffle(Enumerable.Range(0, 50)));
    }

    [Fact]
    public void Duplicates_are_listed_key_by_key_and_merging_lets_the_second_win()
    {
        Assert.Equal([1, 1, 2, 2], new[] { 1, 2, 1, 3, 2 }.Duplicates(number => number));
        static IEnumerable<int> Endless()
        {
            while (true) yield return 1;
        }
        Assert.True(Endless().IsMultiple());
        var merged = new Dictionary<string, int> { ["a"] = 1, ["b"] = 2 }.Merge(new Dictionary<string, int> { ["b"] = 3 });
        Assert.Equal(("a1b3"), string.Concat(merged.OrderBy(pair => pair.Key).Select(pair => pair.Key + pair.Value)));
    }

    [Fact]
    public void A_link_joins_its_neighbours()
    {
        var head = new DoubleLinkedListNode<string>(null, null, "head");
        var tail = new DoubleLinkedListNode<string>(head, null, "tail");
        Assert.Empty(head.ToStandardList());
        var b = new DoubleLinkedListNode<string>(head, tail, "b");
        _ = new DoubleLinkedListNode<string>(head, b, "a");
        Assert.Equal(["a", "b"], head.ToStandardList());
    }
}
