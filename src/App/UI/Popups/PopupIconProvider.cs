using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using static App.UI.Popups.PopupIcon;

namespace App.UI.Popups;

/// <summary>The look of every icon that a popup can have.</summary>
[Template]
public sealed class PopupIconProvider(IReadOnlyList<PopupIcon> popupIconSprites)
{
    public PopupIcon GetPopupIconSprite(PopupIconType type) => popupIconSprites.First(icon => icon.IconType == type);

    /// <summary>Red is for what cannot be undone or has gone wrong, grey for what is not there, green for what is done.</summary>
    private static PopupIconProvider Make() => new(
    [
        Icon(PopupIconType.Bluetooth, "connect", Look.Blue),
        Icon(PopupIconType.Delete, "delete", Look.Red),
        Icon(PopupIconType.Download, "download", Look.Blue),
        Icon(PopupIconType.NoInternet, "no-internet", Look.Blue),
        Icon(PopupIconType.Settings, "gear", Look.Blue),
        Icon(PopupIconType.Heart, "heart", Look.Red),
        Icon(PopupIconType.Restore, "restore", Look.Blue),
        Icon(PopupIconType.Exclamation, "exclamation", Look.Blue),
        Icon(PopupIconType.RedExclamation, "exclamation", Look.Red),
        Icon(PopupIconType.Battery, "battery", Look.Red),
        Icon(PopupIconType.Location, "location", Look.Blue),
        Icon(PopupIconType.Star, "star", Look.Purple),
        Icon(PopupIconType.Plus, "plus", Look.Blue),
        Icon(PopupIconType.Checkmark, "check", Look.Green),
        Icon(PopupIconType.Brick, "brick", Look.Blue),
        Icon(PopupIconType.DownloadGray, "download", Look.Idle),
        Icon(PopupIconType.NoInternetGray, "no-internet", Look.Idle),
        Icon(PopupIconType.QrCode, "qr-code", Look.Blue),
        Icon(PopupIconType.WrongQrCode, "qr-code-wrong", Look.Red),
    ]);

    private static PopupIcon Icon(PopupIconType type, string picture, Color background) =>
        new(type, background, Look.White, Packaged.Load<Sprite>("icons/" + picture)!);
}
