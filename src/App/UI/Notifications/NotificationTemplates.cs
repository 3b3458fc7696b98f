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
        new(DownloadFailed, Templates.Add(Name(DownloadFailed), MakeDownloadFailed)),
        Banner(VideosAreReady, "play", "MOSK_UI/Notification Videos Ready"),
        OfFeature(CreationHasBeenSaved),
        Banner(UserBlocked, "people", "MOSK_UI/Notification User Blocked", seconds: 3),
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

    /// <summary>Says that a download failed, with an optional reason.</summary>
    private static NotificationBehaviour MakeDownloadFailed()
    {
        var banner = NotificationBanner.Make<NotificationBehaviour>(Name(DownloadFailed), "download");
        var texts = banner.Object.Child("Texts")!;
        banner.LocalizedTexts = [texts.PutBannerText("MOSK_TRAINING/Problem Downloading"),
            texts.PutBannerText("MOSK_TRAINING/Check Internet Connection")];
        return banner;
    }

    private static string Name(NotificationIdentifier identifier) => "Notification" + identifier;
}
