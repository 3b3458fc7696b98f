using DeviceSdk.Devices;

namespace App.Toys;

public static class DeviceExtensions
{
    /// <summary>Returns −1 if the figure has no friendship code.</summary>
    public static short GetFriendshipCodeFromManufacturerData(this IZEKODevice? device) =>
        FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(device?.ManufactureData);
}
