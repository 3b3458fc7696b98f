namespace App.UI.Navigation;

/// <summary>The kinds of notification banner.</summary>
public enum NotificationIdentifier
{
    NoInternetContent = 0,
    FavoriteSaved = 1,
    FavoriteRemoved = 2,
    AutoConnect = 3,
    ProgressSyncFailed = 4,
    ResetSuccessful = 5,
    NoInternetLogin = 6,
    DownloadFailed = 7,
    ScanYourQrCode = 8,
    ScanYourQrCodeDone = 9,
    VideosAreReady = 10,
    CreationHasBeenSaved = 11,
    UserBlocked = 12,
    ServiceUnavailable = 13,
    PostGone = 14,
    ResetFailed = 15,
}
