using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using UiTools.Display;
using UiTools.SafeZones;

namespace UiTools.Tests;

public sealed class SafeZoneTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly IDisposable watch = InterfaceEvents.Start();
    private readonly SceneObject canvas;

    public SafeZoneTests()
    {
        canvas = Canvas.New("Canvas").Object;
        canvas.Add<CanvasScale>().Factor = 2;
    }

    public void Dispose()
    {
        watch.Dispose();
        run.Dispose();
    }

    private static void CutOffTop(float pixels) => Device.SafeArea = (Vector2.Zero, Device.Pixels - new Vector2(0, pixels));

    private static SafeZonesSimpleComponent Zone(SceneObject parent, SafeZoneSettings settings)
    {
        var made = new SceneObject("Zone", parent);
        made.Rect.Fill();
        return made.Add<SafeZonesSimpleComponent>(zone => zone.Settings = settings);
    }

    [Fact]
    public void The_insets_of_the_display_and_of_the_design_both_count()
    {
        CutOffTop(100);
        var zone = Zone(canvas, new() { ScreenTopMinMargin = 20, ScreenTopInnerPadding = 8 });
        Assert.Equal((new(0, -58), Vector2.Zero), (zone.Rect.OffsetHigh, zone.Rect.OffsetLow));

        CutOffTop(0);
        Device.Orientation = Orientation.LandscapeRight; // turning the device moves the notch
        HandClock.Advance(0.1);
        Assert.Equal(-28, zone.Rect.OffsetHigh.Y);
        zone.ApplyTop = false;
        zone.Refresh();
        Assert.Equal(0, zone.Rect.OffsetHigh.Y);

        CutOffTop(100);
        zone.ApplyTop = true;
        var scale = canvas.Get<CanvasScale>()!;
        scale.Kind = ScaleKind.Physical; // 160 dots an inch
        zone.Refresh();
        Assert.Equal(-(100 / (160f / 72) + 8), zone.Rect.OffsetHigh.Y, 3);
        (scale.Kind, scale.DesignSize, scale.HeightPart) = (ScaleKind.Design, new(640, 200), 0.5f);
        zone.Refresh();
        Assert.Equal(-(100 / MathF.Sqrt(8) + 8), zone.Rect.OffsetHigh.Y, 3);
    }

    [Fact]
    public void A_zone_inside_another_adds_only_what_is_missing()
    {
        CutOffTop(100);
        var outer = Zone(canvas, new() { ScreenTopInnerPadding = 8 });
        var between = Zone(outer.Object, new());
        var inner = Zone(between.Object, new() { ScreenTopInnerPadding = 10, ScreenLeftMinMargin = 5 });
        Assert.Equal((new Vector2(0, -2), new Vector2(5, 0)), (inner.Rect.OffsetHigh, inner.Rect.OffsetLow));
        Assert.Equal(new(60, 5, 0, 0), inner.GetAppliedMargins());

        outer.SetApplyAll(false); // zones inside this one follow its setting
        Assert.Equal(-60, inner.Rect.OffsetHigh.Y);

        inner.Object.MoveUnder(canvas);
        outer.Object.DestroyNow();
        CutOffTop(40);
        inner.SetApplyAll(true);
        Assert.Equal(-30, inner.Rect.OffsetHigh.Y);
        Device.Orientation = Orientation.LandscapeRight;
        CutOffTop(60);
        HandClock.Advance(0.1);
        Assert.Equal(-40, inner.Rect.OffsetHigh.Y); // the inner zone now uses the display's insets itself
    }

    [Fact]
    public void A_background_reaches_out_of_its_zone()
    {
        CutOffTop(100);
        var zone = Zone(canvas, new() { ScreenTopInnerPadding = 8, ScreenLeftInnerPadding = 3 });
        var background = new SceneObject("Background", zone.Object);
        background.Rect.Fill();
        background.Add<SafeZoneLayoutComponent>(one => one.IgnoreRegionTop = true);
        Assert.Equal((new Vector2(0, 58), Vector2.Zero), (background.Rect.OffsetHigh, background.Rect.OffsetLow));

        CutOffTop(20);
        zone.Refresh();
        Assert.Equal(18, background.Rect.OffsetHigh.Y);
    }
}
