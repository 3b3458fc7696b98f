using App.Utility;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>
/// Makes the popup as wide as its buttons need, wider only as far as this avoids scrolling, and as high as its content up to a limit.
/// Everything is computed within one call, so that no intermediate size is visible.
/// </summary>
public sealed class PopupSizeManager : Component
{
    /// <summary>Tolerance for rounding errors in heights.</summary>
    private const float Slack = 0.5f;

    [field: Designed] public float MinWidth { get; set; }
    [field: Designed] public float MaxWidth { get; set; }
    [field: Designed] public float MaxHeight { get; set; }
    [field: Designed] public float MaxTextWidth { get; set; }
    [field: Designed] public int MaximumIterations { get; set; } = 6;

    /// <summary>The column of the panel's parts.</summary>
    [field: Designed] public Column MainLayoutGroup { get; set; } = null!;
    [field: Designed] public UiRect ButtonsContainer { get; set; } = null!;

    /// <summary>The visible area of the scrolling content.</summary>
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
        // If the texts are too long for the widest popup, the buttons share the available width.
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

    /// <summary>Rounds up to an even number: the panel is centred, and half of an odd size would blur its edges and contents.</summary>
    private static float Even(float size) => 2 * MathF.Ceiling(size / 2);

    private void SetTextWidth(float width)
    {
        ScrollableArea.SetWidthIfActive(width);
        RationaleContainer.SetWidthIfActive(width);
        ScrollContentContainer.RebuildLayoutImmediateIfActive();
    }
}
