using App.UI.Navigation;
using Engine.Objects;
using static App.UI.Navigation.NotificationIdentifier;

namespace App.UI.Notifications;

/// <summary>The templates of all banners.</summary>
[Template]
internal static class NotificationTemplates
{
    private static NotificationProvider Make() => new(
    [
        Banner(NoInternetContent, "no-internet", "MOSK_UI/Notification No Internet"),
        Banner(FavoriteSaved, "heart", "MOSK_UI/Notification Favorite Saved", seconds: 2),
        Banner(FavoriteRemoved, "heart", "MOSK_UI/Notification Favorite Removed", seconds: 2),
        OfFeature(AutoConnect),
        Banner(ResetSuccessful, "restore", "MOSK_UI/Notification Reset Successful"),
        WithReason(DownloadFailed, "download", "MOSK_TRAINING/Problem Downloading", "MOSK_TRAINING/Check Internet Connection"),
        OfFeature(CreationHasBeenSaved),
        Banner(UserBlocked, "people", "MOSK_UI/Notification User Blocked", seconds: 3),
        WithReason(ServiceUnavailable, "exclamation", "MOSK_INSPIRATION/Share error popup body", "MOSK_UI/Notification Try Later"),
        Banner(PostGone, "exclamation", "MOSK_UI/Notification Post Gone"),
        WithReason(ResetFailed, "restore", "MOSK_UI/Notification Maybe Reset", "MOSK_UI/Notification Reset Again"),
    ]);

    private static Notification Banner(NotificationIdentifier identifier, string icon, string term,
        double seconds = NotificationBanner.SecondsToRead) =>
        new(identifier, Templates.Add(Name(identifier), () =>
        {
            var banner = NotificationBanner.Make<NotificationBehaviour>(Name(identifier), icon, term);
            banner.Duration = seconds;
            return banner;
        }));

    /// <summary>A banner whose template stands with the feature to which it belongs.</summary>
    private static Notification OfFeature(NotificationIdentifier identifier) => new(identifier, Templates.Find(Name(identifier))!);

    /// <summary>Says what has failed, and why or what to do. Whoever shows it may choose other texts, or only one.</summary>
    private static Notification WithReason(NotificationIdentifier identifier, string icon, string what, string why) =>
        new(identifier, Templates.Add(Name(identifier), () =>
        {
            var banner = NotificationBanner.Make<NotificationBehaviour>(Name(identifier), icon);
            var texts = banner.Object.Child("Texts")!;
            banner.LocalizedTexts = [texts.PutBannerText(what), texts.PutBannerText(why)];
            return banner;
        }));

    private static string Name(NotificationIdentifier identifier) => "Notification" + identifier;
}
