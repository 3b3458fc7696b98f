/*
 * Maps a colour style to a surface colour, a text colour to use on it and the style for secondary
 * buttons placed there. It is a single switch over the colour tokens and keeps no state; speech
 * bubbles take their background from it.
 */
using Engine.Maths;
using static DesignSystem.Tokens.Types.ColorStyle;

namespace DesignSystem.Tokens;

/// <summary>The colours of surfaces that carry text and buttons.</summary>
public static class Background
{
    /// <param name="DefaultButtonColorStyle">The style of secondary buttons on this background.</param>
    public readonly record struct ColorConfiguration(Color Background, Color Text, Types.ColorStyle DefaultButtonColorStyle);

    /// <summary>
    /// A style without an arm throws, so a new one needs an entry here before it can be used as a
    /// surface. The button style is one of the two transparent ones, matched to whether the surface
    /// counts as light or dark: Primary gives TransparentOnLight, Emphasis TransparentOnDark. The
    /// transparent styles name themselves, as what lies behind them stays visible.
    /// </summary>
    public static ColorConfiguration GetColorConfiguration(Types.ColorStyle style) => style switch
    {
        Primary => new(Colors.Action.Primary.Enabled, Colors.Text.On.Primary.Enabled, TransparentOnLight),
        Secondary => new(Colors.Action.Secondary.Enabled, Colors.Text.On.Secondary.Enabled, TransparentOnLight),
        SecondaryOnWhite => new(Colors.Action.SecondaryOnWhite.Enabled, Colors.Text.On.Secondary.Enabled, TransparentOnLight),
        Emphasis => new(Colors.Action.Emphasis.Enabled, Colors.Text.On.Emphasis.Enabled, TransparentOnDark),
        Accent => new(Colors.Accent.Enabled, Colors.Text.On.Accent.Enabled, TransparentOnDark),
        Negative => new(Colors.Action.Negative.Enabled, Colors.Text.On.Negative.Enabled, TransparentOnDark),
        Positive => new(Colors.Action.Positive.Enabled, Colors.Text.On.Positive.Enabled, TransparentOnDark),
        Vandrel => new(Colors.Layer.Vandrel.Default, Colors.Text.Vandrel.On.Secondary.Enabled, TransparentOnDark),
        VandrelStrong => new(Colors.Layer.Vandrel.Strong, Colors.Text.Vandrel.On.Secondary.Enabled, TransparentOnDark),
        VandrelSecondaryOnDefault => new(Colors.Action.Secondary.Vandrel.OnDefault.Enabled, Colors.Text.Vandrel.On.Secondary.Enabled,
            TransparentOnDark),
        TonalOnLight => new(Colors.Action.TonalOnLight.Enabled, Colors.Text.Strong, TransparentOnLight),
        TonalOnWhite => new(Colors.Layer.Subdued, Colors.Text.Strong, TransparentOnLight),
        TonalOnDark => new(Colors.Action.TonalOnDark.Enabled, Colors.Text.Inverse, TransparentOnDark),
        TransparentOnLight => new(Colors.Transparent, Colors.Text.Strong, TransparentOnLight),
        TransparentOnDark => new(Colors.Transparent, Colors.Text.Inverse, TransparentOnDark),
        _ => throw new ArgumentOutOfRangeException(nameof(style), style, "No surface has this style."),
    };
}
