using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Objects;

public sealed class TellTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    private sealed class Listener : Component
    {
        public readonly List<string> Heard = [];
        protected override void Created() => Scenes.Answer(this, "Hear", Heard.Add);
    }

    [Fact]
    public void Texts_reach_the_named_method_in_order_and_never_inside_the_call()
    {
        var listener = new SceneObject("Receiver").Add<Listener>();
        Scenes.Tell("Receiver", "Hear", "first");
        Scenes.Tell("Receiver", "Elsewhere", "lost");
        Scenes.Tell("Nobody", "Hear", "lost");
        Scenes.Tell("Receiver", "Hear", "second");
        Assert.Empty(listener.Heard);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["first", "second"], listener.Heard);

        listener.Object.DestroyNow();
        var heir = new SceneObject("Receiver").Add<Listener>();
        Scenes.Tell("Receiver", "Hear", "third");
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((2, 1), (listener.Heard.Count, heir.Heard.Count));
    }
}
