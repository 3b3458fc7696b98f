/*
 * Builds a button's child objects and updates them from its options and state. ShowContents sets
 * text, icon and spacing, ShowState sets colours and the raised position, and ShowWaiting swaps
 * the contents for a spinner. The progress fill and the spinner are made only when first needed
 * and then kept, hidden when not in use. The order matters: ShowContents makes text and icon
 * visible again, so a waiting button needs ShowWaiting after it, and SetProgress has no effect
 * until ShowState has made the fill.
 */
using DesignSystem.Panels;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace DesignSystem.Buttons;

/// <summary>The visible parts of a button. A raised button stands above its own rectangle, so that the lip below it fits in.</summary>
internal sealed class ButtonFace
{
    private const float SmallestText = 6, RingWidth = 4, RingGap = 4;

    private readonly UiGroup root;
    private readonly StylizedPanel background;
    private readonly Row content;
    private readonly Label text;
    private readonly Picture icon;
    private StylizedPanel? fill;
    private Picture? spinner;

    public ButtonFace(SceneObject button)
    {
        root = button.Part<UiGroup>("State");
        root.Rect.Fill();
        background = root.Object.Part<StylizedPanel>("Background");
        content = root.Object.Part<Row>("Content", static row => row.Align = Align.Middle);
        text = content.Object.Part<Label>("Text", static label =>
        {
            label.SmallestSize = SmallestText;
            label.Wraps = false;
            label.Align = TextAlign.Centre;
            label.Stand = TextStand.Capitals;
            label.CatchesTouches = false;
        });
        icon = content.Object.Part<Picture>("Icon", static picture => picture.CatchesTouches = false);
    }

    /// <summary>The preferred width of the button's contents.</summary>
    public float ContentWidth => content.Rect.PreferredWidth;

    public void ShowContents(ButtonOptions options)
    {
        var size = options.GetSize();
        var hasText = options.Text.Length > 0;
        // The sides lose their padding only if there is no text and the options do not ask for it.
        content.Padding = Padding.Sides(hasText || options.HasPadding ? TessaroResources.GetContentHorizontalPadding(size) : 0);
        content.Spacing = TessaroResources.GetContentSpacing(size);

        text.Object.Active = hasText;
        text.Text = options.Text;
        text.SetTextStyle(TessaroResources.GetTextStyleButtonFromSize(size));

        var sprite = options.GetIcon();
        icon.Object.Active = sprite is not null;
        if (sprite is null) return;
        sprite.ShowOn(icon, options.OverrideIconHeight > 0 ? options.OverrideIconHeight : TessaroResources.GetIconButtonHeight(size));
        // Index 0 puts the icon in front of the text, index 1 right behind it.
        icon.Object.ChildIndex = options.IconOnLeft ? 0 : 1;
    }

    public void ShowState(ButtonOptions options, Types.ButtonState state)
    {
        var (size, lip) = (options.GetSize(), TessaroResources.GetButtonLip(options.Appearance, state));
        var colors = Tokens.Button.GetColorConfiguration(options.Appearance, options.Style).GetState(state);
        root.Opacity = colors.RootStateAlpha;
        // A negative inset moves an edge outwards. With a lip of 4 the background grows by 4 at
        // the top, while the contents below keep their height and move up by 4.
        background.Rect.Fill(top: -lip);
        background.SetOptions(TessaroResources.GetBackgroundStylizedPanelOptions(options.Appearance, options.Style, state, size,
            progress: false, options.Shadow));
        content.Rect.Fill(bottom: lip, top: -lip);
        text.Tint = colors.Text;
        // White leaves the picture's own colours unchanged.
        icon.Tint = options.ColorizeIcon ? colors.Text : Color.White;
        if (spinner is not null) spinner.Tint = colors.Text;

        if (options.ShowProgress) fill ??= MakeFill();
        if (fill is null) return;
        // The mask is the fill's parent, so switching it hides both; a fill that was made once is
        // reused when progress is shown again.
        fill.Object.Parent!.Active = options.ShowProgress;
        fill.SetOptions(TessaroResources.GetBackgroundStylizedPanelOptions(options.Appearance, options.Style, state, size, progress: true,
            shadow: false) with
        { ShadowEnabled = false });
    }

    public void ShowWaiting(ButtonOptions options, bool waiting)
    {
        var sprite = TessaroResources.Instance.GetSpinner(options.Spinner);
        // Without a sprite for the spinner the text and icon stay visible, even while the button
        // waits.
        var turns = waiting && sprite is not null;
        if (turns)
        {
            spinner ??= MakeSpinner();
            sprite!.ShowOn(spinner, TessaroResources.GetIconButtonHeight(options.GetSize()));
        }
        if (spinner is not null) spinner.Object.Active = turns;
        text.Object.Active = !turns && text.Text.Length > 0;
        icon.Object.Active = !turns && options.GetIcon() is not null;
    }

    public void SetProgress(float progress)
    {
        if (fill is null) return;
        progress = Math.Clamp(progress, 0, 1);
        var mask = fill.Rect.ParentRect!;
        // The two anchors cancel each other out. At 0.25 the mask covers a quarter of the button
        // and the fill is 1 / 0.25 = 4 times as wide as the mask, which is the full width again.
        // The lower bound of 0.001 avoids a division by zero at progress 0, where the mask has no
        // width anyway.
        mask.AnchorHigh = new(progress, 1);
        // The fill itself stays as wide as the button; the mask shows a part of it.
        fill.Rect.AnchorHigh = new(1 / MathF.Max(progress, 1e-3f), 1);
    }

    /// <summary>Shows or hides the focus ring. It goes around the whole button, so that it is visible on every colour.</summary>
    public void ShowRing(ButtonOptions options, bool shown)
    {
        // Hiding a ring that was never shown must not create one.
        if (!shown && root.Object.Child("Ring") is null) return;
        var ring = root.Object.Part<OutlinePanel>("Ring", static ring => ring.CatchesTouches = false);
        ring.Object.Active = shown;
        const float outside = RingWidth + RingGap;
        // The ring lies 4 + 4 = 8 outside the button, and further out at one edge by the lip. The
        // lip is that of the enabled state, whatever state the button is in, so the ring keeps its
        // place during a press.
        ring.Rect.Fill(-outside, -outside, -outside,
            -outside - TessaroResources.GetButtonLip(options.Appearance, Types.ButtonState.Enabled));
        ring.SetWidth(RingWidth);
        // Reads the rounding that ShowState gave the background, so that must have run before. A
        // rounding of 24 gives 24 / 2 + 8 = 20.
        ring.SetRounding(background.Options.Rounding / 2 + outside);
        ring.SetColor(Colors.Focus.Default);
    }

    private StylizedPanel MakeFill()
    {
        // The mask is a child of the background, so the fill follows it when the lip changes.
        var mask = background.Object.Part<Mask>("BackgroundProgressMask");
        mask.Rect.Fill();
        fill = mask.Object.Part<StylizedPanel>("BackgroundProgressImage");
        fill.CatchesTouches = false;
        fill.Rect.Fill();
        return fill;
    }

    private Picture MakeSpinner()
    {
        var made = content.Object.Part<Picture>("Spinner", static picture => picture.CatchesTouches = false);
        made.Object.GetOrAdd<Spinner>();
        // ShowState tints only a spinner that already exists, so a new one takes over the text's
        // current colour.
        made.Tint = text.Tint;
        return made;
    }
}
