using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace DeviceSdk.Hubs;

public static class ZEKODeviceExtensions
{
    private const byte LoudestVolume = 100;

    extension(ZEKODevice device)
    {
        /// <summary>One hub cannot power two of the newer sensors.</summary>
        public bool IsServiceSupported(IOType type) =>
            device.DeviceType != DeviceType.Hub64 || type is not (IOType.ZEIOTypeMekronColorSensor or IOType.ZEIOTypeMekronDistanceSensor);

        public void SetSpeakerVolume(byte volume) => device.SendMessage(
            new MessageHubProperty(0, HubProperty.SPEAKER_VOLUME, HubPropertyOperation.SET, [Math.Min(volume, LoudestVolume)]));

        public void RequestSpeakerVolume() =>
            device.SendMessage(new MessageHubProperty(0, HubProperty.SPEAKER_VOLUME, HubPropertyOperation.REQUEST_UPDATE, []));
    }
}
