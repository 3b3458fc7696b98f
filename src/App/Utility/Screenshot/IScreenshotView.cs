using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;

namespace App.Utility.Screenshot;

/// <summary>The studio: a frame that nobody sees, and a camera before it.</summary>
public interface IScreenshotView
{
    /// <summary>Puts a copy into the frame, in place of the last one.</summary>
    void InsertContent(SceneObject content);

    /// <summary>Sees the frame, and has a target to draw into.</summary>
    Camera GetCamera();

    /// <summary>Of the frame: bottom left, top left, top right, bottom right.</summary>
    Vector3[] GetWorldCorners();
}
