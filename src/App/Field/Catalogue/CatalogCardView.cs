using App.Atlases;
using App.Data.UserData;
using App.Sets;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.UI.Texts;
using App.Utility;
using App.Videos;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Field.Catalogue;

/// <summary>A set in the catalogue: its picture, number and name, and whether it is in the collection.</summary>
public sealed class CatalogCardView : Component
{
    private const double DelayBeforeField = 0.5;
    private CollectionRoom collection = null!;
    private ContentIndex contents = null!;
    private INavigationController navigationController = null!;
    private IDownloadManagementSystem? downloads;
    private Action? opened;
    private string spriteAddress = "";

    [field: Designed] public Picture Image { get; set; } = null!;
    [field: Designed] public Label Number { get; set; } = null!;
    [field: Designed] public Localize SkuName { get; set; } = null!;
    [field: Designed] public SceneObject UnlockedMark { get; set; } = null!;
    [field: Designed] public SceneObject LockedMark { get; set; } = null!;

    public string Sku { get; private set; } = "";

    /// <summary>Whether its picture is loaded.</summary>
    public bool IsReady { get; private set; }

    public void InjectDependencies(CollectionRoom collection, ContentIndex contents, INavigationController navigationController,
        IDownloadManagementSystem? downloads = null)
    {
        (this.collection, this.contents) = (collection, contents);
        (this.navigationController, this.downloads) = (navigationController, downloads);
    }

    /// <summary>Shows a set that can be added to the collection.</summary>
    public void Show(MoskContentData set) => Show(set, "_Box");

    /// <summary>Shows one collectible of a bundle as it looks when built; a tap opens its page.</summary>
    public void ShowCollectible(MoskContentData collectible, Color ground, Action opened)
    {
        var frame = Image.Object.Parent!;
        frame.Get<Shape>()!.Tint = ground;
        this.opened = opened;
        // A collectible has no number of its own, so its name is centred below the picture.
        Number.Object.Active = false;
        SkuName.Rect.Position2 = SkuName.Rect.Position2 with { Y = (frame.Rect.OffsetLow.Y - SkuName.Rect.Height) / 2 };
        Show(collectible, "_Model");
    }

    private void Show(MoskContentData set, string picture)
    {
        Sku = set.ContentIdentifier;
        ShowPicture(Sku + picture).Unawaited();
        Number.Text = Sku;
        SkuName.SetTerm("MOSK_BI/" + set.MoskCatalogData.LocalizationTag);
        Get<Button>()!.SetClick(OnClick);
        RefreshIcons();
    }

    /// <summary>Loads the picture off the main thread. The card may show another set by the time it is ready.</summary>
    private async Task ShowPicture(string address)
    {
        spriteAddress = address;
        IsReady = false;
        Image.Sprite = null;
        Image.Object.Active = false;
        var sprite = await Packaged.LoadLater<Sprite>(address) ?? AtlasManagementSystem.PictureOf(address);
        if (!IsWanted()) return;
        Image.Sprite = sprite;
        await Picture.PaintBelow(Image.Object);
        if (IsWanted()) IsReady = Image.Object.Active = true;

        bool IsWanted() => this.Exists() && spriteAddress == address;
    }

    public void RefreshIcons()
    {
        UnlockedMark.Active = opened is null ? collection.IsInDigitalCollection(Sku) : collection.IsUnboxed(Sku);
        LockedMark.Active = !UnlockedMark.Active;
    }

    private void OnClick()
    {
        if (opened is not null)
        {
            opened();
            return;
        }
        // The popup needs the picture too, and may open before it is loaded here.
        Image.Sprite ??= AtlasManagementSystem.PictureOf(spriteAddress);
        var sku = Sku;
        if (collection.IsInDigitalCollection(sku))
            Ask(PopupIcon.PopupIconType.Checkmark,
                [new PopupImageData(Image.Sprite, 110, 100, 130), new PopupHeaderData("MOSK_BI/Set Already Added")],
                "MOSK_BI/Check It Out", from =>
                {
                    NavigationEventBus.OnSkuHighlightRequest.Publish(sku);
                    GoToField(from);
                });
        else AskToAdd(sku);
    }

