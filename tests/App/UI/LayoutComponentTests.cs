using App.UI.Layout;
using Engine;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class LayoutComponentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;

    public void Dispose() => run.Dispose();

    [Fact]
    public void An_element_copies_its_size_to_its_representative()
    {
        var (shown, hints) = (new SceneObject("Shown", canvas), new SceneObject("Other", canvas).Add<SizeHints>());
        shown.Rect.LocalScale = new(2);
        shown.Add<UiElementRepresented>(one =>
        {
            one.CloneScale = true;
            one.Axis = UiElementRepresented.RepresentationAxis.Vertizal;
            one.Representative = new RepresentativeLayoutElement(hints);
        });
        shown.Rect.ExtraSize = new(30, 50);
        HandClock.Advance(0.1);
        Assert.Equal((-1, 100), (hints.Width, hints.Height));
        hints.Object.DestroyNow();
        shown.Rect.ExtraSize = new(30, 60);
        HandClock.Advance(0.1);
        Assert.Equal(100, hints.Height);
    }

    [Fact]
    public void An_element_forced_to_the_front_stays_there()
    {
        var front = new SceneObject("Front", canvas);
        front.Add<ForceHierarchyPosition>();
        _ = new SceneObject("Late", canvas);
        HandClock.Advance(0.1);
        Assert.Equal(1, front.ChildIndex);
    }
}
