using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;

namespace App.Creations.Saving;

/// <summary>An invisible frame for a copy of the photographed object, with a camera in front of it.</summary>
public interface IScreenshotView
{
    /// <summary>Replaces the frame's content by a copy of <paramref name="content"/>.</summary>
    void InsertContent(SceneObject content);

    /// <summary>Returns the camera, which shows the frame and draws into its own texture.</summary>
    Camera GetCamera();

    /// <summary>Returns the frame's corners: lower left, upper left, upper right, lower right.</summary>
    Vector3[] GetWorldCorners();
}
