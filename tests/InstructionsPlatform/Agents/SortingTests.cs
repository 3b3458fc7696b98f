/*
 * Checks where UISortingManager places panels for each kind of insertion and how moves change
 * their order. Add hands a Card to the manager, which writes the order back through SetSortOrder.
 * Listed then turns these numbers into names and compares them with MaxSortingOrder, so a result
 * covers both the sequence and the numbering.
 */
using InstructionsPlatform.Agents;
using static InstructionsPlatform.Agents.SortOrderArgument.InsertType;

namespace InstructionsPlatform.Tests.Agents;

public sealed class SortingTests
{
    private readonly UISortingManager order = new();
    private readonly List<Card> cards = [];

    [Fact]
    public void New_panels_are_placed_as_the_request_says()
    {
        var popups = Add("popups", new() { Insert = Top });
        Add("loading", new() { Insert = Bellow, Target = popups });
        var step = Add("step", new() { Insert = Bottom });
        Add("bag", new() { Insert = Above, Target = step });
        // Each card goes directly above the step, so the later one pushes the earlier one up:
        // step, reset, bag.
        Add("reset", new() { Insert = Above, Target = step });
        // Positions outside the list are brought to its ends: 99 becomes the last place and -5 the
        // first.
        Add("last", new() { Insert = At, Index = 99 });
        Add("first", new() { Insert = At, Index = -5 });
        Add("front", null);
        // An argument left at its defaults gives order 0 and a forced one gives exactly its index.
        // Neither joins the stack, so the maximum stays at 8 for ten cards.
        Add("among others", new());
        Add("forced", new() { Insert = Force, Index = 40 });
        Assert.Equal("first step reset bag loading popups last front", Listed());
        Assert.Equal((0, 40, 8), (cards[^2].Order, cards[^1].Order, order.MaxSortingOrder));
        order.Remove(step);
        // The manager has closed the gap at 2; the test's own list must drop the card too, as
        // Listed reads from it.
        cards.Remove(step);
        Assert.Equal("first reset bag loading popups last front", Listed());
    }

    [Fact]
    public void Panels_without_their_target_go_to_the_front()
    {
        using var log = new HeardLog();
        Add("a", null);
        Add("b", new() { Insert = Above });
        // A target that is given but unknown also leads to the front, though without a warning;
        // only the missing target of b gives one.
        Add("c", new() { Insert = Bellow, Target = new Card("away") });
        Assert.Equal("a b c", Listed());
        Assert.Equal(["WARN UISorting Manager InsertWithOffset: targetItem is null"], log.Lines);
    }

    [Fact]
    public void A_panel_moves_in_front_of_a_player_and_back()
    {
        foreach (var name in "a top parts b player".Split(' ')) Add(name, null);
        // The indices follow the order of adding, not the present sorting: 1 is top, 2 is parts
        // and 4 is player.
        order.MoveAbove(cards[1], cards[4]);
        Assert.Equal("a parts b player top", Listed());
        order.MoveBellow(cards[1], cards[2]);
        Assert.Equal("a top parts b player", Listed());
        order.MoveToFront(cards[0]);
        // The order is now top, parts, b, player, a. A move above itself and one above an unknown
        // card do not throw, and together they leave the player at the back.
        order.MoveAbove(cards[4], cards[4]);
        order.MoveAbove(cards[4], new Card("away"));
        Assert.Equal("player top parts b a", Listed());
        // The search goes by the simple type name and starts at the back, where the player now is.
        Assert.Same(cards[4], order.GetFirstPresentationSortOrderByTypeName("Card"));
    }

    private Card Add(string name, SortOrderArgument? where)
    {
        var card = new Card(name);
        cards.Add(card);
        order.Process(card, where);
        return card;
    }

    /// <summary>The cards' names from back to front; fails when their sorting orders have a gap.</summary>
    private string Listed()
    {
        // Leaves out cards beside the stack, which have order 0 or the forced 40.
        var listed = cards.Where(card => card.Order is > 0 and < 40).OrderBy(card => card.Order).ToArray();
        var count = order.MaxSortingOrder;
        Assert.Equal(Enumerable.Range(1, count), listed.TakeLast(count).Select(card => card.Order).Order());
        return string.Join(' ', listed.Select(card => card.Name));
    }

    private sealed class Card(string name) : IUIPresentationSortOrder
    {
        public string Name => name;
        public int Order { get; private set; }

        public void SetSortOrder(int sortOrder) => Order = sortOrder;
        public int GetSortOrder() => Order;
        public UISortingManager? GetSortingManager() => null;
    }
}
