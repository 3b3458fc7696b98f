using System.Numerics;

namespace App.Start.Tutorial;

/// <summary>A corner, a side or the centre of a rectangle.</summary>
public enum TutorialAnchor
{
    Center = 0, Left = 1, Right = 2, Top = 3, TopRight = 4, TopLeft = 5, Bottom = 6, BottomRight = 7,
    BottomLeft = 8
}

internal static class TutorialAnchorPoints
{
    /// <summary>Returns the point as parts of the size, measured from the lower left.</summary>
    public static Vector2 Point(this TutorialAnchor anchor) => anchor switch
    {
        TutorialAnchor.Left => new(0, 0.5f),
        TutorialAnchor.Right => new(1, 0.5f),
        TutorialAnchor.Top => new(0.5f, 1),
        TutorialAnchor.TopRight => new(1, 1),
        TutorialAnchor.TopLeft => new(0, 1),
        TutorialAnchor.Bottom => new(0.5f, 0),
        TutorialAnchor.BottomRight => new(1, 0),
        TutorialAnchor.BottomLeft => new(0, 0),
        _ => new(0.5f, 0.5f),
    };
}
