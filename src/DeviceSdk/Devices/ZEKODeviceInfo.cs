using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>A hub's identity as it tells it after connecting.</summary>
public sealed record ZEKODeviceInfo
{
    public ZEKORevision FirmwareRevision { get; set; } = ZEKORevision.Empty;
    public ZEKORevision HardwareRevision { get; set; } = ZEKORevision.Empty;
    public ZEKORevision SoftwareRevision { get; set; } = ZEKORevision.Empty;
    public string? ManufacturerName { get; set; }
    public string? RadioFirmwareVersion { get; set; }

    public void SetFirmwareRevision(ZEKORevision revision) => FirmwareRevision = revision;
    public void SetHardwareRevision(ZEKORevision revision) => HardwareRevision = revision;
    public void SetSoftwareRevision(ZEKORevision revision) => SoftwareRevision = revision;
    public void SetManufacturerName(string? name) => ManufacturerName = name;
    public void SetRadioFirmwareVersion(string? version) => RadioFirmwareVersion = version;

    public bool IsEqual(ZEKODeviceInfo? deviceInfo) => Equals(deviceInfo);

    public override string ToString() =>
        $"[ZEKODeviceInfo: FW={FirmwareRevision}, HW={HardwareRevision}, SW={SoftwareRevision}, " +
        $"MF={ManufacturerName}, RadioFW={RadioFirmwareVersion}]";
}
