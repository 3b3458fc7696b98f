using App.Data.UserCreations;
using Engine.Objects;

namespace App.Creations.Saving;

/// <summary>Takes pictures of objects on a screen.</summary>
public interface IScreenshotController
{
    /// <summary>Draws the object in its current state, without anything that covers it.</summary>
    UserGeneratedPhoto CreateScreenshot(SceneObject gameObject);
}
