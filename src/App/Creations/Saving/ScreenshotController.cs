using System.Numerics;
using App.Data.UserCreations;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;

namespace App.Creations.Saving;

public sealed class ScreenshotController(IScreenshotView screenshotView) : IScreenshotController
{
    private readonly IMoskLogger logger = new MoskLogger<ScreenshotController>();

    public UserGeneratedPhoto CreateScreenshot(SceneObject gameObject)
    {
        logger.Info("Creating screenshot");
        screenshotView.InsertContent(gameObject);
        var photo = CreateImage(screenshotView.GetCamera(), screenshotView.GetWorldCorners());
        logger.Info("Created screenshot");
        return photo;
    }

    private static UserGeneratedPhoto CreateImage(Camera camera, Vector3[] corners)
    {
        var target = camera.Target!;
        camera.DrawNow();
        try
        {
            var (low, high) = (camera.WorldToScreen(corners[0]), camera.WorldToScreen(corners[2]));
            using var photo = new Texture((int)(high.X - low.X), (int)(high.Y - low.Y));
            target.ReadInto(photo, (int)low.X, (int)low.Y);
            return new(photo.ToPng());
        }
        finally { target.GiveBack(); } // not kept, because photos are rare
    }
}
