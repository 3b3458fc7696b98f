using App;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.UI.Popups.Content;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using static App.UI.Buttons.ButtonStyle;
using static App.UI.Popups.PopupIcon;

namespace Gallery.App;

public sealed class PopupsPage : AppPage
{
    private int nextIcon;

    public override string Title => "Popups with every kind of content";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Question",
            () => Show(PopupIconType.Delete, [new PopupHeaderData("MOSK_CREATIONS/Delete Title")],
                ["MOSK_CREATIONS/Delete Confirm", "MOSK_CREATIONS/Delete Deny"])),
        new("Picture", () => Show(PopupIconType.WrongQrCode,
            [new PopupImageData(Packaged.Load<Sprite>("figures/lirra")!, 108, 100, 100), new PopupHeaderData("MOSK_BI/Wrong QR code"),
                new PopupBodyData("MOSK_BI/Find the QR code on the front")], ["MOSK_UI/Got it"])),
        new("Help", () => Show(PopupIconType.QrCode,
            [new PopupEmbeddedViewData(TwoFigures), new PopupBodyData("MOSK_BI/Find the QR code and scan it"),
                new PopupDoNotShowAgainData()], ["MOSK_UI/Got it"])),
        new("Set", () => Show(PopupIconType.Checkmark,
            [new PopupSkuToCollectionData(Packaged.Load<Sprite>("atlases/ui/pond-house")!),
                new PopupHeaderData("MOSK_BI/New digital collection"),
                new PopupDownloadVideosData { SKU = "81201" }], ["MOSK_BI/Check It Out", "MOSK_UI/Cancel"])),
        new("Much text",
            () => Show(PopupIconType.Exclamation, [new PopupHeaderData("MOSK_BI/New digital collection"), Repeated(5)], ["MOSK_UI/Ok"])),
        new("Too much text",
            () => Show(PopupIconType.Exclamation, [new PopupHeaderData("MOSK_BI/New digital collection"), Repeated(30)],
                ["MOSK_UI/Ok", "MOSK_UI/Cancel"])),
        new("Only an icon", () => Show((PopupIconType)(nextIcon++ % 19), [], ["MOSK_UI/Ok"], isLineVisible: true)),
        new("Back key", () => Scenes.FindAny<NavigationScreenPopup>()?.Return()),
    ];

    private protected override IEnumerable<Installer> Installers => [new DownloadsInstaller()];

    /// <summary>A ready-made object: two figures in a row.</summary>
    private static SceneObject TwoFigures
    {
        get
        {
            var row = SceneObject.NewUi("Figures");
            row.Add<Row>();
            row.Rect.ExtraSize = new(200, 100);
            foreach (var name in (string[])["pelto", "varno"]) row.Put<Picture>(name, picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("figures/" + name);
                picture.KeepsAspect = true;
            });
            row.Active = false;
            return row;
        }
    }

    protected override void Begin() => OwnStates.First().Show();

    private static PopupFreeTextBodyData Repeated(int times) =>
        new(string.Join(" ", Enumerable.Repeat("MOSK_BI/Explore new worlds".Localize(), times)));

    private void Show(PopupIconType icon, IPopupContentData[] content, string[] terms, bool isLineVisible = false) => Open(() =>
    {
        var buttons = terms.Select((term, i) => new ButtonData
        {
            TextTerm = term, ShouldExecuteBackAction = true,
            StyleType = i > 0 ? ButtonStyleType.Secondary : icon == PopupIconType.Delete ? ButtonStyleType.Alert : ButtonStyleType.Primary,
        });
        return new(UiScreenType.FieldUi, icon, content, [.. buttons], default, isLineVisible, null);
    }).Unawaited();

    /// <summary>Closes an open popup before the next one opens, because only one can be open.</summary>
    private async Task Open(Func<ScreenParameterPopup> describe)
    {
        if (Model.IsPopupActive())
            await Go(() => Controller.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.PopupOut,
                TransitionConfigType.None));
        await Go(() => Controller.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            describe()));
    }

    private sealed class DownloadsInstaller : Installer
    {
        public override void InstallBindings() => Bind<Downloads>().ToInterfaces();
    }

    private sealed class Downloads : IVideoSizes
    {
        public void GetDownloadSize(string sku, Action<string> callback) => Tween.Later(0.3, () => callback("48.5"));
        public IReadOnlyList<string> VideoCollection(string sku) => ["one", "two", "three", "four"];
    }
}
