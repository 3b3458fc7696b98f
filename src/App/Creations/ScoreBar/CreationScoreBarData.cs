using Engine.Maths;

namespace App.Creations.ScoreBar;

/// <summary>One of the three highlights of a level in a score bar.</summary>
/// <param name="SpriteAddress">Null leaves the highlight out.</param>
/// <param name="BackgroundColor">Only set for game modes.</param>
public readonly record struct CreationScorebarHighlightData(string? SpriteAddress, Color? BackgroundColor = null, Color? SwirlColor = null);

public readonly record struct CreationScoreBarData(
    CreationScorebarHighlightData HighlightRed, CreationScorebarHighlightData HighlightGreen, CreationScorebarHighlightData HighlightYellow,
    PortalPosition PortalPosition, PortalColor PortalColor);

/// <summary>The orientation of the special portal at which the level began.</summary>
public enum PortalPosition { None = 0, Straight = 1, Angular = 2 }

public enum PortalColor { Green = 0, Yellow = 1, Black = 2 }
