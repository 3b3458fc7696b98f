using App.UI.Navigation;
using App.Utility;
using Engine.Devices;
using Engine.Objects;
using Foundation.Events;

namespace App.UI.Notifications;

/// <summary>Shows a banner in front of everything whenever the app detects that there is no internet connection.</summary>
[Template]
public sealed class NoInternetConnectionNotification : Component
{
    private NotificationBehaviour noInternetNotification = null!;
    private NotificationProvider notificationProvider = null!;
    private IDisposable? subscription, pages;
    private (float Start, float End) usual;

    [field: Designed] public NotificationIdentifier NotificationIdentifier { get; set; } = NotificationIdentifier.NoInternetContent;

    /// <summary>What the banner tells.</summary>
    [field: Designed] public Event Cause { get; set; } = NavigationEventBus.OnNoInternetConnectionDetected;

    public void InjectDependencies(NotificationProvider notificationProvider) => this.notificationProvider = notificationProvider;

    public void StartPrompt()
    {
        if (BannerStrip.InFront is not null) noInternetNotification.HideInstantly(); // it may still stand where the page before had it
        if (!noInternetNotification.Object.Active) ChoosePlace();
        noInternetNotification.Show();
    }

    public void HidePrompt() => noInternetNotification.Hide();

    protected override void Created()
    {
        noInternetNotification = notificationProvider.GetNotificationTemplate(NotificationIdentifier).Copy<NotificationBehaviour>(Object);
        noInternetNotification.SetOnClickBehaviour(HidePrompt);
        noInternetNotification.HideInstantly();
        usual = (noInternetNotification.Start, noInternetNotification.End);
    }

    protected override void Enabled()
    {
        subscription = Cause.Subscribe(StartPrompt);
        pages = NavigationEventBus.OnScreenChanged.Subscribe(FollowPage);
    }

    protected override void Disabled()
    {
        subscription?.Dispose();
        pages?.Dispose();
        HidePrompt();
    }

    /// <summary>The next page may have its title or its buttons where the banner still stands.</summary>
    private void FollowPage(UiScreenType page)
    {
        if (!noInternetNotification.IsStanding) return;
        if (BannerStrip.InFront is null) noInternetNotification.LeaveTitleFree();
        else if (noInternetNotification.End == usual.End) StartPrompt();
    }

    /// <summary>The banner comes from above, or from below to the strip that a page has for it.</summary>
    private void ChoosePlace()
    {
        var (banner, strip, scale) = (noInternetNotification, BannerStrip.InFront?.Rect, 1f);
        (banner.Start, banner.End) = usual;
        if (strip is not null)
        {
            if (!Device.IsTablet) scale = NotificationBanner.SmallestScale;
            var middle = Rect.PointToLocal(strip.PointToWorld(new(strip.Min + strip.Size / 2, 0))).Y - Rect.Max.Y;
            (banner.Start, banner.End) = (-Rect.Height, middle + scale * NotificationBanner.Height / 2);
        }
        banner.Rect.LocalScale = new(scale, scale, 1);
        banner.Rect.SetAnchoredYPosition(banner.Start);
    }

    private static NoInternetConnectionNotification Make()
    {
        var made = SceneObject.NewUi(nameof(NoInternetConnectionNotification));
        made.Rect.Fill();
        return made.Add<NoInternetConnectionNotification>();
    }
}
