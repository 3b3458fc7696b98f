using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>A camera of the file, shared by the views that name it, or a standard one made for a single view.</summary>
public sealed class CameraInfo
{
    public string PersistentId { get; set; } = "";
    public string? Name { get; set; }

    /// <summary>In degrees.</summary>
    public float HorizontalFieldOfView { get; set; }

    public float Distance { get; set; }
    public Transformation Transformation { get; set; }
    public bool Orthographic { get; set; }
    public float OrthographicSize { get; set; }
    public float? ScaleFactor { get; set; }

    /// <param name="horizontalFieldOfView">In degrees.</param>
    /// <param name="aspectRatio">Width over height.</param>
    public static float GetVerticalFieldOfView(float horizontalFieldOfView, float aspectRatio) =>
        horizontalFieldOfView is > 0 and < 180
            ? (float)(2 * Math.Atan(Math.Tan(horizontalFieldOfView * Math.PI / 180 * 0.5) / aspectRatio) * 180 / Math.PI)
            : 0;
}
