using Engine.Layout;
using Engine.Objects;

namespace App.Utility;

/// <summary>Changes rectangles, except those whose own object is switched off. The state of parent objects is ignored.</summary>
public static class UiRectExtensions
{
    public static void SetWidthIfActive(this UiRect uiRect, float width)
    {
        if (uiRect.Object.Active) uiRect.SetWidth(width);
    }

    public static void SetHeightIfActive(this UiRect uiRect, float height)
    {
        if (uiRect.Object.Active) uiRect.SetHeight(height);
    }

    public static float GetHeightIfActive(this UiRect uiRect) => uiRect.Object.Active ? uiRect.Height : 0;

    public static void RebuildLayoutImmediateIfActive(this UiRect uiRect)
    {
        if (uiRect.Object.Active) uiRect.LayoutNow();
    }

    public static void SetAnchoredXPosition(this UiRect uiRect, float xPosition) =>
        uiRect.Position2 = uiRect.Position2 with { X = xPosition };
    public static void SetAnchoredYPosition(this UiRect uiRect, float yPosition) =>
        uiRect.Position2 = uiRect.Position2 with { Y = yPosition };
    public static void SetSizeDeltaWidth(this UiRect uiRect, float w) => uiRect.ExtraSize = uiRect.ExtraSize with { X = w };
}
