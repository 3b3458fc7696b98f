using System.Globalization;
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using ModelToolkit.Drafts;

namespace InstructionsPlatform.PartsPanel;

/// <summary>A card with a part, a sticker or a finished sub-build, and the number of times it is needed.</summary>
public sealed class EopElement : Component
{
    private const float SpinSpeed = 20, SmallestCard = 0.6f, SmallestNumber = 0.7f;
    private const double TurnBackSeconds = 0.3;

    private readonly Dictionary<IEopItemIconSubscriber, (IEopItemIconSubscriber.Variant Variant, SceneObject Icon)> icons = [];
    private BricksWidgetPresentation widget = null!;
    private Vector2 size;
    private float spin, scale;
    private Tween? turningBack;

    [field: Designed] internal Shape Card { get; set; } = null!;
    [field: Designed] internal UiGroup Group { get; set; } = null!;
    [field: Designed] internal TexturePicture Picture { get; set; } = null!;
    [field: Designed] internal StickerFrame Frame { get; set; } = null!;
    [field: Designed] internal Label CountText { get; set; } = null!;
    [field: Designed] internal Row Header { get; set; } = null!;
    [field: Designed] internal Row Footer { get; set; } = null!;
    [field: Designed] internal Turner Hand { get; set; } = null!;

    public BatchBrickEntry Data { get; private set; } = null!;

    /// <summary>Whether the picture has to be drawn again.</summary>
    internal bool NeedsRefresh { get; set; }

    internal bool IsTurned => Data.Rotation != Vector2.Zero;

    /// <summary>The size of the part in its present rotation, in centimetres and including the frame.</summary>
    internal Vector2 PictureSize => Frame.Object.Active ? size * StickerFrame.Share : size;

    internal float ButtonsWidth => icons.Values.Sum(static one => one.Icon.Rect.ExtraSize.X);

    /// <summary>
    /// Returns the texture with the picture, the part of the texture that it uses, and its position and size on the screen.
    /// </summary>
    public (RenderTarget? Texture, Vector4 Part, Vector2 Low, Vector2 Size) GetSpriteData()
    {
        var (low, shown) = Picture.Rect.GetScreenCoordinates();
        return (Picture.Texture as RenderTarget, Picture.Part, low, shown);
    }

    internal void SetData(BricksWidgetPresentation owner, BatchBrickEntry entry, bool canShowBrickCount)
    {
        (widget, Data, Hand.Element) = (owner, entry, this);
        var least = entry.GroupType == ElementOverviewGroupType.SingleBrick ? 1 : 2;
        CountText.Text = canShowBrickCount && entry.Count >= least ? string.Create(CultureInfo.InvariantCulture, $"{entry.Count}x") : "";
        Frame.Object.Active = entry.GroupType == ElementOverviewGroupType.Sticker;
        if (entry.Bricks is [{ Draft: StickerDraft sticker }]) Frame.SetStickerId(sticker.StickerNumber);
    }

    /// <param name="unit">Centimetres per pixel.</param>
    internal void SetContent(RenderTarget texture, SnapshotObjectEntry shown, float unit)
    {
        (Picture.Texture, Picture.Part, NeedsRefresh) = (texture, shown.UVRect, false);
        size = new Vector2(shown.ScreenRect.Z, shown.ScreenRect.W) * unit;
    }

    /// <param name="scale">Points per centimetre.</param>
    internal void PlaceCard(Vector4 card, float scale, PartsLayout.Look look)
    {
        Rect.Pin(new(0, 1), default, default);
        Rect.Pivot = new(0.5f); // the card is scaled about its middle
        (Rect.ExtraSize, Rect.Position2) = (new(card.Z, card.W), new(card.X + card.Z / 2, -card.Y - card.W / 2));
        Card.Corners = look.Corners;
        (CountText.Size, CountText.On) = (look.Text, look.Text > 0);
        CountText.Rect.Pin(default, new(look.Inset, look.Inset * 0.8f), new(card.Z, look.Text * 1.2f));
        foreach (var row in new[] { Header, Footer })
        {
            // The icons are scaled down to the height of a low card.
            var height = icons.Values.Select(static one => one.Icon.Rect.ExtraSize.Y).DefaultIfEmpty().Max();
            var shown = MathF.Min(1, card.W / MathF.Max(height, 1));
            var above = MathF.Min(look.Inset * 0.8f, (card.W - height * shown) / 2);
            (row.Rect.LocalScale, row.Rect.Position2) = (new(shown), new(look.Inset * -0.8f, row == Header ? -above : above));
        }
        this.scale = scale;
        ScalePicture(look);
    }

    /// <summary>Places the picture: on a small card between the number and the buttons, on a large one in the middle.</summary>
    internal void ScalePicture(PartsLayout.Look look)
    {
        var shown = size * scale;
        var free = (Rect.Width - shown.X) / 2;
        var aside = CountText.Text.Length == 0 ? 0 : Math.Clamp(look.Inset + look.Number - free, 0, MathF.Max(free - look.Inset / 2, 0));
        if (ButtonsWidth is > 0 and var buttons)
            aside = MathF.Min(aside, MathF.Max(free - look.Inset - buttons,
                CountText.Text.Length == 0 ? -free : look.Inset + look.Number - free));
        Picture.Rect.Pin(new(0.5f), new(aside, 0), shown);
        if (Frame.Object.Active) Frame.FitAround(shown);
    }

