namespace UiTools.SafeZones;

/// <summary>Margins along the edges in canvas units.</summary>
public sealed class SafeZoneSettings
{
    /// <summary>The smallest margin, for displays whose own insets are smaller.</summary>
    public int ScreenLeftMinMargin { get; set; }
    public int ScreenTopMinMargin { get; set; }
    public int ScreenRightMinMargin { get; set; }
    public int ScreenBottomMinMargin { get; set; }

    /// <summary>Padding that is added to the margin.</summary>
    public int ScreenLeftInnerPadding { get; set; }
    public int ScreenTopInnerPadding { get; set; }
    public int ScreenRightInnerPadding { get; set; }
    public int ScreenBottomInnerPadding { get; set; }
}
