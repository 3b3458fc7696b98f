/*
 * Builds one pop-up from its design data and resolved texts, and reports presses through events.
 * Create fills the parent, adds the group used for fading and then runs Build. Build makes the
 * buttons first and the words second, because the space left for the text follows from the height
 * of the buttons and the picture. The events have no listeners while this runs; the caller
 * subscribes to the finished pop-up and then calls Show.
 */
using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using static InstructionsPlatform.Chrome.Popups.PopupArguments;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>
/// One pop-up: a picture, a title, a text and up to two buttons, one below the other; on phones the picture is beside the rest.
/// A text that does not fit can be scrolled.
/// </summary>
public sealed class Popup : Component
{
    private const float Padding = 24, Between = 32, BetweenTexts = 12, BetweenButtons = 16, EdgeOfScreen = 16;
    private const float EnterTime = 0.5f, RisesBy = 20;
    /// <summary>
    /// The width and height kept for the picture: across the top on tablets, at the right side on
    /// phones.
    /// </summary>
    private static readonly Vector2 picture = new(512, 256), phonePicture = new(288, 262);
    /// <summary>
    /// The second point lies above 1, so the curve overshoots its end; Show clamps the value, which
    /// keeps the panel from rising past its place.
    /// </summary>
    private static readonly Curve rising = new(new(0, 0), new(0.34f, 1.56f), new(0.64f, 1), new(1, 1));

    private StylizedPanel panel = null!;

    public event Action<ButtonType>? Answered;
    public event Action<bool>? ClearQueueToggled;

    /// <summary>Fades the pop-up and blocks its input.</summary>
    public UiGroup Group { get; private set; } = null!;

    /// <param name="getText">Returns the text for a key, or the custom text if the key asks for it.</param>
    public static Popup Create(SceneObject parent, PopupData data, Func<string, string, string> getText)
    {
        var made = parent.Put<Popup>("Popup");
        // Must come before Build, which takes the available height from this rectangle.
        made.Rect.Fill();
        made.Group = made.Object.Add<UiGroup>();
        var (terms, custom) = (data.Terms, data.CustomTexts);
        // An empty text stays empty here, and the label or button it belongs to is then not made.
        made.Build(data, new()
        {
            Title = getText(terms.Title, custom.Title), Description = getText(terms.Description, custom.Description),
            PrimaryText = getText(terms.PrimaryText, custom.PrimaryText),
            SecondaryText = getText(terms.SecondaryText, custom.SecondaryText),
        });
        return made;
    }

    /// <summary>Moves the pop-up up into its place.</summary>
    public void Show() =>
        Tween.Over(EnterTime, part => panel.Rect.Position2 = new(0, RisesBy * (Math.Clamp(rising.At(part), 0, 1) - 1))).On(panel);

    private void Build(PopupData data, PopupTexts texts)
    {
        var (isTablet, hasPicture) = (Device.IsTablet, data.Image is not null);
        // PopupManagerControl fills in its own default style before the data get here, so this
        // fallback serves data that come without one.
        var colors = Background.GetColorConfiguration(data.BackgroundColorStyle ?? Types.ColorStyle.Secondary);
        panel = Object.Put<StylizedPanel>("Panel");
        panel.SetOptions(new StylizedPanelOptions
        {
            PrimaryColor = colors.Background,
            Rounding = isTablet ? 80 : 64,
            ShadowSize = new(0, Bottom: isTablet ? 8 : 6, 0, 0),
            ShadowColor = Colors.TransparentBlack300,
        });

        // The width shared by texts and buttons. With padding, a tablet panel is 512 + 48 = 560
        // wide, a phone panel without a picture 480 + 48 = 528.
        var inner = isTablet ? picture.X : hasPicture ? 312 : 480;
        var area = isTablet ? picture : phonePicture;
        var left = new SceneObject("Words and buttons", panel.Object);
        var buttons = PutButtons(left, data, texts, inner);
        var words = PutWords(left, texts, colors, inner);

        // All elements but the text have a fixed height; the text gets the remaining one, or less if it is short.
        var above = isTablet && hasPicture ? area.Y + Between : 0;
        // Without buttons the gap above them goes too. Buttons of 136 take 136 + 32 = 168 on a
        // tablet and 136 + 16 = 152 on a phone.
        var below = buttons > 0 ? buttons + (isTablet ? Between : BetweenButtons) : 0;
        // Leaves the screen edge and the padding free at top and bottom, 2 * (16 + 24) = 80. On a
        // tablet 768 high, with a picture (256 + 32 = 288) and no buttons, the text may take 768 -
        // 80 - 288 = 400.
        var most = Rect.Height - 2 * (EdgeOfScreen + Padding) - above - below;
        var wished = words.Content!.Rect.Height;
        var height = MathF.Min(wished, most);
        // Scrolling is needed just when the text is higher than its space.
        words.Upright = wished > most;
        var whole = above + height + below;
        // On phones the column must be at least as high as the picture beside it. With buttons
        // taking 70 and a text of 130, the text's space grows from 130 to 262 - 70 = 192 and the
        // whole from 200 to 262.
        if (!isTablet && hasPicture)
        {
            (height, whole) = (MathF.Max(height, area.Y - below), MathF.Max(whole, area.Y));
            // Centres a short text in the enlarged space: 130 in 192 moves down by 31.
            if (wished < height) words.Content.Rect.Position2 = new(0, -(height - wished) / 2);
        }
        // A phone picture adds its width and a gap: 312 + 24 + 288 = 624, before the outer
        // padding.
        var width = inner + (!isTablet && hasPicture ? Padding + area.X : 0);
        panel.Rect.ExtraSize = new(width + 2 * Padding, whole + 2 * Padding);
        left.Rect.Pin(new(0, 0), new(Padding), new(inner, whole));
        words.Rect.Pin(new(0, 1), new(0, -above), new(inner, height));

        if (hasPicture)
        {
            var scene = PopupPicture.Put(panel.Object, data.Image!, data.Sign, isTablet);
            // On phones the picture takes the height of the whole column, which may exceed its own
            // 262 when the text is long.
            scene.Rect.Pin(isTablet ? new(0.5f, 1) : new(1, 0.5f), isTablet ? new(0, -Padding) : new(-Padding, 0),
                isTablet ? area : area with { Y = whole });
        }
        PutCloseButton(hasPicture, colors);
        if (data.ClearQueueToggle) PutToggle();
    }

