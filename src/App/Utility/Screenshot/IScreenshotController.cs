using App.Creations;
using Engine.Objects;

namespace App.Utility.Screenshot;

/// <summary>Takes pictures of objects on a screen.</summary>
public interface IScreenshotController
{
    /// <summary>Draws the object in its current state, without anything that covers it.</summary>
    UserGeneratedPhoto CreateScreenshot(SceneObject gameObject);
}
