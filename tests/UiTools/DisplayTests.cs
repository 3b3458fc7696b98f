using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using UiTools.Display;
using UiTools.Layout;

namespace UiTools.Tests;

public sealed class DisplayTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly IDisposable watch = InterfaceEvents.Start();

    public void Dispose()
    {
        watch.Dispose();
        run.Dispose();
    }

    private static DeviceModel Glass(float width, float height, bool isTablet = true) => new("test", new(width, height), isTablet);

    [Fact]
    public void Changes_of_the_display_are_told_once_and_in_order()
    {
        var heard = new List<string>();
        void Turned(Orientation to) => heard.Add($"{to} at {InterfaceEvents.CurrentScreenWidth}");
        void Sized(Resolution to) => heard.Add($"{to.Width} × {to.Height}");
        void Laid(DeviceLayout to) => heard.Add($"{to}");
        InterfaceEvents.OrientationChanged += Turned;
        InterfaceEvents.ResolutionChanged += Sized;
        InterfaceEvents.BreakpointChanged += Laid;
        try
        {
            HandClock.Advance(0.1);
            Assert.Empty(heard);

            Device.Orientation = Orientation.Portrait;
            Device.Choose(Glass(600, 1000));
            HandClock.Advance(0.1);
            Assert.Equal(["Portrait at 1280", "Tablet", "600 × 1000"], heard);

            heard.Clear();
            Device.Choose(Glass(600, 900));
            HandClock.Advance(0.1);
            Assert.Equal(["600 × 900"], heard);
        }
        finally
        {
            InterfaceEvents.OrientationChanged -= Turned;
            InterfaceEvents.ResolutionChanged -= Sized;
            InterfaceEvents.BreakpointChanged -= Laid;
        }
    }

    [Theory]
    [InlineData(480, true, DeviceLayout.Phone)]
    [InlineData(481, true, DeviceLayout.Tablet)]
    [InlineData(768, true, DeviceLayout.Tablet)]
    [InlineData(769, true, DeviceLayout.Desktop)]
    [InlineData(-1, true, DeviceLayout.Unknown)]
    [InlineData(2000, false, DeviceLayout.Phone)]
    public void Only_a_tablet_is_laid_out_by_its_width(int width, bool isTablet, DeviceLayout expected)
    {
        Device.Choose(Glass(1000, 800, isTablet));
        Assert.Equal(expected, BreakpointUtility.GetLayoutForWidth(width));
    }

    [Fact]
    public void Objects_show_in_their_layouts_only()
    {
        (DeviceLayout[] Include, DeviceLayout[] Exclude, bool OnDesktop, bool OnTablet)[] cases =
        [
            ([DeviceLayout.Tablet], [], false, true), ([], [DeviceLayout.Tablet], true, false),
            ([], [], false, false), ([DeviceLayout.Tablet], [DeviceLayout.Tablet], true, false),
        ];
        var made = cases.Select(each => SceneObject.NewUi("Object").Add<BreakpointActivator>(one =>
        {
            one.Include = each.Include;
            one.Exclude = each.Exclude;
        }).Object).ToArray();
        Assert.Equal(cases.Select(each => each.OnDesktop), made.Select(one => one.Active));

        Device.Choose(Glass(700, 1000));
        HandClock.Advance(0.1);
        Assert.Equal(cases.Select(each => each.OnTablet), made.Select(one => one.Active));
    }

    [Fact]
    public void Insets_and_canvases_are_measured_in_points()
    {
        Device.Choose(Glass(500, 400), density: 2);
        Device.SafeArea = (new(100, 0), new(840, 760));
        var canvas = Canvas.New("Canvas");
        canvas.Object.Add<NativeDeviceConstantPixelScaler>();
        HandClock.Advance(0.1);
        Assert.Equal(new(20, 50, 30, 0), DisplayUtility.GetSafeAreasAsPoints());
        Assert.Equal(new Vector2(500, 400), canvas.Size);
    }

    [Fact]
    public void A_group_asks_for_the_height_of_its_children()
    {
        Assert.Equal((122, 52, 72), (HeightOf<Column>(40, 60), HeightOf<Column>(40), HeightOf<Row>(40, 60)));

        static float HeightOf<T>(params float[] heights) where T : Line, new()
        {
            var group = SceneObject.NewUi("Group");
            group.Add<T>(line => (line.Spacing, line.Padding) = (10, new(0, 5, 0, 7)));
            var hints = group.Add<SizeHints>();
            group.Add<PropagateLayoutElement>(one => one.ElementToPropagateFrom =
                typeof(T) == typeof(Column)
                    ? PropagateLayoutElement.Element.VerticalLayoutGroup
                    : PropagateLayoutElement.Element.HorizontalLayoutGroup);
            foreach (var height in heights) new SceneObject("Child", group).Add<SizeHints>().Height = height;
            _ = new SceneObject("Passed by", group);
            HandClock.Advance(0.1);
            return hints.Height;
        }
    }
}
