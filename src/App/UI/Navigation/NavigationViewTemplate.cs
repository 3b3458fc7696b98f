using App.UI.SafeAreas;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Navigation;

/// <summary>The app's canvas, measured in points, with the layers for screens, bars and popups.</summary>
[Template]
internal static class NavigationViewTemplate
{
    internal static NavigationView Make()
    {
        var canvas = Canvas.New("UICanvas").Object;
        canvas.Add<CanvasScale>();
        canvas.Add<MoskSafeAreaHelper>();
        var (fade, link) = (PutCover(canvas, "FadeLayer"), PutCover(canvas, "DeepLinkingFadeLayer"));
        return canvas.Add<NavigationView>(view => (view.FadeLayerImage, view.DeepLinkingFadeLayerImage) = (fade, link));
    }

    private static Shape PutCover(SceneObject canvas, string name)
    {
        var cover = canvas.Put<Shape>(name, shape => (shape.Tint, shape.CatchesTouches) = (Color.Clear, false));
        cover.Rect.Fill();
        return cover;
    }
}

[Template]
internal static class NavigationInteractionBlockerTemplate
{
    internal static NavigationInteractionBlocker Make()
    {
        var blocker = SceneObject.NewUi("Blocker");
        blocker.Rect.Fill();
        blocker.Add<Shape>(shape => shape.Tint = ColorLibrary.Scrim);
        return blocker.Add<NavigationInteractionBlocker>();
    }
}