    private void AskToAdd(string sku)
    {
        var videos = new PopupDownloadVideosData { SKU = sku };
        var hasVideos = contents.FindLast(sku) is { IsStarterCourse: false, IsCollectibleBundle: false }
            && downloads?.VideoCollection(sku).Count > 0;
        IPopupContentData[] content = [new PopupSkuToCollectionData(Image.Sprite!),
            new PopupHeaderData("MOSK_BI/Add To Digital Collection")];
        Ask(PopupIcon.PopupIconType.Plus, hasVideos ? [.. content, videos] : content, "MOSK_BI/Add", from =>
        {
            collection.AddToDigitalCollection(sku);
            RefreshIcons();
            if (hasVideos && videos.DownloadVideos) downloads!.DownloadVideoCollection(sku, () => GoToField(from)).Unawaited();
            else GoToField(from);
        });
    }

    /// <param name="action">Gets the screen on which the popup has opened.</param>
    private void Ask(PopupIcon.PopupIconType icon, IPopupContentData[] content, string term, Action<UiScreenType> action)
    {
        var from = navigationController.CurrentScreenType;
        navigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(from, icon, content,
                PopupAnswers.Make(ButtonStyle.ButtonStyleType.Primary, term, () => action(from))));
    }

    /// <summary>
    /// Runs independently of this card, which may be destroyed before the popup has closed. Whoever has gone elsewhere by then, as by a
    /// link, stays there, and so does whoever has been asked about another set, because the connection was slow.
    /// </summary>
    private void GoToField(UiScreenType from)
    {
        var controller = navigationController;
        Routine.Start(Go());

        System.Collections.IEnumerator Go()
        {
            yield return Wait.Seconds(DelayBeforeField);
            yield return Wait.Until(() => controller.CurrentScreenType == UiScreenType.FieldUi
                || controller.CanChangeScreen(UiScreenType.FieldUi));
            if (controller.CurrentScreenType == from)
                controller.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
        }
    }
}

[Template]
internal static class CatalogCardTemplate
{
    public static System.Numerics.Vector2 Size => Device.IsTablet ? new(318) : new(240, 196);

    internal static CatalogCardView Make()
    {
        var (inset, below, mark) = Device.IsTablet ? (12, 84, 40) : (8, 50, 30);
        var root = SceneObject.NewUi("CatalogCard");
        root.Rect.ExtraSize = Size;
        root.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        var frame = root.Put<Shape>("Frame", shape => (shape.Corners, shape.Tint) = (Device.IsTablet ? 16 : 12, ColorLibrary.AlmostWhite));
        frame.Rect.Fill(inset, below, inset, inset);
        var image = frame.Object.Put<Picture>("Image", picture => picture.KeepsAspect = true);
        image.Rect.Fill(inset, inset, inset, inset);
        var number = root.PutLabel("Number", "", Device.IsTablet ? 16 : 12, 700);
        number.Rect.Pin(default, new(inset + 8, Device.IsTablet ? 50 : 28), new(200, Device.IsTablet ? 22 : 16));
        number.Tint = ColorLibrary.Grey;
        var name = root.PutText("Name", "", Device.IsTablet ? 22 : 15, 700);
        (name.Wraps, name.SmallestSize, name.Stand) = (false, 12, TextStand.Capitals);
        name.Rect.Pin(default, new(inset + 8, Device.IsTablet ? 18 : 7), new(Size.X - 2 * inset - mark - 20, Device.IsTablet ? 32 : 22));
        var unlocked = PutMark("Unlocked", ColorLibrary.Green, ColorLibrary.White, LineIcon.Check);
        var locked = PutMark("Locked", ColorLibrary.PaleBlue, ColorLibrary.DarkBlue, LineIcon.Plus);
        root.Add<Button>();
        root.Add<PressShrink>();
        root.Add<ButtonAudio>();
        return root.Add<CatalogCardView>(card =>
        {
            card.Image = image;
            card.Number = number;
            card.SkuName = name.Get<Localize>()!;
            card.UnlockedMark = unlocked;
            card.LockedMark = locked;
        });

        SceneObject PutMark(string label, Color face, Color ink, string icon)
        {
            var circle = root.Put<Shape>(label, shape => (shape.Corners, shape.Tint) = (Corners.Pill, face));
            circle.Rect.Pin(new(1, 0), new(-inset - 8, (below - mark) / 2), new(mark));
            var sign = circle.Object.Put<LineIcon>("Icon", line => (line.Path, line.Tint, line.Width) = (icon, ink, 5));
            sign.Rect.Fill(mark / 4f, mark / 4f, mark / 4f, mark / 4f);
            return circle.Object;
        }
    }
}
