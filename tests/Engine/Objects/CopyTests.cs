using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Objects;

public sealed class CopyTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    private sealed class Entry
    {
        [Designed] public Lamp? Lamp;
        [Designed] public string Text = "";
    }

    private class Lamp : Component
    {
        [Designed] public Lamp? Partner;
        [Designed] public SceneObject[] Parts = [];
        [Designed] public List<Entry> Entries = [];
        [Designed] private int strength;
        public int Creations;

        public int Strength { get => strength; set => strength = value; }
        protected override void Created() => Creations++;
    }

    private sealed class BigLamp : Lamp;

    [Template("Lamps/Standing")]
    private static class Standing
    {
        public static BigLamp Make() => new SceneObject("made").Add<BigLamp>(lamp => lamp.Strength = 3);
    }

    private static (Lamp Root, Lamp Child, Lamp Outside) Original()
    {
        var outside = new SceneObject("outside").Add<Lamp>();
        var root = new SceneObject("lamp").Add<Lamp>();
        var child = new SceneObject("child", root.Object).Add<Lamp>();
        child.Place.LocalPosition = new(1, 2, 3);
        child.On = false;
        (root.Partner, child.Partner, root.Strength) = (child, outside, 7);
        root.Parts = [child.Object, outside.Object];
        root.Entries = [new() { Lamp = child, Text = "text" }];
        return (root, child, outside);
    }

    [Fact]
    public void References_inside_a_copy_point_into_it_and_all_others_stay()
    {
        var (root, child, outside) = Original();
        var copy = root.Copy();
        var twin = copy.Partner!;
        Assert.Equal(("lamp(Clone)", "child", 7, 1), (copy.Name, twin.Name, copy.Strength, copy.Creations));
        Assert.NotSame(child, twin);
        Assert.Same(copy.Object, twin.Object.Parent);
        Assert.Equal((new Vector3(1, 2, 3), false), (twin.Place.LocalPosition, twin.On));
        Assert.Same(outside, twin.Partner);
        Assert.Equal([twin.Object, outside.Object], copy.Parts);
        Assert.Equal((twin, "text"), (copy.Entries[0].Lamp, copy.Entries[0].Text));
        Assert.Same(child, root.Entries[0].Lamp);
    }

    [Fact]
    public void Nothing_runs_in_an_inactive_copy()
    {
        var sleeper = Original().Root.Object.CopyAsleep();
        HandClock.Advance(0.1);
        var lamp = sleeper.Get<Lamp>()!;
        Assert.Equal((0, 7, true), (lamp.Creations, lamp.Strength, lamp.IsActiveAndOn));
        sleeper.DestroyNow();
        Assert.False(lamp.Exists());
    }

    [Fact]
    public void Templates_are_found_by_name_exact_type_or_the_first_that_fits()
    {
        var parent = new SceneObject("parent");
        var made = Templates.Find("lamps/standing")!.Copy<Lamp>(parent);
        Assert.Equal(("Standing(Clone)", 3, parent), (made.Name, made.Strength, made.Object.Parent));

        Assert.IsType<BigLamp>(Templates.Copy<Lamp>());
        Templates.Add("Plain", () => new SceneObject("plain").Add<Lamp>());
        Assert.IsType<Lamp>(Templates.Copy<Lamp>());
        Assert.Null(Templates.Find("nothing"));
    }

    [Fact]
    public void A_copy_can_go_below_its_original()
    {
        var (root, child, _) = Original();
        var copy = root.Object.Copy(child.Object);
        Assert.Same(child.Object, copy.Parent);
        Assert.Equal(0, copy.Child("child")!.ChildCount);

        // A copied object does not get a rectangle by being placed below an object with one.
        var canvas = Canvas.New("canvas").Object;
        Assert.Equal(new Vector3(1, 2, 3), child.Object.Copy(canvas).Place.LocalPosition);
    }
}
