using DeviceSdk.Devices;

namespace DeviceSdk.FirmwareUpgrade;

internal sealed class FirmwareUpgradeProcesses(IZEKODeviceManager manager) : IFirmwareUpgradeProcesses
{
    public IFirmwareUpgradeProcess OverTheAir(AbstractZEKODevice device, byte[] image, Action<IFirmwareUpgradeProcess> onCompletion) =>
        new OADFirmwareUpgradeProcess(
            device, device.OADClient ?? throw new InvalidOperationException($"{device.DeviceID} takes nothing over the air."), image,
            onCompletion);

    public IFirmwareUpgradeProcess ThroughFlashLoader(
        IZEKODevice device, byte[] image, DeviceType imageType, FlashCompletionAction completionAction,
        Action<IFirmwareUpgradeProcess> onCompletion) =>
        new FirmwareUpgradeProcess(manager, device, image, imageType, completionAction, onCompletion);
}
