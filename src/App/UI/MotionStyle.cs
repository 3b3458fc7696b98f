using Engine.Motion;

namespace App.UI;

/// <summary>How things move in this app, in seconds: short, and gentle where they come to rest.</summary>
public static class MotionStyle
{
    public const float Press = 0.08f, Release = 0.12f, PopIn = 0.24f, PopOut = 0.14f, Slide = 0.32f;

    /// <summary>The scale at which a popping-in element starts.</summary>
    public const float PopInScale = 0.8f;

    /// <summary>Overshoots its end a little and returns.</summary>
    public static readonly Ease PopInEase = Ease.Bezier(0.34f, 1.56f, 0.64f, 1);
    public static readonly Ease SlideEase = Ease.Bezier(0.22f, 1, 0.36f, 1);
}
