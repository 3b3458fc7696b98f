namespace UiTools.Display;

/// <summary>The kinds of screens that layouts are made for.</summary>
public enum DeviceLayout { Unknown = 0, Phone = 1, Tablet = 2, TabletLarge = 3, Desktop = 4 }

/// <summary>The range of widths of a layout, in points and including both ends.</summary>
public readonly record struct BreakpointConfiguration(DeviceLayout Type, int MinWidth, int MaxWidth);
