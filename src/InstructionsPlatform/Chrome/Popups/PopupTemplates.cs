/*
 * Defines the pop-up designs that PopupManagerControl.ShowPopup loads by "PopupData/" and the
 * requested name. A name in an attribute is therefore what callers pass as PopupName, and changing
 * one side alone makes the request fail.
 */
using Engine.Objects;

namespace InstructionsPlatform.Chrome.Popups;

// The pop-ups of the platform itself. A product can replace them with Templates.Add, for example to show a picture of its own.

internal static class PlatformPopups
{
    public const string House = "atlases/ui/pond-house";
}

/// <summary>
/// Priority 5 goes ahead of the custom pop-ups, which keep 0. The sign is loaded as
/// "DesignSystem/Popups/Broken", and without a key for the secondary text there is one button.
/// </summary>
[Template("PopupData/SkuFailedPopup")]
internal static class SkuFailedPopup
{
    public static PopupData Make() => new()
    {
        Priority = 5, Image = PlatformPopups.House, Sign = "Broken",
        Terms = new() { Title = "SkuFailedPopup/Title", Description = "SkuFailedPopup/Description", PrimaryText = "Popup/Ok" },
    };
}

[Template("PopupData/SkuFailedNoInternetPopup")]
internal static class SkuFailedNoInternetPopup
{
    public static PopupData Make() => new()
    {
        Priority = 5, Image = PlatformPopups.House, Sign = "NoInternet",
        Terms = new()
        {
            Title = "SkuFailedNoInternetPopup/Title",
            Description = "SkuFailedNoInternetPopup/Description",
            PrimaryText = "Popup/Ok",
        },
    };
}

[Template("PopupData/SkuDoesNotExist")]
internal static class SkuDoesNotExist
{
    public static PopupData Make() => new()
    {
        Priority = 5, Image = PlatformPopups.House, Sign = "Broken",
        Terms = new() { Title = "SkuDoesNotExist/Title", Description = "SkuDoesNotExist/Description", PrimaryText = "Popup/Ok" },
    };
}

/// <summary>
/// With priority 10 this replaces a pop-up of priority 5 on the screen, which returns after this
/// one is closed.
/// </summary>
[Template("PopupData/UpdateAppPopup")]
internal static class UpdateAppPopup
{
    public static PopupData Make() => new()
    {
        Priority = 10, Image = PlatformPopups.House, Sign = "Update",
        Terms = new() { Title = "UpdateAppPopup/Title", Description = "UpdateAppPopup/Description", PrimaryText = "Popup/Ok" },
    };
}

/// <summary>
/// ShowDebugPopup supplies the texts and relies on this name. Priority 0 puts developer messages
/// behind the failure and update pop-ups.
/// </summary>
[Template("PopupData/DebugPopup")]
internal static class DebugPopup
{
    public static PopupData Make() =>
        new() { Terms = new() { Title = PopupData.Custom, Description = PopupData.Custom, PrimaryText = PopupData.Custom } };
}

/// <summary>
/// The request supplies the texts; an empty one removes its label or button.
/// </summary>
[Template("PopupData/CustomPopupDualButton")]
internal static class CustomPopupDualButton
{
    public static PopupData Make() => new()
    {
        Terms = new()
        {
            Title = PopupData.Custom,
            Description = PopupData.Custom,
            PrimaryText = PopupData.Custom,
            SecondaryText = PopupData.Custom,
        },
    };
}
