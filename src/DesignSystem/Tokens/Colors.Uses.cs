/*
 * Assigns palette colours to uses such as actions, layers, texts and borders, so that a widget can
 * ask for a purpose and not for a shade. The fields sit in nested classes and take their values
 * from the palette fields of the outer class, whose initialisation runs before the first of them
 * is read. Changing a palette entry therefore changes every use that names it, while changing a
 * line here affects one use alone. Button reads the actions together with the matching texts under
 * Text.On, so the two should be changed as pairs.
 */
using Engine.Maths;

namespace DesignSystem.Tokens;

// The colours by their use. Icons have the colours of texts.
public static partial class Colors
{
    /// <summary>
    /// Backgrounds of things that can be pressed. Within Colors the plain name Action means this
    /// class and hides the delegate System.Action.
    /// </summary>
    public static class Action
    {
        public static class Primary
        {
            public static readonly Color Enabled = Yellow200, Pressed = Yellow400, Disabled = Yellow75;

            /// <summary>
            /// Pressed and Disabled are the same yellow; a disabled button differs by its text
            /// colour and its opacity of 0.6.
            /// </summary>
            public static class Vandrel { public static readonly Color Enabled = Yellow200, Pressed = Yellow400, Disabled = Yellow400; }
        }

        public static class Secondary
        {
            /// <summary>
            /// Enabled and Disabled are both white, so the disabled look rests on the text colour
            /// and the opacity that Button adds.
            /// </summary>
            public static readonly Color Enabled = White, Pressed = OffWhite, Disabled = White;

            /// <summary>
            /// For buttons on a white ground, where the white of Secondary would not show. Button
            /// uses it for SecondaryOnWhite, which also keeps its pressed colour when elevated.
            /// </summary>
            public static class OnDefault { public static readonly Color Enabled = Gray50, Pressed = Gray100, Disabled = Gray75; }

            public static class Vandrel
            {
                public static readonly Color Enabled = Purple1100, Pressed = Purple1200, Disabled = Purple1100;

                public static class OnDefault
                {
                    public static readonly Color Enabled = Purple1100, Pressed = Purple1200, Disabled = Purple1100;
                }
            }
        }

        public static class Emphasis { public static readonly Color Enabled = Red900, Pressed = Red1100, Disabled = Red700; }
        public static class Positive { public static readonly Color Enabled = Green900, Pressed = Green1100, Disabled = Green600; }
        public static class Negative { public static readonly Color Enabled = Red1100, Pressed = Red1300, Disabled = Red800; }

        /// <summary>
        /// Translucent backgrounds that let the ground show through. Button takes both its tonal
        /// and its transparent styles from here. Disabled equals Enabled, so a disabled tonal
        /// button is told apart by its text and by the opacity of 0.4.
        /// </summary>
        public static class Tonal
        {
            public static class Light
            {
                public static readonly Color Enabled = TransparentWhite300, Pressed = TransparentWhite600, Disabled = TransparentWhite300;
            }
            public static class Dark
            {
                public static readonly Color Enabled = TransparentBlack300, Pressed = TransparentBlack600, Disabled = TransparentBlack300;
            }
        }

        public static class TonalOnDark
        {
            /// <summary>
            /// The last two digits of the disabled colour are its opacity: hexadecimal 19 is 25 of
            /// 255, about 10%, half of the enabled 20%.
            /// </summary>
            public static readonly Color Enabled = TransparentBlack300, Pressed = TransparentBlack600, Disabled = Hex("00000019");
        }
        public static class TonalOnLight { public static readonly Color Enabled = TransparentWhite300, Pressed = TransparentWhite600; }
        public static class VandrelSecondary
        {
            public static readonly Color Enabled = Purple1100, Pressed = Purple1200, Disabled = Purple1100;
        }
        public static class SecondaryOnWhite { public static readonly Color Enabled = Gray50, Pressed = Gray100, Disabled = Hex("414141"); }
        public static class VandrelSecondaryOnDefault
        {
            public static readonly Color Enabled = Purple1100, Pressed = Purple1100, Disabled = Purple1100;
        }
    }

