using App.Figures.Services;
using DeviceSdk.Devices;

namespace App.Utility;

public static class DeviceExtensions
{
    /// <summary>−1 when the figure has no friends.</summary>
    public static short GetFriendshipCodeFromManufacturerData(this IZEKODevice? device) =>
        FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(device?.ManufactureData);
}
