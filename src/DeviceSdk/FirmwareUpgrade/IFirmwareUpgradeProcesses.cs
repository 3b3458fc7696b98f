using DeviceSdk.Devices;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>Makes the process that puts an image on a device.</summary>
public interface IFirmwareUpgradeProcesses
{
    IFirmwareUpgradeProcess OverTheAir(AbstractZEKODevice device, byte[] image, Action<IFirmwareUpgradeProcess> onCompletion);

    IFirmwareUpgradeProcess ThroughFlashLoader(
        IZEKODevice device, byte[] image, DeviceType imageType, FlashCompletionAction completionAction,
        Action<IFirmwareUpgradeProcess> onCompletion);
}
