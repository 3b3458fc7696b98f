using Engine.Layout;
using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>Tells banners about a part of a page, as long as no other page covers it.</summary>
public abstract class PageMark : Component
{
    protected bool IsInFront
    {
        get
        {
            if (!IsActiveAndOn) return false;
            var middle = Rect.PointToWorld(new(Rect.Min + Rect.Size / 2, 0));
            return Canvases.At(new(middle.X, middle.Y)) is { } element && element.Object.IsUnder(Object.Parent!);
        }
    }
}
