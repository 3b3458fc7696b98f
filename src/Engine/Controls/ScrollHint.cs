using Engine.Maths;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>Fades out the last visible line while there is more content below it.</summary>
public sealed class ScrollHint : Component
{
    private const float Height = 40;

    [Designed] private ScrollView scroll = null!;
    [Designed] private Shape fade = null!;

    public static void Put(ScrollView scroll, Color ground) => Lifecycle.Build(() =>
    {
        var fade = scroll.Object.Put<Shape>("More", shape => (shape.Tint, shape.LowerColor) = (ground.WithOpacity(0), ground));
        (fade.Rect.AnchorLow, fade.Rect.AnchorHigh, fade.Rect.Pivot) = (default, new(1, 0), new(0.5f, 0));
        (fade.Rect.ExtraSize, fade.Rect.Position2) = (new(0, Height), default);
        return scroll.Object.Add<ScrollHint>(hint => (hint.scroll, hint.fade) = (scroll, fade));
    });

    protected override void Late() => fade.Object.Active = scroll.Hidden.Y > 1 && scroll.Position.Y > 0.01f;
}
