using App.Toys;
using DeviceSdk.Devices;

namespace App.Figures.Connecting;

/// <summary>Checks whether a found device is a figure, and whether it may be connected.</summary>
public static class ZekoDeviceExtensions
{
    private const int TakenByAnotherDevice = 1;
    private const int FirstFigureNumber = (int)FigureType.Pelto;

    extension(IZEKODevice device)
    {
        public bool IsConnectionAllowed() =>
            device.GetFigureType() != FigureType.Unknown && FigureConstants.IsSystemDeviceNumberSupported(device.SystemDeviceNumber)
                && device.IsDeviceReadyToConnectToApp();

        /// <summary>The code that the device advertises.</summary>
        public short FriendshipCode => FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(device.ManufactureData);

        public bool HasFriend() => device.FriendshipCode != FriendshipServiceAccess.NoFriendshipCode;
        public bool IsFriendOf(IZEKODevice other) =>
            device.HasFriend() && device.FriendshipCode == other.FriendshipCode && device.DeviceID != other.DeviceID;

        public bool IsDeviceReadyToConnectToApp() => device.ManufactureData is { } data && (data.Option & TakenByAnotherDevice) == 0;

        public FigureType GetFigureType() =>
            device.SystemType != DeviceSystemType.ZEKOSystem1 || device.SystemDeviceNumber < FirstFigureNumber ? FigureType.Unknown
                : Enum.IsDefined((FigureType)device.SystemDeviceNumber) ? (FigureType)device.SystemDeviceNumber : default;
    }
}
