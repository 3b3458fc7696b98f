using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Connecting;

/// <summary>Unfolds a banner downwards, and folds it up again. Reversing halfway takes half the time.</summary>
public sealed class NotificationResizer : Component
{
    private const double ExpandTime = 0.3, CollapseTime = 0.25;

    private float currentValue;
    private bool isExpanding;
    private Tween? motion;

    [field: Designed] public UiRect NotificationBackground { get; set; } = null!;
    [field: Designed] public UiRect NotificationDropShadow { get; set; } = null!;
    [field: Designed] public UiRect ExpandedContent { get; set; } = null!;
    [field: Designed] public int DropShadowSize { get; set; } = 12;

    /// <summary>By how much the unfolded banner is higher.</summary>
    [field: Designed] public float ExpandedHeightDifference { get; set; }

    public void ToggleSize()
    {
        isExpanding = !isExpanding;
        motion?.Kill();
        motion = isExpanding
            ? Tween.To(() => currentValue, SetValue, 1, Math.Abs(1 - currentValue) * ExpandTime).With(Ease.OutBack).On(this)
            : Tween.To(() => currentValue, SetValue, 0, currentValue * CollapseTime).With(Ease.InCubic).On(this);
    }

    private void SetValue(float value)
    {
        currentValue = value;
        var lower = -ExpandedHeightDifference * value;
        NotificationBackground.OffsetLow = new(0, lower);
        NotificationDropShadow.OffsetLow = new(0, lower - DropShadowSize);
        ExpandedContent.LocalScale = new(value, value, 1);
    }
}
