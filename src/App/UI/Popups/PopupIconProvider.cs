using App.Utility;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using static App.UI.Popups.PopupIcon;

namespace App.UI.Popups;

/// <summary>Provides the look of each popup icon.</summary>
[Template]
public sealed class PopupIconProvider(IReadOnlyList<PopupIcon> popupIconSprites)
{
    public PopupIcon GetPopupIconSprite(PopupIconType type) => popupIconSprites.First(icon => icon.IconType == type);

    /// <summary>Red stands for irreversible actions and errors, grey for missing things, green for success.</summary>
    private static PopupIconProvider Make() => new(
    [
        Icon(PopupIconType.Bluetooth, "connect", ColorLibrary.Blue),
        Icon(PopupIconType.Delete, "delete", ColorLibrary.Red),
        Icon(PopupIconType.Download, "download", ColorLibrary.Blue),
        Icon(PopupIconType.NoInternet, "no-internet", ColorLibrary.Blue),
        Icon(PopupIconType.Settings, "gear", ColorLibrary.Blue),
        Icon(PopupIconType.Heart, "heart", ColorLibrary.Red),
        Icon(PopupIconType.Restore, "restore", ColorLibrary.Blue),
        Icon(PopupIconType.Exclamation, "exclamation", ColorLibrary.Blue),
        Icon(PopupIconType.RedExclamation, "exclamation", ColorLibrary.Red),
        Icon(PopupIconType.Battery, "battery", ColorLibrary.Red),
        Icon(PopupIconType.Location, "location", ColorLibrary.Blue),
        Icon(PopupIconType.Star, "star", ColorLibrary.Purple),
        Icon(PopupIconType.Plus, "plus", ColorLibrary.Blue),
        Icon(PopupIconType.Checkmark, "check", ColorLibrary.Green),
        Icon(PopupIconType.Brick, "brick", ColorLibrary.Blue),
        Icon(PopupIconType.DownloadGray, "download", ColorLibrary.Grey),
        Icon(PopupIconType.NoInternetGray, "no-internet", ColorLibrary.Grey),
        Icon(PopupIconType.QrCode, "qr-code", ColorLibrary.Blue),
        Icon(PopupIconType.WrongQrCode, "qr-code-wrong", ColorLibrary.Red),
    ]);

    private static PopupIcon Icon(PopupIconType type, string picture, Color background) =>
        new(type, background, ColorLibrary.White, Packaged.Load<Sprite>("icons/" + picture)!);
}
