using Engine.Devices;
using UiTools.Display;

namespace DesignSystem.Tokens;

/// <summary>The margins along the edges of the screen, in points.</summary>
public static class Margin
{
    public static readonly DisplayMargins PhonePortrait = new(48, 16, 16, 48), TabletPortrait = new(28, 24, 24, 32),
        PhoneLandscape = new(24, 24, 24, 24), TabletLandscape = new(24, 24, 24, 24);

    /// <summary>The margins for an orientation. Every orientation but upright counts as landscape, upside down too.</summary>
    public static DisplayMargins GetDisplayMargins(Orientation orientation) =>
        (orientation == Orientation.Portrait, DisplayUtility.IsTablet()) switch
        {
            (true, true) => TabletPortrait,
            (true, false) => PhonePortrait,
            (false, true) => TabletLandscape,
            (false, false) => PhoneLandscape,
        };
}
