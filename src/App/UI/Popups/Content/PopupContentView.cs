using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups.Content;

/// <summary>Shows a picture, or a copy of an existing object.</summary>
public sealed class PopupContentView : Component
{
    [Designed] private SizeHints layoutElement = null!;

    public static PopupContentView Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var layoutElement = parent.Put<SizeHints>("Content");
        return layoutElement.Object.Add<PopupContentView>(view => view.layoutElement = layoutElement);
    });

    public void Setup(PopupImageData data)
    {
        (layoutElement.MinWidth, layoutElement.Height) = (data.ImageWidth, data.Height);
        var image = Object.Put<Picture>("Image", image => (image.Sprite, image.KeepsAspect) = (data.Sprite, true));
        image.Rect.ExtraSize = new(data.ImageWidth, data.ImageHeight);
    }

    public void Setup(PopupEmbeddedViewData data)
    {
        (layoutElement.MinWidth, layoutElement.Height) = (data.EmbeddedView.Rect.Width, data.EmbeddedView.Rect.Height);
        var copy = data.EmbeddedView.Copy(Object);
        copy.Name = nameof(PopupContentView);
        // The copy is centred in the reserved space, whatever the original's position is.
        copy.Rect.Pin(new(0.5f), default, data.EmbeddedView.Rect.Size);
        copy.Active = true;
    }
}
