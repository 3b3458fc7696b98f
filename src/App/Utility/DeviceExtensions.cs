using App.Figures.Services;
using DeviceSdk.Devices;

namespace App.Utility;

public static class DeviceExtensions
{
    /// <summary>Returns −1 if the figure has no friendship code.</summary>
    public static short GetFriendshipCodeFromManufacturerData(this IZEKODevice? device) =>
        FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(device?.ManufactureData);
}
