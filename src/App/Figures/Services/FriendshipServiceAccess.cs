using DeviceSdk.Devices;

namespace App.Figures.Services;

/// <summary>The app's way to the friendship that a figure takes part in.</summary>
public sealed class FriendshipServiceAccess
{
    public const short NoFriendshipCode = -1;

    /// <summary>A figure tells its code before anybody connects to it.</summary>
    public static short GetFriendshipCodeFromManufacturerData(ZEKOManufacturerData? data) =>
        data is null or { LastNetwork: 0 or 255 } ? NoFriendshipCode : (short)(data.Status << 8 | data.LastNetwork);
}
