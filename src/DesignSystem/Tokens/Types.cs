/*
 * Lists the choices a widget offers, such as colour style, state and appearance; Button turns the
 * first three of these into colours.
 */
namespace DesignSystem.Tokens;

/// <summary>The options by which widgets vary.</summary>
public static class Types
{
    public enum ColorStyle
    {
        /// <summary>
        /// A new style also needs an arm in Button.ColorsOf, or it silently gets the colours of
        /// Primary, and a place in Button.IsTonalStyle if it is translucent.
        /// </summary>
        Primary, Secondary, Emphasis, Accent, Negative, Vandrel, TonalOnDark, TonalOnLight, TonalOnWhite,
        TransparentOnLight, TransparentOnDark, SecondaryOnWhite, VandrelStrong, VandrelSecondaryOnDefault, Positive, VandrelPrimary,
    }

    public enum ButtonState { Enabled, Pressed, Disabled }

    /// <summary>
    /// Within Types the plain name Size means this enumeration; elsewhere in the namespace it is
    /// the class with the element sizes.
    /// </summary>
    public enum Size { Small, Medium, Large, XtraLarge }

    public enum Appearance
    {
        /// <summary>The face stands on a lip and sinks into it while the button is pressed.</summary>
        Elevated,
        /// <summary>
        /// Keeps its colour when pressed, as Elevated does.
        /// </summary>
        ElevatedNoShadow,
        /// <summary>
        /// Filled and Round take the pressed colour of their style.
        /// </summary>
        Filled,

        /// <summary>A fully rounded shape.</summary>
        Round,
    }

    public enum Spinner { None, Default, Vandrel }

    public enum Knob { None, Default, Sparkle, Complete }

    public enum Icon
    {
        None, AddBuilder, ArrowLeft, ArrowDown, ArrowUp, ArrowRight, Bag, Close, ElementList, Gear, HappyBrick, Hourglass, House, Lock,
        MediaPause, Checkmark, ArrowsRotate, Pen, StartOver, ChevronArrowLeft, ChevronArrowRight, ChevronArrowUp, ChevronArrowDown,
        DeleteLeft, Away, BagFlat, BagsTwo, BagsWide, BrickComboSideSolidOff, BrickComboSideSolidOn, VandrelHappy, CheckedWhite, Crown,
        HouseHappy, LooseBricks, MusicNote, MusicNoteSlash, Questionmark, VolumeHigh, VolumeSlash, ModalMenuHappy, MediaPauseSolid,
        MediaPlaySolid, Subtitle, SubtitleSlash, Restart,
    }
}
