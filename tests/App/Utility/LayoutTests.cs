using App.Utility;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Utility;

public sealed class LayoutTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Sizes_depend_on_the_elements_own_active_state_not_on_its_parents()
    {
        var parent = SceneObject.NewUi("Parent");
        var child = new SceneObject("Child", parent).Rect;
        parent.Active = false;
        child.SetWidthIfActive(70);
        Assert.Equal((70, 100), (child.Width, child.GetHeightIfActive()));
        child.Object.Active = false;
        child.SetWidthIfActive(30);
        child.SetHeightIfActive(30);
        Assert.Equal((70, 100, 0), (child.Width, child.Height, child.GetHeightIfActive()));

        child.SetAnchoredXPosition(5);
        child.SetAnchoredYPosition(7);
        child.SetSizeDeltaWidth(9);
        Assert.Equal((new(5, 7), new(9, 100)), (child.Position2, child.ExtraSize));
    }

    [Fact]
    public void Children_are_deleted_and_the_last_child_of_an_empty_object_throws()
    {
        var panel = new SceneObject("Panel");
        for (var i = 0; i < 3; i++) _ = new SceneObject($"{i}", panel);
        Assert.Equal("2", panel.GetLastChild().Name);
        panel.DeleteChildren();
        HandClock.Advance(0.1);
        Assert.Equal(0, panel.ChildCount);
        Assert.Equal("No children on transform Panel", Assert.Throws<TransformHasNoChildrenException>(panel.GetLastChild).Message);
    }
}
