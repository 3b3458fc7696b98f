namespace UiTools.Display;

public static class BreakpointUtility
{
    /// <summary>The layout for a width in points. A phone has the phone layout at any width.</summary>
    public static DeviceLayout GetLayoutForWidth(int width)
    {
        if (!DisplayUtility.IsTablet()) return DeviceLayout.Phone;
        foreach (var (type, min, max) in BreakpointSettings.Configurations)
            if (min <= width && width <= max) return type;
        return DeviceLayout.Unknown;
    }

    /// <summary>Whether the current layout is among these.</summary>
    public static bool IsLayout(DeviceLayout[]? layouts) => layouts is not null && Array.IndexOf(layouts, DisplayUtility.GetLayout()) >= 0;
}
