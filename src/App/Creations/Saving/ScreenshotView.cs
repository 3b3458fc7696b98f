using System.Numerics;
using App.Creations.ScoreBar;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace App.Creations.Saving;

[Template]
public sealed class ScreenshotView : Component, IScreenshotView
{
    /// <summary>The score bar is a little larger in pictures, if its card has room for that.</summary>
    private const float ScorebarScale = 1.06f;

    [field: Designed] public UiRect ParentContent { get; set; } = null!;
    [field: Designed] public Camera ScreenshotCamera { get; set; } = null!;

    public void InsertContent(SceneObject content)
    {
        var parent = ParentContent.Object;
        for (var i = parent.ChildCount - 1; i >= 0; i--) parent.Children[i].DestroyNow();
        // The copy has the size of the original, which may be larger than the display. It is laid out as in its own parent, so that a card
        // is centred in the frame.
        FitTo(content.Rect.Size * Device.Density);
        // The copy is only drawn; its components do not run, because the original's actions must not happen twice.
        var copy = content.CopyAsleep(parent);
        copy.Active = true;
        if (copy.Get<Mask>() is { } mask) mask.On = false;
        if (copy.Get<Shape>() is { } card) card.Shadow = 0; // it has no room in the picture: only pieces in the corners would show
        if (copy.FindBelow<CreationScorebarManager>(Inactive.Include) is { } scorebar
            && scorebar.Rect.Width * ScorebarScale <= copy.Rect.Width)
            scorebar.Place.LocalScale = new(ScorebarScale, ScorebarScale, 1);
        Canvas.UpdateAll();
    }

    public Camera GetCamera() => ScreenshotCamera;

    public Vector3[] GetWorldCorners()
    {
        var corners = new Vector3[4];
        ParentContent.WorldCorners(corners);
        return corners;
    }

    private void FitTo(Vector2 pixels)
    {
        ScreenshotCamera.Target!.Resize((int)MathF.Ceiling(pixels.X), (int)MathF.Ceiling(pixels.Y));
        var size = ScreenshotCamera.Target.Size;
        ScreenshotCamera.HalfHeight = size.Y / 2;
        ScreenshotCamera.Place.Position = new(size / 2, ScreenshotCamera.Place.Position.Z);
        ParentContent.Object.FindAbove<Canvas>()!.PictureSize = size;
    }

    private static ScreenshotView Make()
    {
        var made = new SceneObject(nameof(ScreenshotView));
        var camera = Camera.ForUi("Camera", made);
        camera.On = false;
        camera.Clear = ClearMode.Color;
        camera.Background = Color.White;
        camera.Target = new((int)Device.Pixels.X, (int)Device.Pixels.Y);
        var canvas = SceneObject.NewUi("Canvas", made).Add<Canvas>();
        canvas.Object.Add<CanvasScale>();
        camera.Take(canvas);
        var frame = new SceneObject("Content", canvas.Object);
        frame.Rect.Fill();
        return made.Add<ScreenshotView>(view => (view.ParentContent, view.ScreenshotCamera) = (frame.Rect, camera));
    }
}
