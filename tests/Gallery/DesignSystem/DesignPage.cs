/*
 * Shows the design system's controls in six sections, of which one is visible at a time. Build
 * calls Section for each kind; that makes a scroll view, has a Put method fill its column and adds
 * the view to sections. States are drawn from that list, so there are none before Build has run,
 * and choosing one calls Show. The Put methods go through the values of enums, so a new value
 * turns up by itself. PutRow makes the rows that have a name and a ground.
 */
using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine.Content;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.DesignSystem;

/// <summary>All controls of which the instruction view consists, one kind at a time.</summary>
public sealed class DesignPage : GalleryPage
{
    private readonly List<SceneObject> sections = [];

    public override string Title => "The instruction view's buttons, panels, bars, bubbles and icons";

    public override IEnumerable<PageState> States => sections.Select(section => new PageState(section.Name, () => Show(section)));

    public override void Build(SceneObject root)
    {
        // If Build runs again on the same page object, States would otherwise also offer the
        // sections of the earlier root.
        sections.Clear();
        root.Add<RadialGradientBackground>(ground => ground.SetOptions(new() { Color1 = Colors.Azure50, Color2 = Color.Hex("8ABADA") }));
        Section(root, "Buttons", PutButtons);
        Section(root, "Sizes", PutSizes);
        Section(root, "Panels", PutPanels);
        Section(root, "Widgets", PutWidgets);
        Section(root, "Icons", PutIcons);
        Section(root, "Texts", PutTexts);
        // The sections are filled without being hidden; this leaves only the first one active.
        Show(sections[0]);
    }

    private void Show(SceneObject shown)
    {
        foreach (var section in sections) section.Active = section == shown;
    }

    private void Section(SceneObject root, string name, Action<SceneObject> fill)
    {
        var scroll = root.PutScrollView(name);
        scroll.Rect.Fill();
        var column = scroll.Content!.Get<Column>()!;
        (column.Padding, column.Spacing) = (16, 12);
        fill(column.Object);
        // Keeps the whole scroll view, not its column, so that Show switches the view off with all
        // that it holds. The view's name also becomes the name of the state.
        sections.Add(scroll.Object);
    }

    /// <summary>Adds a row of buttons for each style, with all appearances in all states.</summary>
    private static void PutButtons(SceneObject page)
    {
        foreach (var style in Enum.GetValues<Types.ColorStyle>())
        {
            // The ground suits the style, because buttons meant for dark or coloured grounds would
            // be hard to see on white. A style in neither group gets white.
            var row = PutRow(page, $"{style}",
                IsForDark(style) ? Colors.Purple1000 : IsForLight(style) ? Colors.Azure500 : Colors.White, 8);
            foreach (var appearance in Enum.GetValues<Types.Appearance>())
                foreach (var state in Enum.GetValues<Types.ButtonState>())
                {
                    var button = ConfigurableButton.GenerateButton(new()
                    {
                        Size = Types.Size.Small,
                        Appearance = appearance,
                        Style = style,
                        Text = "OK",
                    }, $"{appearance} {state}", row);
                    // Disabled and pressed are not among the options given above, so they are
                    // brought about after the button is made.
                    if (state == Types.ButtonState.Disabled) button.SetEnabled(false);
                    // No release follows, so that the button keeps its pressed look. There is no
                    // press to hand over, so Pressed has to get by with null.
                    if (state == Types.ButtonState.Pressed) ((ITakesPresses)button).Pressed(null!);
                }
        }
    }

    private static void PutSizes(SceneObject page)
    {
        foreach (var size in Enum.GetValues<Types.Size>())
        {
            var row = PutRow(page, $"{size}", Color.Clear, 24);
            // Put, declared at the end of the loop's body, adds to this size's row and gives back
            // the button, so that waiting and progress can be set on it at once.
            Put(new() { Size = size, Text = "Next", Icon = Types.Icon.ArrowRight });
            Put(new() { Size = size, Text = "Back", Icon = Types.Icon.ArrowLeft, IconOnLeft = true, Style = Types.ColorStyle.Secondary });
            Put(new() { Size = size, Icon = Types.Icon.ArrowLeft, HasPadding = false, Style = Types.ColorStyle.Secondary });
            Put(new() { Size = size, Text = "Waits" }).SetWaiting(true);
            Put(new() { Size = size, Text = "Loads", ShowProgress = true, Style = Types.ColorStyle.Accent }).SetProgress(0.6f);
            Put(new()
            {
                Size = size,
                Text = "Round",
                Appearance = Types.Appearance.Round,
                Shadow = true,
                Style = Types.ColorStyle.Positive,
            });

            ConfigurableButton Put(ButtonOptions options) => ConfigurableButton.GenerateButton(options, options.Text, row);
        }
        // The ready-made variants bring their own options, so they stand outside the loop over the
        // sizes.
        var top = PutRow(page, "Variants", Color.Clear, 24);
        foreach (var variant in new[] { ButtonVariants.BackButton, ButtonVariants.CloseButton, ButtonVariants.SettingsButton })
            ConfigurableButton.GenerateButton(variant, "Variant", top);
    }

