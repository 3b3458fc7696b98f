using System.Numerics;

namespace App.Atlases;

public enum AtlasQuality { Low = 1, Medium = 2, High = 3 }

public static class AtlasUtility
{
    private const int SystemMemoryThresholdScale2 = 1536, SystemMemoryThresholdScale3 = 2560;
    private static readonly Vector2 referenceResolutionThresholdScale2 = new(736, 414);
    private static readonly Vector2 referenceResolutionThresholdScale3 = 2 * referenceResolutionThresholdScale2;

    /// <summary>Returns the best quality for which the screen is large enough and the memory suffices.</summary>
    /// <param name="resolution">The size of the screen in pixels.</param>
    /// <param name="memory">The device's memory in megabytes.</param>
    public static AtlasQuality GetAtlasQuality(Vector2 resolution, int memory)
    {
        if (IsGreater(resolution, referenceResolutionThresholdScale3) && memory >= SystemMemoryThresholdScale3) return AtlasQuality.High;
        return IsGreater(resolution, referenceResolutionThresholdScale2) && memory >= SystemMemoryThresholdScale2
            ? AtlasQuality.Medium
            : AtlasQuality.Low;
    }

    /// <summary>Whether the screen is wider or higher than the reference.</summary>
    private static bool IsGreater(Vector2 resolution, Vector2 reference) => resolution.X > reference.X || resolution.Y > reference.Y;
}
