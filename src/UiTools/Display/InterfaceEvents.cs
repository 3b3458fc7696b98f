using Engine;
using Engine.Devices;
using Engine.Time;

namespace UiTools.Display;

/// <summary>
/// Raises events when the display is turned or resized, or changes between phone and tablet. Subscribers must unsubscribe when
/// they end.
/// </summary>
public static class InterfaceEvents
{
    private static Orientation orientation = Orientation.AutoRotation;
    private static DeviceLayout layout;

    static InterfaceEvents() => StaticState.Cleared += Forget;

    public static event Action<Orientation>? OrientationChanged;
    public static event Action<Resolution>? ResolutionChanged;
    public static event Action<DeviceLayout>? BreakpointChanged;

    /// <summary>The width in pixels at the last check.</summary>
    public static int CurrentScreenWidth { get; private set; }
    public static int CurrentScreenHeight { get; private set; }

    public static DeviceLayout GetCurrentLayout() => layout;

    /// <summary>Checks the display now, and then before each frame until the result is disposed.</summary>
    public static IDisposable Start()
    {
        orientation = Device.Orientation;
        (CurrentScreenWidth, CurrentScreenHeight) = ((int)Device.Pixels.X, (int)Device.Pixels.Y);
        layout = LayoutFor(CurrentScreenWidth);
        Loop.BeforeDraw += ApplicationOnBeforeRender;
        return new Watch();
    }

    private static void Forget()
    {
        orientation = Orientation.AutoRotation;
        layout = default;
        CurrentScreenWidth = 0;
        CurrentScreenHeight = 0;
        (OrientationChanged, ResolutionChanged, BreakpointChanged) = (null, null, null);
    }

    private static DeviceLayout LayoutFor(int width) =>
        BreakpointUtility.GetLayoutForWidth((int)(width / DisplayUtility.GetDisplayScaleFactor()));

    private static void ApplicationOnBeforeRender()
    {
        var (width, height) = ((int)Device.Pixels.X, (int)Device.Pixels.Y);
        if (Device.Orientation != orientation)
        {
            orientation = Device.Orientation;
            OrientationChanged?.Invoke(orientation); // raised before the sizes are updated
        }
        if (width == CurrentScreenWidth && height == CurrentScreenHeight) return;
        if (width != CurrentScreenWidth && LayoutFor(width) is var changed && changed != layout)
        {
            layout = changed;
            BreakpointChanged?.Invoke(layout);
        }
        (CurrentScreenWidth, CurrentScreenHeight) = (width, height);
        ResolutionChanged?.Invoke(new(width, height, Device.RefreshRate));
    }

    private sealed class Watch : IDisposable
    {
        public void Dispose()
        {
            Loop.BeforeDraw -= ApplicationOnBeforeRender;
            orientation = Orientation.AutoRotation;
            layout = DeviceLayout.Unknown;
            CurrentScreenWidth = 0;
            CurrentScreenHeight = 0;
        }
    }
}