    /// <param name="card">How much of the card is there, from 0 to 1.</param>
    /// <param name="number">How far the number has grown from its size in the column.</param>
    internal void ComeIn(float card, float number)
    {
        (Group.Opacity, Place.LocalScale) = (card, new(float.Lerp(SmallestCard, 1, card)));
        CountText.Place.LocalScale = new(float.Lerp(SmallestNumber, 1, number));
    }

    internal void SetInteractable(bool isTurning)
    {
        if (!isTurning) NeedsRefresh = false;
        Hand.On = isTurning;
        spin = isTurning && Data.GroupType == ElementOverviewGroupType.SingleBrick ? SpinSpeed : 0;
    }

    internal void Turn(Vector2 degrees)
    {
        if (turningBack is { IsActive: true }) return;
        spin = 0;
        Data.Rotation += degrees;
        NeedsRefresh = true;
    }

    internal void ResetRotation()
    {
        turningBack?.Kill();
        Data.Rotation = Vector2.Zero;
        NeedsRefresh = true;
    }

    /// <summary>Turns the part back by the short way before the callback. Without a rotation, the callback is called at once.</summary>
    internal void TurnBack(Action? onEnd)
    {
        if (turningBack is { IsActive: true }) return;
        spin = 0;
        if (!IsTurned)
        {
            onEnd?.Invoke();
            return;
        }
        var from = new Vector2(MathF.IEEERemainder(Data.Rotation.X, 360), MathF.IEEERemainder(Data.Rotation.Y, 360));
        turningBack = Tween.Over(TurnBackSeconds, part => (Data.Rotation, NeedsRefresh) = (from * (1 - part), true)).On(this);
        if (onEnd is not null) turningBack.WhenCompleted(onEnd);
    }

    /// <summary>Lets each subscriber add or update its icon in the size for the present layout.</summary>
    internal void UpdateIcons(IReadOnlyList<IEopItemIconSubscriber> subscribers, BiStep step, IEopItemIconSubscriber.Variant variant)
    {
        var entry = Data.GroupEntry!;
        foreach (var subscriber in subscribers)
        {
            var isThere = icons.TryGetValue(subscriber, out var shown);
            if (isThere ? shown.Variant == variant : !subscriber.ShouldProcess(entry, step)) continue;
            if (isThere) shown.Icon.DestroyNow();
            icons.Remove(subscriber);
            if (subscriber.RequestTemplate(entry, variant) is not { } template) continue;
            var icon = template.Copy((subscriber.IsHeader(entry) ? Header : Footer).Object);
            subscriber.Refresh(icon, entry, widget);
            icons[subscriber] = (variant, icon);
        }
    }

    protected override void EachFrame()
    {
        if (spin == 0) return;
        Data.Rotation += new Vector2(0, spin * (float)Clock.Delta);
        NeedsRefresh = true;
    }

    internal static EopElement New(SceneObject parent)
    {
        var root = new SceneObject("Part", parent);
        var group = root.Add<UiGroup>();
        var card = root.Add<Shape>(static card => card.Tint = Colors.Gray50);
        var hand = root.Add<Turner>(static hand => hand.On = false);
        var picture = root.Put<TexturePicture>("Picture", static picture => picture.CatchesTouches = false);
        var frame = picture.Object.Put<StickerFrame>("Frame");
        var count = root.Put<Label>("Count", static label =>
        {
            label.Weight = 700;
            label.Wraps = false;
            label.Stand = TextStand.Bottom;
            label.CatchesTouches = false;
            label.Tint = Colors.OffBlack;
        });
        var (header, footer) = (IconRow("Header", 1), IconRow("Footer", 0));
        return root.Add<EopElement>(one =>
        {
            one.Card = card;
            one.Group = group;
            one.Picture = picture;
            one.Frame = frame;
            one.CountText = count;
            one.Header = header;
            one.Footer = footer;
            one.Hand = hand;
        });

        Row IconRow(string name, float height)
        {
            var row = root.Put<Row>(name, static row => (row.Spacing, row.SizesWidth, row.SizesHeight) = (Space.Between.Xs3, false, false));
            row.Object.Add<FitContent>(static fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
            row.Rect.Pin(new(1, height), default, default);
            return row;
        }
    }

    /// <summary>Lets the user turn the part by dragging; a double tap turns it back.</summary>
    internal sealed class Turner : Component, ITakesDrags, ITakesClicks
    {
        private const float DegreesOfPoint = 0.6f;

        public EopElement Element { get; set; } = null!;

        public void DragBegan(Pointer pointer) { }
        public void DragEnded(Pointer pointer) { }
        public void Dragged(Pointer pointer) =>
            Element.Turn(new Vector2(pointer.Movement.Y, -pointer.Movement.X) * DegreesOfPoint / Engine.Devices.Device.Density);

        public void Clicked(Pointer pointer)
        {
            if (pointer.ClickCount == 2) Element.ResetRotation();
        }
    }
}
