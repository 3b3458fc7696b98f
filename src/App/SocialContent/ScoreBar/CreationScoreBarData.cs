using Engine.Maths;

namespace App.SocialContent.ScoreBar;

/// <summary>One of the three things that a score bar tells of a level.</summary>
/// <param name="SpriteAddress">None leaves the place empty.</param>
/// <param name="BackgroundColor">Only game modes have colours of their own.</param>
public readonly record struct CreationScorebarHighlightData(string? SpriteAddress, Color? BackgroundColor = null, Color? SwirlColor = null);

public readonly record struct CreationScoreBarData(
    CreationScorebarHighlightData HighlightRed, CreationScorebarHighlightData HighlightGreen, CreationScorebarHighlightData HighlightYellow,
    PortalPosition PortalPosition, PortalColor PortalColor);

/// <summary>How the special portal stands from which a level began.</summary>
public enum PortalPosition { None = 0, Straight = 1, Angular = 2 }

public enum PortalColor { Green = 0, Yellow = 1, Black = 2 }
