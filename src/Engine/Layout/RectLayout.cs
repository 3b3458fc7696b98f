using Engine.Objects;

namespace Engine.Layout;

/// <summary>What a rectangle can ask of the layout.</summary>
public static class RectLayout
{
    extension(UiRect rect)
    {
        /// <summary>Runs the layout before it returns: sizes and positions are then final.</summary>
        public void LayoutNow() => LayoutRun.Now(rect);

        /// <summary>Returns the size that the contents ask for; computed at once, whether a layout is pending or not.</summary>
        public SizeWish WishFor(Axis axis) => SizeWish.Of(rect, axis);
        public float PreferredWidth => rect.WishFor(Axis.Horizontal).Preferred;
        public float PreferredHeight => rect.WishFor(Axis.Vertical).Preferred;
    }
}
