/*
 * Works out the background, text and progress colours of a button in its enabled, pressed and
 * disabled states. GetColorConfiguration looks the style up in ColorsOf, which builds the three
 * states through Of, and then adapts the pressed state to the appearance and sets the opacity of
 * the disabled one. The caller picks a state with GetState and reads BackgroundProgress for the
 * filled part. Nothing is cached: each call builds a new value from the fixed colours in Colors.
 */
using Engine.Maths;
using static DesignSystem.Tokens.Types.ColorStyle;

namespace DesignSystem.Tokens;

/// <summary>The colours of buttons.</summary>
public static class Button
{
    /// <summary>
    /// The two alphas apply to the whole button, on top of the opacity its background already has:
    /// the 20% black of a disabled TonalOnDark button ends up at about 8%.
    /// </summary>
    private const float DisabledAlpha = 0.6f, DisabledTonalAlpha = 0.4f, ProgressSaturation = 0.6f;

    /// <param name="Text">The colour of texts and icons.</param>
    /// <param name="Progress">The colour of the filled part; if there is none, it is derived from the background.</param>
    /// <param name="RootStateAlpha">The opacity of the whole button.</param>
    public readonly record struct State(Color Background, Color Text, Color? Progress = null, float RootStateAlpha = 1)
    {
        /// <summary>
        /// Of gives the disabled state no Progress, so there it is derived for every style. Red700
        /// (FF554F) at 0.6 keeps its red at 1, while green rises from 0.33 to 0.6 and blue from
        /// 0.31 to 0.59.
        /// </summary>
        public Color BackgroundProgress => Progress ?? Background.AdjustSaturation(ProgressSaturation);
    }

    /// <summary>
    /// A default value of this struct bypasses the constructor of State, so its RootStateAlpha is 0
    /// and not 1.
    /// </summary>
    public readonly record struct ColorConfiguration(State Enabled, State Pressed, State Disabled)
    {
        /// <summary>
        /// A state outside the enumeration counts as enabled.
        /// </summary>
        public State GetState(Types.ButtonState state) => state switch
        {
            Types.ButtonState.Disabled => Disabled,
            Types.ButtonState.Pressed => Pressed,
            _ => Enabled,
        };
    }

    /// <summary>
    /// With Emphasis, a Filled button turns from Red900 to Red1100 when pressed, while an Elevated
    /// one stays Red900. The exception for SecondaryOnWhite holds for both elevated appearances,
    /// because "or" belongs to the pattern and binds before the "&amp;&amp;".
    /// </summary>
    public static ColorConfiguration GetColorConfiguration(Types.Appearance appearance, Types.ColorStyle style)
    {
        var colors = ColorsOf(style);
        // A raised button sinks when it is pressed, so its colour stays. On white that would hardly be visible.
        if (appearance is Types.Appearance.Elevated or Types.Appearance.ElevatedNoShadow && style != SecondaryOnWhite)
            colors = colors with { Pressed = colors.Enabled };
        // Of leaves every opacity at 1, so the disabled one has to be set here; the enabled and
        // pressed states stay at 1.
        return colors with
        {
            Disabled = colors.Disabled with
            {
                RootStateAlpha = IsTonalStyle(style)
            ? DisabledTonalAlpha
            : DisabledAlpha
            }
        };
    }

    /// <summary>
    /// The transparent styles count as tonal too: their pressed backgrounds come from the tonal
    /// colours. A style that is not listed here gets the opacity 0.6 when disabled, not 0.4.
    /// </summary>
    public static bool IsTonalStyle(Types.ColorStyle style) =>
        style is TonalOnDark or TonalOnLight or TonalOnWhite or TransparentOnLight or TransparentOnDark;

