using App;
using App.Field.Scanning;
using App.Figures.Connecting;
using App.UI.Navigation;
using App.UI.Notifications;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.App;

public sealed class BannersPage : AppPage
{
    private readonly List<NotificationBehaviour> banners = [];
    private ScanQrCodeNotification scanner = null!;

    public override string Title => "Every banner, one below the other";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Slide in", () => banners.ForEach(banner => banner.Show())),
        new("Slide out", () => banners.ForEach(banner => banner.Hide())),
        new("Unfold help", Unfold),
        new("Code found", () => scanner.ShowDone()),
        new("No internet", NavigationEventBus.OnNoInternetConnectionDetected.Publish),
    ];

    public override double BestAfter => 4;

    protected override void Begin()
    {
        var canvas = Scenes.FindAny<NavigationView>()!.Object;
        var ground = canvas.Put<Shape>("Ground", shape => shape.Tint = ColorLibrary.PaleBlue).Object;
        ground.Rect.Fill();
        banners.Clear();
        var identifiers = Enum.GetValues<NotificationIdentifier>()
            .Except([NotificationIdentifier.ProgressSyncFailed, NotificationIdentifier.NoInternetLogin,
                NotificationIdentifier.VideosAreReady, NotificationIdentifier.ScanYourQrCode, NotificationIdentifier.ScanYourQrCodeDone]);
        var size = Device.IsTablet ? 1 : 0.7f; // small enough for all banners to fit on a phone
        SceneObject[] columns = [new("Left", ground), new("Right", ground)]; // banners in the same column stand one below the other
        foreach (var column in columns) column.Rect.Fill();
        foreach (var identifier in identifiers)
        {
            var column = banners.Count % 2;
            var banner = Services.Current!.Get<NotificationProvider>().GetNotificationTemplate(identifier)
                .Copy<NotificationBehaviour>(columns[column]);
            banner.Rect.LocalScale = new(size, size, 1);
            banner.Rect.AnchorLow = banner.Rect.AnchorHigh = new(0.26f + 0.48f * column, 1);
            banner.Duration = 0;
            banner.Object.Active = true;
            banner.Rect.LayoutNow();
            banner.Show();
            banners.Add(banner);
        }
        banners[3].SetOnClickBehaviour(Unfold);
        scanner = Templates.Copy<ScanQrCodeNotification>(ground);
        (scanner.Rect.AnchorLow, scanner.Rect.AnchorHigh, scanner.Rect.Pivot) = (new(0.74f, 1), new(0.74f, 1), new(0.5f, 1));
        scanner.Rect.Position2 = new(0, banners[0].End - (banners.Count + 1) / 2 * (NotificationBanner.Height * size + 8));
        scanner.Rect.LocalScale = new(size, size, 1);
        scanner.ShowScanning();
        Templates.Copy<NoInternetConnectionNotification>(canvas);
    }

    private void Unfold()
    {
        banners[3].Object.ChildIndex = int.MaxValue; // in front of the banners below it
        banners[3].Get<NotificationResizer>()!.ToggleSize();
    }
}
