using Engine;
using Engine.Time;
using InstructionsPlatform.DeveloperTools;

namespace InstructionsPlatform.Tests.DeveloperTools;

public sealed class GizmoTests
{
    [Fact]
    public void Marks_are_drawn_once_or_in_every_frame()
    {
        using var run = EngineRun.StartByHand();
        var (always, once) = (0, 0);
        GizmoDrawer.Subscribe(_ => always++);
        GizmoDrawer.OnNext(_ => once++);
        for (var i = 0; i < 3; i++) HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((3, 1), (always, once));
    }
}
