using Engine.Objects;

namespace InstructionsPlatform.Chrome.Popups;

// The pop-ups of the platform itself.

[Template("PopupData/SkuFailedPopup")]
internal static class SkuFailedPopup
{
    public static PopupData Make() => new()
    {
        Priority = 5, Image = "Broken",
        Terms = new() { Title = "SkuFailedPopup/Title", Description = "SkuFailedPopup/Description", PrimaryText = "Popup/Ok" },
    };
}

[Template("PopupData/SkuFailedNoInternetPopup")]
internal static class SkuFailedNoInternetPopup
{
    public static PopupData Make() => new()
    {
        Priority = 5, Image = "NoInternet",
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
        Priority = 5, Image = "Broken",
        Terms = new() { Title = "SkuDoesNotExist/Title", Description = "SkuDoesNotExist/Description", PrimaryText = "Popup/Ok" },
    };
}

[Template("PopupData/UpdateAppPopup")]
internal static class UpdateAppPopup
{
    public static PopupData Make() => new()
    {
        Priority = 10, Image = "Update",
        Terms = new() { Title = "UpdateAppPopup/Title", Description = "UpdateAppPopup/Description", PrimaryText = "Popup/Ok" },
    };
}

[Template("PopupData/DebugPopup")]
internal static class DebugPopup
{
    public static PopupData Make() =>
        new() { Terms = new() { Title = PopupData.Custom, Description = PopupData.Custom, PrimaryText = PopupData.Custom } };
}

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
