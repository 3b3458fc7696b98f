/*
 * Shows a background, a panel with a bag badge, a progress bar and two buttons, and recolours some
 * of them when the theme changes. The states only talk to the manager; its FranchiseChanged event
 * leads to Show, which writes the theme's values into the controls. Build makes a new manager each
 * time, so handlers tied to the controls of an earlier Build stay with the earlier manager.
 */
using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Themes;

namespace Gallery.InstructionsPlatform;

/// <summary>Everything that a theme colours. The theme can be changed while it is shown.</summary>
public sealed class ThemesPage : GalleryPage
{
    /// <summary>
    /// These objects are shared by all builds of the page. A property left out, such as the
    /// background texture of "Jungle", keeps the value that a new FranchiseData has.
    /// </summary>
    private static readonly (string Name, FranchiseData Theme)[] themes =
    [
        ("Night", new()
        {
            EopBackgroundColor = Color.Hex("2A2350"),
            EopOutlineColor = Color.Hex("7A5AF0"),
            ProgressBarColor = Color.Hex("7A5AF0"),
            BackgroundTextureName = "gfx_steps_bg_grey",
            CypBackgroundColor = Color.Hex("1B1638"),
        }),
        ("Jungle", new()
        {
            EopBackgroundColor = Color.Hex("F1F8DF"),
            EopOutlineColor = Color.Hex("2FA35F"),
            ProgressBarColor = Color.Hex("00682E"),
            CypBackgroundColor = Color.Hex("BFE3B4"),
        }),
    ];

    private FranchiseManager manager = null!;

    public override string Title => "Themes of the instructions";

    public override IEnumerable<PageState> States =>
    [
        new("Default", () => manager.RevertToDefaultFranchise()),
        new("Fennix", () => manager.SetFranchiseData(FranchiseData.FromResources("Fennix"))),
        .. themes.Select(one => new PageState(one.Name, () => manager.ApplyFranchiseData(one.Theme))),
    ];

    public override void Build(SceneObject root)
    {
        manager = new(FranchiseData.Default());
        var ground = root.Put<Picture>("Ground");
        ground.Rect.Fill();
        // The panel takes the left fifth of the page above the lowest 17 percent, and reaches 40
        // beyond the left and top edges, so that its rounding is partly out of sight there.
        var panel = root.Put<StylizedPanel>("Parts");
        (panel.Rect.AnchorLow, panel.Rect.AnchorHigh) = (new(0, 0.17f), new(0.2f, 1));
        (panel.Rect.OffsetLow, panel.Rect.OffsetHigh) = (new(-40, 0), new(0, 40));
        var badge = panel.Object.Put<BagBadge>("Bag");
        badge.PrintLabel("3");
        // Measured from the panel's upper left corner, which lies 40 outside the page: 64 from
        // there is 24 inside the page.
        badge.Rect.Pin(new(0, 1), new(64, -64), new(56));
        var bar = root.Put<ProgressBar>("Progress");
        (bar.Rect.AnchorLow, bar.Rect.AnchorHigh, bar.Rect.Position2) = (new(0.15f, 0), new(0.85f, 0), new(0, 60));
        // The factor is the distance between the anchors, 0.85 - 0.15 = 0.7; change them together.
        // On a page 1000 wide the bar gets 700.
        bar.Rect.SetWidth(root.Rect.Width * 0.7f);
        var back = Put(new()
        {
            Icon = Types.Icon.ArrowLeft,
            Size = Types.Size.XtraLarge,
            HasPadding = false,
            Style = Types.ColorStyle.Secondary,
        }, 0);
        var next = Put(new() { Icon = Types.Icon.ArrowRight, Size = Types.Size.XtraLarge, HasPadding = false }, 1);

        // Subscribing does not report the current theme, so Show is called once by hand for the
        // first picture.
        manager.FranchiseChanged += Show;
        Show(manager.CurrentFranchiseData);

        ConfigurableButton Put(ButtonOptions options, float side)
        {
            var button = ConfigurableButton.GenerateButton(options, "Button", root);
            // Side is 0 for the left edge and 1 for the right; the sign of the offset turns with
            // it, so that both buttons move 24 inwards.
            button.Rect.Pin(new(side, 0), new(side == 0 ? 24 : -24, 24), button.Rect.Size);
            return button;
        }

        void Show(FranchiseData theme)
        {
            ground.Sprite = theme.LoadBackgroundImage();
            panel.SetOptions(new StylizedPanelOptions
            {
                PrimaryColor = theme.EopBackgroundColor,
                SecondaryColor = theme.EopOutlineColor,
                Padding = 4,
                Rounding = 80,
            });
            // The path names objects inside the progress bar. If one of them is renamed, Child
            // finds nothing and this line throws.
            bar.Object.Child("Background/Empty/Fill")!.Get<StylizedPanel>()!.SetPrimaryColor(theme.ProgressBarColor);
        }
    }
}
