using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.ScrollViews;

/// <summary>Shows the scroll position of the list beside it, during scrolling and for a moment after.</summary>
public sealed class ScrollPositionIndicator : Component, ITakesDrags, ITakesWheel
{
    private const double FadeDelay = 1, FadeDuration = 0.5;
    private ScrollView scrollRect = null!;
    private Tween? indicatorTween;

    [field: Designed] public UiGroup PositionIndicator { get; set; } = null!;
    [field: Designed] public UiRect Knob { get; set; } = null!;

    void ITakesDrags.DragBegan(Pointer pointer) => Show();
    void ITakesDrags.Dragged(Pointer pointer) { }
    void ITakesDrags.DragEnded(Pointer pointer) => FadeOut();

    void ITakesWheel.Scrolled(Pointer pointer)
    {
        Show();
        FadeOut();
    }

    protected override void Created()
    {
        scrollRect = Get<ScrollView>()!;
        scrollRect.Scrolled += OnScrolling;
        PositionIndicator.Opacity = 0;
    }

    private void OnScrolling(Vector2 position)
    {
        Knob.AnchorLow = Knob.AnchorHigh = Knob.Pivot = new(0.5f, Math.Clamp(position.Y, 0, 1));
        Knob.Position2 = Vector2.Zero;
    }

    private void Show()
    {
        indicatorTween?.Kill();
        PositionIndicator.Opacity = scrollRect.Hidden.Y > 0 ? 1 : 0;
    }

    private void FadeOut()
    {
        indicatorTween?.Kill();
        indicatorTween = Tween.To(() => PositionIndicator.Opacity, value => PositionIndicator.Opacity = value, 0, FadeDuration)
            .After(FadeDelay).On(this);
    }

    /// <summary>Puts an indicator beside the list, in the same height.</summary>
    /// <param name="middle">Distance from the list's right edge to the indicator's middle.</param>
    internal static void PutBeside(ScrollView list, float middle)
    {
        const int width = 8, length = 88, space = 24;
        var track = list.Object.Parent!.Put<Shape>("PositionIndicator", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.White.WithOpacity(0.5f);
            shape.CatchesTouches = false;
        });
        var above = list.Rect;
        (track.Rect.AnchorLow, track.Rect.AnchorHigh) = (new(1, 0), Vector2.One);
        track.Rect.OffsetLow = new(-middle - width / 2, above.OffsetLow.Y + space);
        track.Rect.OffsetHigh = new(-middle + width / 2, above.OffsetHigh.Y - space);
        var group = track.Object.Add<UiGroup>();
        var knob = track.Object.Put<Shape>("Knob", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Blue;
            shape.CatchesTouches = false;
        });
        knob.Rect.Pin(new(0.5f, 1), Vector2.Zero, new(width, length));
        list.Object.Add<ScrollPositionIndicator>(indicator => (indicator.PositionIndicator, indicator.Knob) = (group, knob.Rect));
    }
}
