using Engine.Maths;
using Engine.Pictures;

namespace App.UI.Popups;

/// <summary>The look of an icon on a popup's top edge.</summary>
public sealed record PopupIcon(PopupIcon.PopupIconType IconType, Color BackgroundColor, Color SpriteColor, Sprite Sprite)
{
    public enum PopupIconType
    {
        Bluetooth = 0,
        Delete = 1,
        Download = 2,
        NoInternet = 3,
        Settings = 4,
        Heart = 5,
        Restore = 6,
        Exclamation = 7,
        RedExclamation = 8,
        Battery = 9,
        Location = 10,
        Star = 11,
        Plus = 12,
        Checkmark = 13,
        Brick = 14,
        DownloadGray = 15,
        NoInternetGray = 16,
        QrCode = 17,
        WrongQrCode = 18,
    }
}
