using Foundation.Events;

namespace Foundation.Tests.Events;

public sealed class EventTests
{
    private readonly List<string> calls = [];
    private void First(int value) => calls.Add($"first {value}");
    private void Second(int value) => calls.Add($"second {value}");

    [Fact]
    public void Handlers_are_found_by_target_and_function_and_removed_one_at_a_time()
    {
        var raised = new Event<int>();
        raised.Publish(0);
        raised.Subscribe(First);
        raised.Subscribe(Second);
        var last = raised.Subscribe(First);
        raised.Publish(1);
        last.Dispose();
        last.Dispose();
        raised.Publish(2);
        raised.Unsubscribe(First);
        raised.Unsubscribe(First);
        raised.Publish(3);
        Assert.Equal(["first 1", "second 1", "first 1", "first 2", "second 2", "second 3"], calls);
    }

    [Fact]
    public void Changes_while_publishing_count_from_the_next_time()
    {
        var raised = new Event();
        void Late() => calls.Add("late");
        void Ending() => calls.Add("ending");
        void Changing()
        {
            calls.Add("changing");
            raised.Unsubscribe(Changing);
            raised.Unsubscribe(Ending);
            raised.Subscribe(Late);
        }
        raised.Subscribe(Changing);
        raised.Subscribe(Ending);
        raised.Publish();
        raised.Publish();
        Assert.Equal(["changing", "ending", "late"], calls);
    }

    [Fact]
    public void A_managed_handler_can_pause_itself()
    {
        var raised = new Event<int>();
        var once = new EventSubscriptionManager<int>(raised, (value, me) =>
        {
            First(value);
            me.Unsubscribe();
        });
        raised.Publish(1);
        once.Resubscribe();
        once.Resubscribe();
        raised.Publish(2);
        raised.Publish(3);
        once.Resubscribe();
        raised.Publish(4);
        Assert.Equal(["first 2", "first 4"], calls);
    }

    [Fact]
    public void Publishing_to_ten_listeners_allocates_nothing()
    {
        var raised = new Event<int>();
        var sum = 0;
        for (var i = 0; i < 10; i++) raised.Subscribe(value => sum += value);
        raised.Publish(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        raised.Publish(1);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(20, sum);
    }

    [Fact]
    public void An_observable_value_tells_real_changes_only()
    {
        var value = new Reactive<(int, string)>((1, "a"), () => calls.Add("one"), () => calls.Add("two"));
        value.OnChanged += () => calls.Add($"now {value.Value}");
        value.SetValue((1, string.Concat("", "a")));
        Assert.Empty(calls);
        value.SetValue((2, "a"));
        Assert.Equal(["one", "two", "now (2, a)"], calls);
    }
}
