using App.Creations;
using Engine.Objects;

namespace App.Utility.Screenshot;

/// <summary>Takes photos of what stands on a screen.</summary>
public interface IScreenshotController
{
    /// <summary>The object as it looks now, alone and without what lies over it.</summary>
    UserGeneratedPhoto CreateScreenshot(SceneObject gameObject);
}
