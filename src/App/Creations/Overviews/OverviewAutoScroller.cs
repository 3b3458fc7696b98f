using System.Numerics;
using App.Creations.Scrolling;
using Engine.Motion;
using Engine.Objects;

namespace App.Creations.Overviews;

/// <summary>Scrolls a page past its header, to the creations.</summary>
public sealed class OverviewAutoScroller : Component
{
    private const int AfterBackground = 104, ColumnWidth = 167, BeforeColumns = 26, MostCreations = 4;

    /// <summary>In seconds.</summary>
    [field: Designed] public float ScrollDuration { get; set; } = 1;
    [field: Designed] public UiRect Background { get; set; } = null!;
    [field: Designed] public ContentScroll ContentScroll { get; set; } = null!;
    [field: Designed] public UiRect ScrollContentRect { get; set; } = null!;
    [field: Designed] public UiRect[] ObjectsToScrollPast { get; set; } = [];
    [field: Designed] public int SpacingBetweenObjectsToScrollPast { get; set; }

    public void Scroll() => Tween.To(() => ScrollContentRect.Position2, at => ScrollContentRect.Position2 = at, GetTargetScrollPosition(),
        ScrollDuration).With(Ease.InOutQuad).On(this);

    public Vector2 GetTargetScrollPosition() => new(-(GetMinimumScroll() + GetUserCreationScroll()), 0);

    public int GetMinimumScroll() => (int)(ObjectsToScrollPast.Sum(static each => each.Width)
        + SpacingBetweenObjectsToScrollPast * ObjectsToScrollPast.Length - 1 - Background.Width + AfterBackground);

    public int GetUserCreationScroll() => (Math.Min(ContentScroll.ContentCount, MostCreations) + 1) / 2 * ColumnWidth + BeforeColumns;
}