    /// <summary>
    /// Primary has no arm of its own but takes the last one, and so would a style newly added to
    /// the enumeration, without any error. Only Primary, VandrelPrimary, Emphasis and Accent pass a
    /// progress colour; the others have it derived from the background. VandrelStrong has the same
    /// background enabled and pressed.
    /// </summary>
    private static ColorConfiguration ColorsOf(Types.ColorStyle style) => style switch
    {
        Secondary => Of(Colors.Action.Secondary.Enabled, Colors.Action.Secondary.Pressed, Colors.Text.On.Secondary.Enabled,
            Colors.Action.Secondary.Disabled, Colors.Text.On.Secondary.Disabled),
        SecondaryOnWhite => Of(Colors.Action.Secondary.OnDefault.Enabled, Colors.Action.Secondary.OnDefault.Pressed,
            Colors.Text.On.Secondary.Enabled,
            Colors.Action.Secondary.OnDefault.Disabled, Colors.Text.On.Secondary.Disabled),
        Emphasis => Of(Colors.Action.Emphasis.Enabled, Colors.Action.Emphasis.Pressed, Colors.Text.On.Emphasis.Enabled,
            Colors.Action.Emphasis.Disabled, Colors.Text.On.Emphasis.Disabled, Colors.Progress.Emphasis),
        Accent => Of(Colors.Accent.Enabled, Colors.Accent.Pressed, Colors.Text.On.Accent.Enabled,
            Colors.Accent.Disabled, Colors.Text.On.Accent.Disabled, Colors.Progress.Accent),
        Negative => Of(Colors.Action.Negative.Enabled, Colors.Action.Negative.Pressed, Colors.Text.On.Negative.Enabled,
            Colors.Action.Negative.Disabled, Colors.Text.On.Negative.Disabled),
        Positive => Of(Colors.Action.Positive.Enabled, Colors.Action.Positive.Pressed, Colors.Text.On.Positive.Enabled,
            Colors.Action.Positive.Disabled, Colors.Text.On.Positive.Disabled),
        Vandrel => Of(Colors.Action.Secondary.Vandrel.Enabled, Colors.Action.Secondary.Vandrel.Pressed,
            Colors.Text.Vandrel.On.Secondary.Enabled,
            Colors.Action.Secondary.Vandrel.Disabled, Colors.Text.Vandrel.On.Secondary.Disabled),
        VandrelSecondaryOnDefault => Of(Colors.Action.Secondary.Vandrel.OnDefault.Enabled,
            Colors.Action.Secondary.Vandrel.OnDefault.Pressed,
            Colors.Text.Vandrel.On.Secondary.Enabled, Colors.Action.Secondary.Vandrel.OnDefault.Disabled,
            Colors.Text.Vandrel.On.Secondary.Disabled),
        VandrelStrong => Of(Colors.Layer.Vandrel.Strong, Colors.Layer.Vandrel.Strong, Colors.Text.Vandrel.On.Secondary.Enabled,
            Colors.Layer.Vandrel.Subdued, Colors.Text.Vandrel.On.Secondary.Disabled),
        TonalOnLight or TonalOnWhite => Of(Colors.Action.Tonal.Light.Enabled, Colors.Action.Tonal.Light.Pressed, Colors.Text.Strong,
            Colors.Action.Tonal.Light.Disabled, Colors.Action.Secondary.Disabled),
        TransparentOnLight => Of(Colors.Transparent, Colors.Action.Tonal.Light.Pressed, Colors.Text.Strong, Colors.Transparent,
            Colors.Action.Secondary.Disabled),
        TonalOnDark => Of(Colors.Action.Tonal.Dark.Enabled, Colors.Action.Tonal.Dark.Pressed, Colors.Text.Inverse,
            Colors.Action.Tonal.Dark.Disabled, Colors.Action.Secondary.Disabled),
        TransparentOnDark => Of(Colors.Transparent, Colors.Action.Tonal.Dark.Enabled, Colors.Text.Inverse, Colors.Transparent,
            Colors.Action.Secondary.Disabled),
        VandrelPrimary => Of(Colors.Action.Primary.Vandrel.Enabled, Colors.Action.Primary.Vandrel.Pressed, Colors.Text.On.Primary.Enabled,
            Colors.Action.Primary.Vandrel.Disabled, Colors.Text.Vandrel.On.Primary.Disabled, Colors.Progress.Primary),
        _ => Of(Colors.Action.Primary.Enabled, Colors.Action.Primary.Pressed, Colors.Text.On.Primary.Enabled,
            Colors.Action.Primary.Disabled, Colors.Text.On.Primary.Disabled, Colors.Progress.Primary),
    };

    /// <summary>
    /// Enabled and pressed share text and progress, so pressing changes nothing but the background.
    /// </summary>
    private static ColorConfiguration Of(Color enabled, Color pressed, Color text, Color disabled, Color disabledText,
        Color? progress = null) =>
        new(new(enabled, text, progress), new(pressed, text, progress), new(disabled, disabledText));
}
