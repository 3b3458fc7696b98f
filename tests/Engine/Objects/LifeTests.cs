using System.Collections;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Objects;

public sealed class LifeTests : IDisposable
{
    private static readonly List<string> calls = [];
    private readonly EngineRun run = EngineRun.StartByHand();

    public LifeTests() => calls.Clear();
    public void Dispose() => run.Dispose();

    private sealed class Witness : Component
    {
        protected override void Created() => calls.Add($"{Name} created");
        protected override void Enabled() => calls.Add($"{Name} enabled");
        protected override void Started() => calls.Add($"{Name} started");
        protected override void EachFrame() => calls.Add($"{Name} frame");
        protected override void Late() => calls.Add($"{Name} late");
        protected override void Disabled() => calls.Add($"{Name} disabled");
        protected override void Destroyed() => calls.Add($"{Name} destroyed");
    }

    private sealed class Faulty : Component
    {
        protected override void Started() => throw new InvalidOperationException("broken start");
        protected override void EachFrame()
        {
            if (Name == "gives up") On = false;
            throw new InvalidOperationException("broken");
        }
    }

    private static SceneObject Tree() => Lifecycle.Build(() =>
    {
        var parent = new SceneObject("a");
        parent.Add<Witness>();
        new SceneObject("b", parent).Add<Witness>();
        return parent;
    });

    private static string[] Taken()
    {
        var taken = calls.ToArray();
        calls.Clear();
        return taken;
    }

    [Fact]
    public void A_tree_lives_and_ends_in_order()
    {
        var tree = Tree();
        Assert.Equal(["a created", "b created", "a enabled", "b enabled"], Taken());

        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["a started", "b started", "a frame", "b frame", "a late", "b late"], Taken());

        tree.Active = false;
        Assert.Equal(["a disabled", "b disabled"], Taken());
        HandClock.Advance(HandClock.FrameTime);
        Assert.Empty(Taken());

        tree.Active = true;
        Assert.Equal(["a enabled", "b enabled"], Taken());

        var child = tree.Child("b")!;
        tree.Destroy();
        Assert.True(tree.Exists());
        Assert.DoesNotContain(tree, tree.Scene.Roots);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["a frame", "b frame", "a late", "b late", "a disabled", "b disabled", "a destroyed", "b destroyed"], Taken());
        Assert.False(tree.Exists() || child.Exists());
    }

    [Fact]
    public void Below_an_inactive_parent_components_are_created_later_and_destroyed_silently_if_never_created()
    {
        var parent = new SceneObject("off") { Active = false };
        var first = new SceneObject("x", parent);
        first.Add<Witness>();
        new SceneObject("y", parent).Add<Witness>();
        Assert.Empty(Taken());

        first.DestroyNow();
        Assert.Empty(Taken());

        parent.Active = true;
        Assert.Equal(["y created", "y enabled"], Taken());
    }

    [Fact]
    public void An_error_ends_only_the_call_in_which_it_arose()
    {
        new SceneObject("bad").Add<Faulty>();
        new SceneObject("gives up").Add<Faulty>();
        new SceneObject("good").Add<Witness>();
        HandClock.Advance(2 * HandClock.FrameTime);

        Assert.Equal(2, calls.Count(call => call == "good frame"));
        const string error = "InvalidOperationException: broken";
        Assert.Equal(
            [$"[bad.Faulty] {error} start", $"[gives up.Faulty] {error} start", $"[bad.Faulty] {error}", $"[gives up.Faulty] {error}",
                $"[bad.Faulty] {error}"],
            LoggedErrors.Take().Select(static one => one.Text));
    }

    [Fact]
    public void Children_can_change_while_they_are_walked()
    {
        var parent = new SceneObject("parent");
        foreach (var name in new[] { "1", "2", "3" }) _ = new SceneObject(name, parent);
        var seen = "";
        foreach (var child in parent.Children)
        {
            seen += child.Name;
            child.ChildIndex = 0;
            if (child.Name == "2") child.DestroyNow();
        }
        Assert.Equal("123", seen);
        Assert.Equal(["3", "1"], parent.Children.ToArray().Select(child => child.Name));
    }

    [Fact]
    public void A_routine_ends_when_its_object_is_deactivated_but_not_when_its_component_is_switched_off()
    {
        var steps = 0;
        IEnumerator Count()
        {
            while (true)
            {
                steps++;
                yield return null;
            }
        }
        var owner = new SceneObject("owner").Add<Witness>();
        owner.Run(Count());
        Assert.Equal(1, steps);

        owner.On = false;
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.Equal(3, steps);

        owner.Object.Active = false;
        owner.Object.Active = true;
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.Equal(3, steps);
    }

    [Fact]
    public void A_routine_whose_first_step_deactivates_its_object_ends_there()
    {
        var owner = new SceneObject("owner").Add<Witness>();
        var steps = 0;
        IEnumerator Sleep()
        {
            owner.Object.Active = false;
            steps++;
            yield return null;
            steps++;
        }
        var routine = owner.Run(Sleep());
        owner.Object.Active = true;
        HandClock.Advance(0.1);
        Assert.Equal((1, false), (steps, routine.IsRunning));
    }

    private sealed class Breeder : Component
    {
        public SceneObject? Victim;
        protected override void EachFrame()
        {
            for (var i = 0; i < 200; i++) new SceneObject($"child {i}").Add<Witness>();
            Victim?.DestroyNow();
            On = false;
        }
    }

    [Fact]
    public void An_object_destroyed_in_a_frame_that_makes_many_objects_gets_no_further_calls()
    {
        var breeder = new SceneObject("breeder").Add<Breeder>();
        var victim = breeder.Victim = new SceneObject("victim");
        victim.Add<Witness>();
        HandClock.Advance(HandClock.FrameTime);
        Assert.DoesNotContain("victim frame", calls);
        // Started is called before the first late call, also for objects made during a frame.
        Assert.True(calls.IndexOf("child 7 started") is >= 0 and var start && start < calls.IndexOf("child 7 late"));
        Assert.DoesNotContain("child 7 frame", calls);
    }

    private sealed class Mother : Component
    {
        protected override void ChildrenChanged() => Object.GetOrAdd<Witness>();
        protected override void Destroyed() => new SceneObject("late", Object).Add<Witness>();
    }

    [Fact]
    public void Objects_put_below_a_destroyed_one_are_never_created()
    {
        var mother = new SceneObject("mother");
        mother.Add<Mother>();
        var child = new SceneObject("child", mother);
        Assert.NotNull(mother.Get<Witness>());
        mother.DestroyNow();
        Taken();

        new SceneObject("later", mother).Add<Witness>();
        var moved = new SceneObject("moved");
        moved.MoveUnder(mother);
        child.MoveUnder(null);
        Scenes.Keep(child);
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.Empty(Taken());
        Assert.False(moved.Exists() || Scenes.FindObject("child", Inactive.Include) is not null);
    }
}
