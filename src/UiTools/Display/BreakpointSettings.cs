namespace UiTools.Display;

public static class BreakpointSettings
{
    /// <summary>In points.</summary>
    public const int PhoneMaxWidth = 480, TabletMaxWidth = 768;

    /// <summary>The same as for a tablet, so that the layout for large tablets is never chosen.</summary>
    public const int TabletLargeMaxWidth = 768;

    public static readonly BreakpointConfiguration[] Configurations =
    [
        new(DeviceLayout.Phone, 0, PhoneMaxWidth),
        new(DeviceLayout.Tablet, PhoneMaxWidth + 1, TabletMaxWidth),
        new(DeviceLayout.TabletLarge, TabletMaxWidth + 1, TabletLargeMaxWidth),
        new(DeviceLayout.Desktop, TabletLargeMaxWidth + 1, int.MaxValue),
    ];
}