    private static void PutPanels(SceneObject page)
    {
        var grid = page.Put<Grid>("Kinds", grid => (grid.Cell, grid.Spacing) = (new(216, 132), new(24, 32))).Object;
        // The three loops each change one thing and keep the rest alike, so that the panels can be
        // compared: here the rounding, then the border, then the shadow.
        foreach (var radius in Enum.GetValues<BorderRadius>())
            Put($"Radius {radius}", new() { Rounding = radius });
        // The border's width goes in as the padding of all four sides, next to one colour for the
        // panel and one for the border.
        foreach (var width in Enum.GetValues<BorderWidth>())
            Put($"Border {width}", new()
            {
                PrimaryColor = Colors.White,
                SecondaryColor = Colors.Border.Primary.Default,
                Rounding = BorderRadius.Md,
                Padding = new(width, width, width, width),
            });
        // Only the last of the four values varies; the others stay at None, so that a difference
        // between panels comes from this one.
        foreach (var level in Enum.GetValues<ShadowLevel>())
            Put($"Shadow {level}", new()
            {
                Rounding = BorderRadius.Md,
                ShadowSize = new(ShadowLevel.None, ShadowLevel.None, ShadowLevel.None, level),
            });
        Label(grid.Put<LinearGradientBackground>("Linear",
            one => one.SetOptions(new() { Color1 = Colors.Blue400, Color2 = Colors.Blue1100 })).Object, "Linear");
        var radial = grid.Put<RadialGradientBackground>("Radial",
            one => one.SetOptions(new() { Color1 = Colors.White, Color2 = Colors.Azure500, Center = new(0.3f, 0.7f) })).Object;
        // The gradient gets its rounding from a component of its own on the same object.
        radial.Add<FigmaRoundedCorners>().SetRounding(BorderRadius.Xl);
        Label(radial, "Radial, rounded");
        var outline = grid.Put<OutlinePanel>("Outline");
        outline.SetRounding(24);
        outline.SetWidth(6);
        outline.SetColor(Colors.Purple1100);
        Label(outline.Object, "Outline");

        void Put(string name, StylizedPanelTessaroOptions options)
        {
            var panel = grid.Put<StylizedPanel>(name);
            panel.SetOptions(options);
            Label(panel.Object, name);
        }

        static void Label(SceneObject owner, string name)
        {
            var label = owner.PutLabel("Name", name).SetTextStyle(Typography.LabelSM);
            label.Align = TextAlign.Centre;
            label.Rect.Fill();
        }
    }

    private static void PutWidgets(SceneObject page)
    {
        // Four pairs on two grounds give eight rows. The pairs lead from the bar's start to its
        // end, with knob None at 0 and Complete at 1.
        foreach (var onWhite in new[] { false, true })
            foreach (var (knob, progress) in new[] { (Types.Knob.None, 0f), (Types.Knob.Default, 0.02f), (Types.Knob.Sparkle, 0.4f),
                (Types.Knob.Complete, 1f) })
            {
                var row = PutRow(page, $"{progress:P0} {knob}", onWhite ? Colors.White : Color.Clear, 16);
                var bar = row.Put<ProgressBar>("Bar");
                bar.Rect.SetWidth(480);
                bar.SetOptions(new() { OnWhite = onWhite, Knob = knob });
                bar.SetProgress(progress);
            }
        // Three bubbles for each size: one with text, one on the right without an icon, and one
        // without a text.
        foreach (var size in Enum.GetValues<Types.Size>())
        {
            var row = PutRow(page, $"{size}", Color.Clear, 24);
            row.Put<SpeechBubble>("Left").SetOptions(new() { Size = size, Text = "Tap me" });
            row.Put<SpeechBubble>("Right").SetOptions(new()
            {
                Size = size,
                Text = "Look here",
                OnRight = true,
                Icon = Types.Icon.None,
                ColorStyle = Types.ColorStyle.Accent,
            });
            row.Put<SpeechBubble>("Icon").SetOptions(new() { Size = size, ColorStyle = Types.ColorStyle.Secondary });
        }
        var badges = PutRow(page, "Bags", Colors.Layer.Subdued, 12);
        // A width of 72 equals the height. The long range gets half as much again, 108, and so
        // does the empty label, which shows the badge with nothing to print.
        foreach (var (label, width) in new[] { ("7", 72f), ("12", 72f), ("1-3", 72f), ("10-12", 108f), ("", 108f) })
        {
            var badge = badges.Put<BagBadge>("Badge");
            badge.Rect.ExtraSize = new(width, 72);
            badge.PrintLabel(label);
        }
        badges.Put<Picture>("Loose",
            picture => picture.Sprite = Packaged.Load<Sprite>("DesignSystem/Badges/LooseBricks")).Rect.ExtraSize = new(72);
    }

