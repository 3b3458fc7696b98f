using App.Utility;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>
/// Makes the popup as wide as its buttons need, wider only as far as that keeps the text from scrolling, and as high as
/// its content up to a limit. All of it happens inside the call, so that nobody sees the popup search for its size.
/// </summary>
public sealed class PopupSizeManager : Component
{
    /// <summary>What rounding may add to a height without anything being hidden.</summary>
    private const float Slack = 0.5f;

    [field: Designed] public float MinWidth { get; set; }
    [field: Designed] public float MaxWidth { get; set; }
    [field: Designed] public float MaxHeight { get; set; }
    [field: Designed] public float MaxTextWidth { get; set; }
    [field: Designed] public int MaximumIterations { get; set; } = 6;

    /// <summary>Stacks the panel's parts.</summary>
    [field: Designed] public Column MainLayoutGroup { get; set; } = null!;
    [field: Designed] public UiRect ButtonsContainer { get; set; } = null!;

    /// <summary>What the content is seen through.</summary>
    [field: Designed] public UiRect ScrollableArea { get; set; } = null!;
    [field: Designed] public UiRect ScrollContentContainer { get; set; } = null!;
    [field: Designed] public UiRect RationaleContainer { get; set; } = null!;

    private UiRect Panel => MainLayoutGroup.Rect;
    private float HorizontalPadding => MainLayoutGroup.Padding.Across;
    private float VerticalPadding => MainLayoutGroup.Padding.Along;
    private float ContentSpacing => MainLayoutGroup.Spacing;
    private bool IsScrolling => ScrollContentContainer.Height > ScrollableArea.Height + Slack;

    public void ResizePopup()
    {
        FitToButtonsWidth();
        FitToContentHeight();
        FitToContentWidth();
        FitToContentHeight();
    }

    private void FitToButtonsWidth()
    {
        // Too many words for the widest popup: the buttons share what there is.
        ButtonsContainer.SetWidthIfActive(MathF.Min(ButtonsContainer.PreferredWidth, MaxWidth - HorizontalPadding));
        var width = Even(Math.Clamp(ButtonsContainer.Width + HorizontalPadding, MinWidth, MaxWidth));
        Panel.SetWidthIfActive(width);
        SetTextWidth(MathF.Min(width - HorizontalPadding, MaxTextWidth));
    }

    private void FitToContentHeight()
    {
        Panel.RebuildLayoutImmediateIfActive();
        var content = ScrollContentContainer.Height;
        var rationale = RationaleContainer.GetHeightIfActive();
        var others = (rationale == 0 ? 0 : rationale + ContentSpacing) + VerticalPadding + ContentSpacing + ButtonsContainer.Height;
        ScrollableArea.SetHeightIfActive(MathF.Max(0, MathF.Min(content, MaxHeight - others)));
        Panel.SetHeightIfActive(Even(MathF.Min(others + content, MaxHeight)));
        Panel.RebuildLayoutImmediateIfActive();
    }

    private void FitToContentWidth()
    {
        var width = ScrollableArea.Width;
        if (width >= MaxTextWidth || !IsScrolling) return;
        SetTextWidth(MaxTextWidth);
        var textWidth = IsScrolling ? MaxTextWidth : MathF.Min(Even(FindWidestNonScrollingWidth(width)), MaxTextWidth);
        SetTextWidth(textWidth);
        Panel.SetWidthIfActive(Even(MathF.Max(ButtonsContainer.Width, textWidth) + HorizontalPadding));
    }

    private float FindWidestNonScrollingWidth(float scrolling)
    {
        var fitting = MaxTextWidth;
        for (var i = 0; i < MaximumIterations; i++)
        {
            var middle = (scrolling + fitting) / 2;
            SetTextWidth(middle);
            if (IsScrolling) scrolling = middle;
            else fitting = middle;
        }
        return fitting;
    }

    /// <summary>The panel stands in the middle: half an odd size would blur its edges and all that is on it.</summary>
    private static float Even(float size) => 2 * MathF.Ceiling(size / 2);

    private void SetTextWidth(float width)
    {
        ScrollableArea.SetWidthIfActive(width);
        RationaleContainer.SetWidthIfActive(width);
        ScrollContentContainer.RebuildLayoutImmediateIfActive();
    }
}
