/*
 * Works out measures, text styles and panel options for buttons, speech bubbles and progress bars.
 * The methods are static and keep no state: the result depends on the arguments and the design
 * tokens. Those that go by size hand Of one value for each of four named sizes and a last one for
 * any other size. The panel options are made to suit StylizedPanel, where the bottom padding
 * becomes the lip and the secondary colour fills it.
 */
using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Maths;
using Engine.Pictures;
using static DesignSystem.Tokens.Types.Size;

namespace DesignSystem.Resources;

// Derives sizes and colours from the widgets' options.
public sealed partial class TessaroResources
{
    private const float LipPart = 0.8f;
    private static readonly Insets shadowBelow = new(0, Bottom: 5, 0, 0);

    /// <summary>The height of a button, which is also its smallest width.</summary>
    public static int GetButtonSize(Types.Size size) => Of(size, 48, 56, 72, 96, 56);
    /// <summary>
    /// The last value, here 56, applies to any size other than the four named ones.
    /// </summary>
    public static int GetContentHorizontalPadding(Types.Size size) => Of(size, 24, 32, 40, 48, 56);
    public static int GetContentVerticalPadding(Types.Size size) => Of(size, 8, 12, 16, 20, 56);
    public static int GetContentSpacing(Types.Size size) => Of(size, 8, 12, 16, 20, 56);
    public static float GetIconButtonHeight(Types.Size size) => Of(size, 24, 32, 40, 48, 32);

    /// <summary>The button size relative to that of a large button.</summary>
    public static float GetSizeRatio(Types.Size size) => GetButtonSize(size) / (float)GetButtonSize(Large);
    public static Vector2 GetSpeechBubbleContentPadding(Types.Size size) =>
        Of<Vector2>(size, new(8, 8), new(12, 8), new(16, 8), new(20, 8), new(8, 12));
    public static int GetSpeechBubbleContentSpacing(Types.Size size) => Of(size, 4, 8, 12, 16, 56);
    public static int GetSpeechBubbleHeight(Types.Size size) => Of(size, 24, 32, 40, 48, 32);

    public static Typography.TextStyle GetTextStyleButtonFromSize(Types.Size size) =>
        Of(size, Typography.LabelSM, Typography.LabelMD, Typography.LabelLG, Typography.LabelXL, Typography.LabelLG);

    /// <summary>
    /// For the four named sizes this is one step below the button's label, for example LabelMD
    /// instead of LabelLG at Large.
    /// </summary>
    public static Typography.TextStyle GetTextStyleSpeechBubbleFromSize(Types.Size size) =>
        Of(size, Typography.LabelXS, Typography.LabelSM, Typography.LabelMD, Typography.LabelLG, Typography.LabelSM);

    /// <summary>
    /// Decides about the lip only; the shadow is settled separately in
    /// GetBackgroundStylizedPanelOptions.
    /// </summary>
    public static bool IsElevated(Types.Appearance appearance) =>
        appearance is Types.Appearance.Elevated or Types.Appearance.ElevatedNoShadow;

    /// <summary>The visible height of the lip below a button's face.</summary>
    public static int GetButtonLip(Types.Appearance appearance, Types.ButtonState state) =>
        !IsElevated(appearance) ? 0 : state == Types.ButtonState.Pressed ? 2 : 6;

    /// <summary>
    /// On white, GetProgressBarInsets takes 2 above and 2 below, which leaves 4 of these 8 for the
    /// track.
    /// </summary>
    public static int GetProgressBarHeight(bool onWhite) => onWhite ? 8 : 20;

    /// <param name="progress">Whether the panel is the filled part of the button.</param>
    public static StylizedPanelOptions GetBackgroundStylizedPanelOptions(Types.Appearance appearance, Types.ColorStyle style,
        Types.ButtonState state, Types.Size size, bool progress, bool shadow)
    {
        // The state picks the colours here and the lip's height below, so a pressed elevated
        // button changes both: its lip shrinks from 6 to 2.
        var colors = Button.GetColorConfiguration(appearance, style).GetState(state);
        var color = progress ? colors.BackgroundProgress : colors.Background;
        // Elevated has a shadow in any case and ElevatedNoShadow in none; the other appearances
        // follow the parameter.
        var hasShadow = appearance == Types.Appearance.Elevated || shadow && appearance != Types.Appearance.ElevatedNoShadow;
        // Rounding is twice the radius, so a round button of size 48 gets a radius of 24, half its
        // height. ShadowEnabled stays true even without a shadow; the zero ShadowSize is what
        // stops the panel from drawing one.
        return new()
        {
            PrimaryColor = color, SecondaryColor = Lip(color),
            Rounding = appearance == Types.Appearance.Round
                ? GetButtonSize(size)
                : StylizedPanelOptions.RoundingOf(Of(size, BorderRadius.Sm, BorderRadius.Sm, BorderRadius.Md, BorderRadius.Lg,
                    BorderRadius.Sm)),
            Padding = new(0, GetButtonLip(appearance, state), 0, 0),
            ShadowSize = hasShadow ? shadowBelow : default,
        };
    }

    public static StylizedPanelOptions GetSpeechBubbleBackgroundStyle(Types.ColorStyle style)
    {
        // Padding and rounding keep their defaults of zero, so the face fills the whole rectangle
        // with square corners unless the caller sets a rounding.
        var color = Background.GetColorConfiguration(style).Background;
        return new() { PrimaryColor = color, SecondaryColor = color, ShadowEnabled = false };
    }

    /// <summary>The filled part of a progress bar.</summary>
    public static StylizedPanelOptions GetProgressBarFill(bool onWhite) => new()
    {
        PrimaryColor = Colors.Action.Primary.Enabled, SecondaryColor = Lip(Colors.Action.Primary.Enabled),
        ShadowEnabled = !onWhite, ShadowSize = onWhite ? default : new(0, Bottom: 2, 0, 0),
    };

    /// <summary>The track behind the filled part of a progress bar.</summary>
    public static StylizedPanelOptions GetProgressBarTrack(bool onWhite) => Flat(onWhite ? Colors.Layer.Strong : Colors.Layer.Default);

    /// <summary>The frame around the track and the filled part.</summary>
    public static StylizedPanelOptions GetProgressBarFrame(bool onWhite) =>
        Flat(onWhite ? Colors.Transparent : Colors.Action.TonalOnDark.Enabled);

    /// <summary>The distance of the track from the frame.</summary>
    public static Insets GetProgressBarInsets(bool onWhite) => onWhite ? new Insets(0, Bottom: 2, 0, Top: 2) : 4;

    /// <summary>
    /// Without padding there is no border to see; the second colour matters only once a caller adds
    /// some.
    /// </summary>
    private static StylizedPanelOptions Flat(Color color) => new() { PrimaryColor = color, SecondaryColor = color, ShadowEnabled = false };

    /// <summary>
    /// The panel multiplies the border by the face's alpha when it draws. Full opacity here keeps a
    /// see-through colour from being counted twice.
    /// </summary>
    private static Color Lip(Color color) => color.AdjustBrightness(LipPart).WithOpacity(1);

    /// <summary>
    /// The order of the values is small, medium, large, extra large, other. A size added to the
    /// enum falls to the last one without an error, so check each caller when adding one.
    /// </summary>
    private static T Of<T>(Types.Size size, T small, T medium, T large, T xtraLarge, T other) => size switch
    {
        Small => small,
        Medium => medium,
        Large => large,
        XtraLarge => xtraLarge,
        _ => other,
    };
}
