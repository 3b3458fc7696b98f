using System.Collections;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace Gallery.Engine;

public sealed class CallsPage : GalleryPage
{
    private static Label list = null!;
    private static string lastFrame = "";
    private SceneObject tree = null!;

    public override string Title => "The order in which objects, routines, tasks and promises are called";
    public override double BestAfter => 0.2;

    public override IEnumerable<PageState> States =>
    [
        new("Switch off", () => tree.Active = false),
        new("Switch on", () => tree.Active = true),
        new("Copy", () => tree.Copy()),
        new("Destroy", () => tree.Destroy()),
        new("Clean", () => (list.Text, lastFrame) = ("", "")),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        card.Rect.Fill(24, 24, 24, 24);
        list = card.Object.PutLabel("Calls", "", size: 18);
        list.Stand = TextStand.Top;
        list.SmallestSize = 10;
        list.Rect.Fill(24, 20, 24, 20);
        lastFrame = "";

        Write("made");
        tree = Lifecycle.Build(() =>
        {
            var parent = new SceneObject("Parent", root);
            parent.Add<Witness>();
            new SceneObject("Child", parent).Add<Witness>();
            return parent;
        });
        tree.Get<Witness>()!.Run(Steps());
        Await();
        var promise = new Promise();
        promise.Then(() => Write("promise: first callback")).Finally(() => Write("promise: what follows it"));
        Loop.Next(Phase.Motion, promise.Resolve);
        Loop.Post(() => Write("posted work"));
    }

    private static void Write(string call)
    {
        var frame = $"Frame {Clock.Frame}: ";
        list.Text += frame == lastFrame ? $"  ·  {call}" : $"{(list.Text.Length > 0 ? "\n" : "")}{frame}{call}";
        lastFrame = frame;
    }

    private static IEnumerator Steps()
    {
        Write("routine: first step");
        yield return null;
        Write("routine: next frame");
        yield return Wait.EndOfFrame;
        Write("routine: end of the frame");
        yield return Wait.Seconds(0.1);
        Write("routine: 0.1 s later");
    }

    private static async void Await()
    {
        await Frames.Next();
        Write("task: next frame");
        await Frames.End();
        Write("task: end of the frame");
    }

    private sealed class Witness : Component
    {
        private int frames;

        protected override void Created() => Write($"{Name} created");
        protected override void Enabled() => Write($"{Name} enabled");
        protected override void Started() => Write($"{Name} started");
        protected override void Disabled() => Write($"{Name} disabled");
        protected override void Destroyed() => Write($"{Name} destroyed");

        protected override void EachFrame()
        {
            if (frames < 2) Write($"{Name} in each frame");
        }

        protected override void Late()
        {
            if (frames++ < 2) Write($"{Name} late");
        }
    }
}
