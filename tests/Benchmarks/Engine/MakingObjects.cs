/*
 * Times the life of a tree of scene objects: building, copying and destroying it, next to merely
 * constructing as many components. The steps between runs destroy what a run has made, or build
 * what the next one destroys. Results are only printed, not checked against a limit.
 */
using Engine;
using Engine.Objects;

namespace Benchmarks.Engine;

/// <summary>Makes, copies and destroys a tree of 5,000 objects with a component each, against making as many plain ones.</summary>
internal sealed class MakingObjects : IBenchmark
{
    /// <summary>
    /// 100 groups of one object and its 49 members make 5,000 components; the root has none.
    /// </summary>
    private const int Groups = 100, Members = 49;

    private sealed class Part : Component
    {
        /// <summary>
        /// Each member refers to the Part of its group, while a group's own stays null.
        /// </summary>
        [Designed] public Part? Partner;
    }

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        SceneObject tree = null!;
        var bare = Measure.Milliseconds(() =>
        {
            var all = new List<object>();
            for (var i = 0; i < Groups * (Members + 1); i++) all.Add(new Part());
            // Keeps the components reachable until all are made.
            GC.KeepAlive(all);
        });
        var made = Measure.Milliseconds(() => tree = Tree(), between: () => tree.DestroyNow());
        // Built outside the timing, as the source of all copies and the first tree to be
        // destroyed.
        tree = Tree();
        SceneObject copy = null!;
        var copied = Measure.Milliseconds(() => copy = tree.Copy(), between: () => copy.DestroyNow());
        // A tree can be destroyed only once, so the next run needs a new one.
        var destroyed = Measure.Milliseconds(() => tree.DestroyNow(), between: () => tree = Tree());
        Console.WriteLine(
            $"  5,000 bare components {bare:0.0} ms; as a living tree {made:0.0} ms, copied {copied:0.0} ms, destroyed {destroyed:0.0} ms");
    }

    private static SceneObject Tree() => Lifecycle.Build(() =>
    {
        var root = new SceneObject("root");
        for (var i = 0; i < Groups; i++)
        {
            var group = new SceneObject("group", root).Add<Part>();
            for (var j = 0; j < Members; j++) new SceneObject("member", group.Object).Add<Part>(part => part.Partner = group);
        }
        return root;
    });
}
