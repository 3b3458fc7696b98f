using DeviceSdk.Messages;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>What two IOs must share to have the same modes.</summary>
internal sealed record AttachedIOIdentificationKey(IOType typeID, ZEKORevision firmwareRevision, ZEKORevision hardwareRevision)
{
    public string getIdentifier() => $"{(int)typeID}-{firmwareRevision}-{hardwareRevision}";
}
