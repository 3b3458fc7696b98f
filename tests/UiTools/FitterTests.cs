using Engine;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using UiTools.Layout;
using static UiTools.Layout.ContentSizeFitterTweenable;

namespace UiTools.Tests;

public sealed class FitterTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_panel_grows_from_its_base_to_its_contents()
    {
        var panel = new SceneObject("Panel", canvas);
        panel.Add<SizeHints>().Width = 300;
        var fitter = panel.Add<ContentSizeFitterTweenable>(fitter =>
        {
            fitter.HorizontalFit = FitMode.PreferredSize;
            fitter.BaseWidth = 100;
            fitter.WidthLerp = 0.5f;
        });
        Assert.Equal(200, Width());

        fitter.BaseWidth = 150; // the width stays the same
        Assert.Equal((200, 1f / 3), (Width(), fitter.WidthLerp));

        fitter.BaseWidth = 300; // the base is as wide as the contents
        Assert.Equal((300, 1f / 3), (Width(), fitter.WidthLerp));
        fitter.BaseWidth = 100; // a fully fitted panel keeps its base
        Assert.Equal(300, fitter.BaseWidth);

        (fitter.WidthLerp, fitter.LimitWidth, fitter.MaxWidth) = (1, true, 250);
        Assert.Equal(250, Width());
        fitter.MinWidth = 280;
        Assert.Equal(280, Width());

        float Width()
        {
            HandClock.Advance(HandClock.FrameTime);
            return panel.Rect.Width;
        }
    }
}