    private ScrollView PutWords(SceneObject parent, PopupTexts texts, Background.ColorConfiguration colors, float width)
    {
        var scroll = parent.PutScrollView("Words");
        // The width has to be set before the layout below, since the height of wrapped text
        // depends on it.
        scroll.Rect.ExtraSize = new(width, 0);
        var column = scroll.Content!.Get<Column>()!;
        column.Spacing = BetweenTexts;
        // On the secondary background the title and the description get separate colours, default
        // and subdued; on an inverse one just the description differs.
        Put(texts.Title, Typography.HeadingXL, colors.Text == Colors.Text.On.Secondary.Enabled ? Colors.Text.Default : colors.Text);
        Put(texts.Description, Typography.BodyLG, colors.Text == Colors.Text.On.Secondary.Enabled ? Colors.Text.Subdued
            : colors.Text == Colors.Text.Inverse ? Colors.Purple300 : colors.Text);
        // Build reads the content's height right after this call, so the layout cannot wait for a
        // later frame.
        scroll.Rect.LayoutNow();
        return scroll;

        void Put(string text, Typography.TextStyle style, Color color)
        {
            if (text.Length == 0) return;
            var label = column.Object.PutLabel("Text", text).SetTextStyle(style);
            (label.Align, label.Tint) = (TextAlign.Centre, color);
        }
    }

    /// <summary>Places the buttons and returns their total height.</summary>
    private float PutButtons(SceneObject parent, PopupData data, PopupTexts texts, float width)
    {
        var (at, size) = (0f, Device.IsTablet ? Types.Size.Large : Types.Size.Medium);
        // Positions count upwards from the bottom, so the secondary button, placed first, lies
        // below the primary one. If it has no text, the primary button takes the bottom place.
        Put(texts.SecondaryText, data.SecondaryButtonColorStyle, data.SecondaryButtonAppearance, ButtonType.Secondary);
        Put(texts.PrimaryText, data.PrimaryButtonColorStyle, data.PrimaryButtonAppearance, ButtonType.Primary);
        return at;

        void Put(string text, Types.ColorStyle style, Types.Appearance appearance, ButtonType button)
        {
            if (text.Length == 0) return;
            if (at > 0) at += BetweenButtons;
            var made = ConfigurableButton.GenerateButton(new()
            {
                Text = text,
                Style = style,
                Appearance = appearance,
                Size = size,
                FitMinWidth = false,
            },
                $"{button}", parent, () => Answered?.Invoke(button));
            made.Rect.Pin(Vector2.Zero, new(0, at), new(width, made.Rect.Height));
            // The lip counts towards the height. Two buttons of 60 with their lips start at 0 and
            // 76, and the returned total is 136.
            at += made.Rect.Height + TessaroResources.GetButtonLip(appearance, Types.ButtonState.Enabled);
        }
    }

    private void PutCloseButton(bool isOnPicture, Background.ColorConfiguration colors)
    {
        var options = new ButtonOptions
        {
            Appearance = Types.Appearance.Filled, Icon = Types.Icon.Close, HasPadding = false,
            Style = isOnPicture ? Types.ColorStyle.Secondary : colors.DefaultButtonColorStyle,
        };
        var button = ConfigurableButton.GenerateButton(options, "Close", panel.Object, () => Answered?.Invoke(ButtonType.Close));
        // On a picture the button moves in by 24 + 8 = 32, since the picture itself begins at the
        // padding.
        var inset = isOnPicture ? Padding + 8 : 8;
        button.Rect.Pin(Vector2.One, new(-inset), button.Rect.Size);
    }

    private void PutToggle()
    {
        // Starts on, in step with PopupManagerControl, which sets its own flag when it shows a
        // pop-up with this switch. That first value is not reported through ClearQueueToggled.
        var toggle = panel.Object.PutToggle("Clear", isOn: true);
        toggle.Rect.Pin(new(0, 1), new(Padding, -12), toggle.Rect.Size);
        toggle.Changed += value => ClearQueueToggled?.Invoke(value);
    }
}
