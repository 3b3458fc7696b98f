using App.UI.Navigation;
using App.Utility;
using Engine;
using Engine.Devices;
using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>
/// A banner that belongs to no page and lies in front of all. It comes from above, or from below to the strip that a page has for it.
/// </summary>
public abstract class BannerInFront : Component
{
    private NotificationProvider notificationProvider = null!;
    private IDisposable? cause, pages;
    private (float Start, float End) usual;

    protected NotificationBehaviour? Banner { get; private set; }

    /// <summary>Whether the banner tells what the page itself shows, too. It then stays away from a strip that is taken.</summary>
    protected virtual bool GivesWay => false;

    private bool IsInStrip => Banner is { IsStanding: true } && Banner.End != usual.End;

    public void InjectDependencies(NotificationProvider notificationProvider) => this.notificationProvider = notificationProvider;

    /// <summary>Subscribes to what the banner tells.</summary>
    protected abstract IDisposable Listen();

    protected override void Enabled()
    {
        cause = Listen();
        pages = NavigationEventBus.OnScreenChanged.Subscribe(FollowPage);
    }

    protected override void Disabled()
    {
        cause?.Dispose();
        pages?.Dispose();
        Banner?.Hide();
    }

    /// <summary>Replaces the banner by another one, which is still hidden.</summary>
    protected NotificationBehaviour Take(NotificationIdentifier identifier)
    {
        if (Banner.Exists()) Banner.Object.Destroy();
        Banner = notificationProvider.GetNotificationTemplate(identifier).Copy<NotificationBehaviour>(Object);
        Banner.SetOnClickBehaviour(Banner.Hide);
        Banner.HideInstantly();
        usual = (Banner.Start, Banner.End);
        return Banner;
    }

    protected void Show()
    {
        if (!TakeStrip()) return;
        if (BannerStrip.InFront is not null) Banner!.HideInstantly(); // it may still stand where the page before had it
        if (!Banner!.Object.Active) ChoosePlace();
        Banner.Show();
    }

    /// <summary>The next page may have its title, its buttons or its photos where the banner still stands.</summary>
    private void FollowPage(UiScreenType page)
    {
        if (Banner is not { IsStanding: true }) return;
        if (!TakeStrip())
        {
            Banner.HideInstantly();
            return;
        }
        var hasStrip = BannerStrip.InFront is not null;
        if (IsInStrip != hasStrip)
        {
            Banner.HideInstantly();
            ChoosePlace();
            Banner.Move();
        }
        else if (!hasStrip) Banner.LeaveTitleFree();
    }

    /// <summary>A strip has room for one banner. Returns whether it may be this one, and then hides the other.</summary>
    private bool TakeStrip()
    {
        if (Scenes.FindAll<BannerInFront>().Find(other => other != this && other.IsInStrip) is not { } other) return true;
        if (!GivesWay) other.Banner!.HideInstantly();
        return !GivesWay;
    }

    private void ChoosePlace()
    {
        var (banner, strip, scale) = (Banner!, BannerStrip.InFront?.Rect, 1f);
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
}