    private static void PutIcons(SceneObject page)
    {
        var grid = page.Put<Grid>("Icons", grid => (grid.Cell, grid.Spacing) = (new(116, 86), new(8, 8))).Object;
        foreach (var icon in Enum.GetValues<Types.Icon>())
        {
            // Icons for which the resources have no sprite are passed over, so the grid has no
            // empty cells.
            if (TessaroResources.Instance.GetIcon(icon) is not { } sprite) continue;
            var cell = grid.Put<StylizedPanel>($"{icon}", panel => panel.SetRounding(BorderRadius.Sm)).Object;
            var picture = cell.Put<Picture>("Picture", picture => picture.Tint = Colors.Text.Strong);
            sprite.ShowOn(picture);
            // In a cell 86 high the picture takes 10 to 58 from the top and the label the 18 above
            // the lowest 6, which leaves 4 between them.
            picture.Rect.Pin(new(0.5f, 1), new(0, -10), new(48));
            var label = cell.PutLabel("Name", $"{icon}", 12);
            (label.Align, label.Wraps, label.SmallestSize) = (TextAlign.Centre, false, 7);
            label.Rect.Pin(new(0.5f, 0), new(0, 6), new(110, 18));
        }
    }

    private static void PutTexts(SceneObject page)
    {
        var card = page.Put<StylizedPanel>("Card", panel => panel.SetRounding(BorderRadius.Lg)).Object;
        card.Add<Column>(column => column.Padding = 24);
        // A type need not have every size. ClampSize gives back the size that is used instead, so
        // a pair is shown only if its size comes back unchanged; otherwise the same style would
        // appear more than once.
        foreach (var type in Enum.GetValues<Typography.TextType>())
            foreach (var size in Enum.GetValues<Typography.TextSize>())
                if (Typography.ClampSize(type, size) == size)
                    card.PutLabel("Style", Typography.GetTextStyle(type, size).ReadableName + " – 1 2 3 もっと")
                        .SetTextStyle(Typography.GetTextStyle(type, size));
    }

    private static SceneObject PutRow(SceneObject page, string name, Color color, float spacing)
    {
        var row = page.Put<StylizedPanel>(name).Object;
        row.Get<StylizedPanel>()!.SetOptions(new StylizedPanelOptions { PrimaryColor = color, Rounding = 32, ShadowEnabled = false });
        row.Add<Row>(line =>
        {
            line.Padding = new(12, 10, 12, 8);
            line.Spacing = spacing;
            line.Align = Align.Left;
            // The row only places its parts and leaves them their own sizes, which matters most in
            // PutSizes, where the sizes are to be compared.
            line.SizesWidth = false;
            line.SizesHeight = false;
        });
        // The name goes in first and has a fixed width of 112, so the parts that callers add
        // afterwards begin at the same x in each row.
        var label = row.PutLabel("Name", name, 14);
        (label.Wraps, label.SmallestSize) = (false, 8);
        label.Rect.ExtraSize = new(112, 24);
        return row;
    }

    /// <summary>
    /// These two methods choose the ground in PutButtons; a new style for a dark or light ground
    /// has to be added here, or its row comes out white.
    /// </summary>
    private static bool IsForDark(Types.ColorStyle style) => style is Types.ColorStyle.TonalOnDark or Types.ColorStyle.TransparentOnDark;
    private static bool IsForLight(Types.ColorStyle style) =>
        style is Types.ColorStyle.TonalOnLight or Types.ColorStyle.TransparentOnLight or Types.ColorStyle.TonalOnWhite;
}
