namespace UiTools.Breakpoints;

/// <summary>For which width a screen is laid out.</summary>
public enum DeviceLayout { Unknown = 0, Phone = 1, Tablet = 2, TabletLarge = 3, Desktop = 4 }

/// <summary>Widths in points, both ends included.</summary>
public readonly record struct BreakpointConfiguration(DeviceLayout Type, int MinWidth, int MaxWidth);