    public static class Accent
    {
        /// <summary>
        /// Default and Enabled are the same blue but separate fields, so that a resting accent and
        /// a control can be changed independently.
        /// </summary>
        public static readonly Color Default = Blue1000, Subdued = Blue600, Strong = Blue1100, Enabled = Blue1000, Pressed = Blue1200,
            Disabled = Blue700;

        public static class Vandrel
        {
            /// <summary>
            /// The scale runs the other way than above: Subdued is the darker blue and Strong the
            /// lighter one, because the Vandrel layers are dark purples against which a light
            /// colour stands out.
            /// </summary>
            public static readonly Color Default = Blue900, Subdued = Blue1000, Strong = Blue700, Enabled = Blue900, Pressed = Blue1100,
                Disabled = Blue1000;
        }
    }

    public static class Progress
    {
        /// <summary>
        /// Primary is a darker yellow than the enabled and pressed backgrounds of Action.Primary,
        /// so the filled part shows in both states. Button passes Primary, Accent and Emphasis on
        /// to Of.
        /// </summary>
        public static readonly Color Default = Gray200, Primary = Yellow500, Secondary = Gray200, Accent = Blue1100, Emphasis = Red1100;

        public static class Vandrel
        {
            public static readonly Color Default = Purple1300, Primary = Yellow500, Secondary = Purple1200, Accent = Blue1100,
                Emphasis = Red1100;
        }
    }

    public static class Layer
    {
        /// <summary>
        /// Surfaces that carry contents. Strong is the darkest of the three, Default the lightest.
        /// </summary>
        public static readonly Color Default = White, Subdued = Gray50, Strong = Gray200;

        /// <summary>
        /// Button also uses Strong and Subdued as the backgrounds of its VandrelStrong style, so a
        /// change here reaches those buttons.
        /// </summary>
        public static class Vandrel { public static readonly Color Default = Purple1200, Subdued = Purple1100, Strong = Purple1300; }
        public static class Neutral
        {
            public static readonly Color Default = White, Subdued = Gray50, Strong = Gray200, Enabled = Gray300, Pressed = Gray500;
        }

        public static class Primary
        {
            public static readonly Color Default = Yellow100, Subdued = Yellow50, Strong = Yellow600, Enabled = Yellow200,
                Pressed = Yellow400;
        }

        /// <summary>
        /// Informative and Positive use the steps 100, 50 and 900 of their families. Warning has
        /// the much lighter 400 as Strong, and Negative starts a step further on, at 200 and 100.
        /// </summary>
        public static class Informative { public static readonly Color Default = Azure100, Subdued = Azure50, Strong = Azure900; }
        public static class Positive { public static readonly Color Default = Green100, Subdued = Green50, Strong = Green900; }
        public static class Warning { public static readonly Color Default = Yellow100, Subdued = Yellow50, Strong = Yellow400; }
        public static class Negative { public static readonly Color Default = Red200, Subdued = Red100, Strong = Red1100; }
    }

    public static class Text
    {
        /// <summary>
        /// Strong and Inverse are also the texts of tonal and transparent buttons: Strong on light
        /// ones, Inverse on dark ones.
        /// </summary>
        public static readonly Color Default = Gray1300, Subdued = Gray900, Strong = OffBlack, Inverse = White, Informative = Azure1000,
            Positive = Green1000, Warning = Orange1000, Negative = Red1100;

        /// <summary>
        /// Texts that lie on a filled area of the named kind, chosen for contrast with it.
        /// </summary>
        public static class On
        {
            /// <summary>
            /// Warning takes black because its strong layer is a bright yellow, while the strong
            /// informative layer is dark enough for white.
            /// </summary>
            public static readonly Color Informative = White, Warning = Black;

