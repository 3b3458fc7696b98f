namespace UiTools.SafeZones;

/// <summary>Space along the edges in units of the canvas, whatever the display looks like.</summary>
public sealed class SafeZoneSettings
{
    /// <summary>The least space, where the display asks for less.</summary>
    public int ScreenLeftMinMargin { get; set; }
    public int ScreenTopMinMargin { get; set; }
    public int ScreenRightMinMargin { get; set; }
    public int ScreenBottomMinMargin { get; set; }

    /// <summary>Comes on top of that.</summary>
    public int ScreenLeftInnerPadding { get; set; }
    public int ScreenTopInnerPadding { get; set; }
    public int ScreenRightInnerPadding { get; set; }
    public int ScreenBottomInnerPadding { get; set; }
}
