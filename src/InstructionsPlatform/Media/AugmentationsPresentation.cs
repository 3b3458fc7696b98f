using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using UiTools.Display;

namespace InstructionsPlatform.Media;

/// <summary>Shows a headline at the top, buttons between those for the steps, and the card that they open.</summary>
public sealed class AugmentationsPresentation : Presentation
{
    public event Action<InspirationalButtonType>? AugmentationButtonClicked;
    public event Action? ClosePopupButtonClicked;

    [field: Designed] internal SceneObject Headline { get; set; } = null!;
    [field: Designed] internal Label Title { get; set; } = null!;
    [field: Designed] internal Label Subtitle { get; set; } = null!;

    /// <summary>The buttons, indexed by their type.</summary>
    [field: Designed] internal ConfigurableButton[] Buttons { get; set; } = [];
    [field: Designed] internal SceneObject Popup { get; set; } = null!;
    [field: Designed] internal ConfigurableButton CloseButton { get; set; } = null!;
    [field: Designed] internal Label PopupHeadline { get; set; } = null!;
    [field: Designed] internal TexturePicture PopupPicture { get; set; } = null!;
    [field: Designed] internal KeepAspect PopupAspect { get; set; } = null!;
    [field: Designed] internal Label Legal { get; set; } = null!;

    public void ShowHeadline(string title, string subtitle)
    {
        Headline.Active = true;
        (Title.Text, Subtitle.Text) = (title, subtitle);
    }

    public void ShowButtons(Predicate<InspirationalButtonType> isThere)
    {
        for (var type = 0; type < Buttons.Length; type++) Buttons[type].Object.Active = isThere((InspirationalButtonType)type);
    }

    public void ShowPopup(string headline, AnyTexture? picture, string legal)
    {
        Popup.Active = true;
        (PopupHeadline.Text, PopupPicture.Texture, Legal.Text) = (headline, picture, legal);
        PopupPicture.Rect.ParentRect!.Fill(24, legal == "" ? 24 : 48, 24, 88);
        if (picture is not null) PopupAspect.Ratio = (float)picture.Width / picture.Height;
    }

    public void HidePopup()
    {
        Popup.Active = false;
        PopupPicture.Texture = null;
    }

    public override void ShowImmediate() => Object.Active = true;

    public override void HideImmediate()
    {
        HidePopup();
        ShowButtons(static _ => false);
        Headline.Active = Object.Active = false;
    }

    protected override void Created()
    {
        for (var type = 0; type < Buttons.Length; type++)
        {
            var clicked = (InspirationalButtonType)type;
            Buttons[type].OnClick += () => AugmentationButtonClicked?.Invoke(clicked);
        }
        CloseButton.OnClick += () => ClosePopupButtonClicked?.Invoke();
    }

    protected override void EachFrame()
    {
        base.EachFrame();
        if (Popup.Active && Keys.TakeStroke(Key.Escape)) ClosePopupButtonClicked?.Invoke();
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class AugmentationsTemplate
{
    private static readonly ButtonOptions look = new()
    {
        Style = Types.ColorStyle.Secondary,
        HasPadding = false,
        AutoSizeWithBreakpoints = true,
    };

    public static AugmentationsPresentation Make()
    {
        var root = SceneObject.NewUi("Augmentations");
        root.Rect.Fill();
        root.Add<Canvas>();
        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();

        var headline = safe.Put<Shape>("Headline", static ground =>
        {
            ground.Corners = 24;
            ground.Tint = Colors.White;
            ground.CatchesTouches = false;
        });
        var isTablet = DisplayUtility.IsTablet();
        headline.Rect.Pin(new(0.5f, 1), default, isTablet ? new(480, 92) : new(400, 64));
        var title = Text(headline.Object, "Title", isTablet ? 28 : 20, 700);
        var subtitle = Text(headline.Object, "Subtitle", isTablet ? 18 : 14, 500);
        title.Rect.Fill(24, isTablet ? 40 : 28, 24, isTablet ? 8 : 6);
        subtitle.Rect.Fill(24, isTablet ? 10 : 8, 24, isTablet ? 54 : 36);

        var side = TessaroResources.GetButtonSize(look.GetSize());
        var strip = new SceneObject("Buttons", safe);
        // The buttons are placed above the navigation bar, where a film has its own bar.
        strip.Rect.Pin(new(0.5f, 0), new(0, StepNavigationPresentation.ComputeNavigationButtonsOffset()),
            new(4 * side + 3 * Space.Around.Xs2, side));
        strip.Add<Row>(static row => (row.Spacing, row.Align) = (Space.Around.Xs2, Align.Middle));
        ConfigurableButton[] buttons = [.. Enum.GetValues<InspirationalButtonType>().Select(type => ConfigurableButton.GenerateButton(
            look with { Icon = type == InspirationalButtonType.BrickSeparator ? Types.Icon.BrickComboSideSolidOn : Types.Icon.HappyBrick },
            $"{type}", strip))];

        var popup = root.Put<Shape>("Popup", static shade => shade.Tint = Colors.Gray1300.WithOpacity(0.5f));
        popup.Rect.Fill();
        var card = popup.Object.Put<Shape>("Card", static card => (card.Corners, card.Tint, card.Shadow) = (32, Colors.White, 4));
        (card.Rect.AnchorLow, card.Rect.AnchorHigh, card.Rect.ExtraSize) = (new(0.2f, 0.18f), new(0.8f, 0.94f), default);
        var heading = Text(card.Object, "Headline", 28, 700);
        (heading.Rect.AnchorLow, heading.Rect.AnchorHigh) = (new(0, 1), Vector2.One);
        (heading.Rect.OffsetLow, heading.Rect.OffsetHigh) = (new(96, -80), new(-96, -16));
        var frame = new SceneObject("Frame", card.Object);
        var picture = frame.Put<TexturePicture>("Picture");
        picture.Rect.Fill();
        var aspect = picture.Object.Add<KeepAspect>(static keep => keep.Kind = AspectKind.Inside);
        picture.Object.Add<ImageWithRoundedCorners>(static rounded => rounded.Radius = 16);
        var legal = Text(card.Object, "Legal", 14, 500);
        (legal.Rect.AnchorLow, legal.Rect.AnchorHigh) = (Vector2.Zero, Vector2.UnitX);
        (legal.Rect.OffsetLow, legal.Rect.OffsetHigh) = (new(24, 8), new(-24, 44));
        var close = ConfigurableButton.GenerateButton(ButtonVariants.CloseButton with
        {
            Style = Types.ColorStyle.TonalOnWhite,
            AutoSizeWithBreakpoints = false,
        }, "Close", card.Object);
        close.Rect.Pin(Vector2.One, new(-16, -16), new(TessaroResources.GetButtonSize(Types.Size.Medium)));

        return root.Add<AugmentationsPresentation>(one =>
        {
            one.Headline = headline.Object;
            one.Title = title;
            one.Subtitle = subtitle;
            one.Buttons = buttons;
            one.Popup = popup.Object;
            one.CloseButton = close;
            one.PopupHeadline = heading;
            one.PopupPicture = picture;
            one.PopupAspect = aspect;
            one.Legal = legal;
        });
    }

    private static Label Text(SceneObject parent, string name, float size, int weight)
    {
        var text = parent.PutLabel(name, "", size, weight);
        text.SmallestSize = size / 2;
        text.Align = TextAlign.Centre;
        text.Stand = TextStand.Middle;
        text.Tint = Colors.Text.Strong;
        text.CatchesTouches = false;
        return text;
    }
}