            /// <summary>
            /// Disabled text stays in the family of its background, here Yellow800 on Yellow75, and
            /// is then faded with the whole button.
            /// </summary>
            public static class Primary { public static readonly Color Enabled = Black, Disabled = Yellow800; }
            public static class Secondary { public static readonly Color Enabled = OffBlack, Disabled = Gray1000; }
            public static class Emphasis { public static readonly Color Enabled = White, Disabled = Red1100; }
            public static class Accent { public static readonly Color Enabled = White, Disabled = Blue50; }
            public static class Positive { public static readonly Color Enabled = White, Disabled = Green50; }
            public static class Negative { public static readonly Color Enabled = White, Disabled = Red1300; }
            public static class TonalLight { public static readonly Color Enabled = OffBlack; }
            public static class TonalDark { public static readonly Color Enabled = White; }
        }

        public static class Vandrel
        {
            public static readonly Color Default = Purple50, Subdued = Purple300, Strong = White, Inverse = OffBlack;

            /// <summary>
            /// Within Vandrel the plain name On means this class and not the one above. Primary and
            /// Accent have only a Disabled colour here; for VandrelPrimary, Button combines it with
            /// the Enabled colour of Text.On.Primary.
            /// </summary>
            public static class On
            {
                public static class Primary { public static readonly Color Disabled = Yellow900; }
                public static class Secondary { public static readonly Color Enabled = White, Disabled = Purple500; }
                public static class Accent { public static readonly Color Disabled = Blue400; }
            }
        }
    }

    /// <summary>
    /// Within Colors the plain name Border means this class and hides the one in
    /// DesignSystem.Tokens that holds radii and widths.
    /// </summary>
    public static class Border
    {
        public static readonly Color Default = Gray200, Subdued = Gray75, Strong = Gray400, Inverse = White;

        public static class Neutral
        {
            public static readonly Color Default = Slate800, Subdued = Slate500, Strong = Slate1100, Enabled = Slate800,
                Pressed = Slate1000;
        }

        public static class Primary
        {
            /// <summary>
            /// Two shades serve four names: Yellow200 at rest and Yellow400 for Strong and Pressed.
            /// </summary>
            public static readonly Color Default = Yellow200, Subdued = Yellow75, Strong = Yellow400, Enabled = Yellow200,
                Pressed = Yellow400;
        }

        /// <summary>
        /// These four status borders all use the steps 800, 500 and 1100, so a family needs those
        /// three shades to serve as a status here.
        /// </summary>
        public static class Informative { public static readonly Color Default = Azure800, Subdued = Azure500, Strong = Azure1100; }
        public static class Positive { public static readonly Color Default = Green800, Subdued = Green500, Strong = Green1100; }
        public static class Warning { public static readonly Color Default = Yellow800, Subdued = Yellow500, Strong = Yellow1100; }
        public static class Negative { public static readonly Color Default = Red800, Subdued = Red500, Strong = Red1100; }

        public static class Vandrel
        {
            public static readonly Color Default = Purple900, Subdued = Purple1100, Strong = Purple500;

            /// <summary>
            /// Mirrors Border.Primary: the shades of Subdued and Strong are swapped, since the
            /// lighter yellow is the stronger one on dark purple.
            /// </summary>
            public static class Primary { public static readonly Color Subdued = Yellow400, Strong = Yellow75; }
        }
    }

    public static class Overlay
    {
        /// <summary>
        /// Black at 60%, so what lies beneath keeps 40% of its brightness.
        /// </summary>
        public static readonly Color Default = TransparentBlack1000;
    }

    public static class Focus
    {
        public static readonly Color Default = Azure700;

        /// <summary>
        /// Lighter than the default focus colour, to stay visible on the dark Vandrel layers.
        /// </summary>
        public static class Vandrel { public static readonly Color Default = Azure500; }
    }
}
