using DesignSystem.Tokens;
using UiTools.Display;
using UiTools.SafeZones;

namespace DesignSystem.Resources;

/// <summary>Keeps its rectangle away from the screen's edges by the margins of the design.</summary>
public sealed class TessaroMarginSafeZoneComponent : BaseSafeZoneComponent
{
    public override void Refresh() => ApplySafeZones(GetSettings());

    public static SafeZoneSettings GetSettings()
    {
        var margins = Margin.GetDisplayMargins(DisplayUtility.GetOrientationHandler().GetCurrentOrientation());
        return new()
        {
            ScreenTopMinMargin = (int)margins.Top, ScreenLeftMinMargin = (int)margins.Left,
            ScreenRightMinMargin = (int)margins.Right, ScreenBottomMinMargin = (int)margins.Bottom,
        };
    }
}
