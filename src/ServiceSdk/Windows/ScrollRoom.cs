using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>Gives a scrolling view the height of its content, but at most <see cref="Most"/>.</summary>
internal sealed class ScrollRoom : Component, ISized
{
    private float contentHeight;

    public ScrollView View { get; set; } = null!;
    public float Most { get; set; }

    public SizeWish WishFor(Axis axis) => axis == Axis.Horizontal
        ? SizeWish.None
        : new(0, Math.Min(Most, View.Content!.Rect.WishFor(Axis.Vertical).Preferred), SizeWish.Unset);

    // The content is laid out separately from the groups around it, so they have to be told when its height changes.
    protected override void Late()
    {
        var height = View.Content!.Rect.Height;
        if (height == contentHeight) return;
        contentHeight = height;
        Rect.MarkLayout();
    }
}
