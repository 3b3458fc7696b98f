using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.ScrollViews;

/// <summary>Fades out a list at the edges beyond which it continues.</summary>
public sealed class ScrollFade : Component
{
    public enum ScrollPosition
    {
        Top = 0,
        Between = 1,
        Bottom = 2,

        /// <summary>The whole list is visible.</summary>
        None = 3,
    }

    private ScrollPosition previousScrollPosition;

    /// <summary>The mask of the visible area.</summary>
    [field: Designed] public Picture MaskImage { get; set; } = null!;
    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public Sprite? TopFadeMask { get; set; }
    [field: Designed] public Sprite? BottomFadeMask { get; set; }
    [field: Designed] public Sprite? TopBottomFadeMask { get; set; }

    /// <summary>The distance from an end at which the list counts as scrolled to that end.</summary>
    [field: Designed] public float NormalizedScrollBeforeFade { get; set; } = 0.005f;

    protected override void Started() => SetMask(previousScrollPosition);

    protected override void EachFrame()
    {
        var position = GetScrollPosition();
        if (position == previousScrollPosition) return;
        previousScrollPosition = position;
        SetMask(position);
    }

    private ScrollPosition GetScrollPosition()
    {
        // A list that fits completely cannot be dragged.
        ScrollRect.Upright = ScrollRect.Hidden.Y > 0;
        if (!ScrollRect.Upright) return ScrollPosition.None;
        var position = ScrollRect.Position.Y;
        return position >= 1 - NormalizedScrollBeforeFade ? ScrollPosition.Top
            : position > NormalizedScrollBeforeFade ? ScrollPosition.Between
            : ScrollPosition.Bottom;
    }

    private void SetMask(ScrollPosition position) => MaskImage.Sprite = position switch
    {
        ScrollPosition.Top => BottomFadeMask,
        ScrollPosition.Between => TopBottomFadeMask,
        ScrollPosition.Bottom => TopFadeMask,
        _ => null,
    };
}
