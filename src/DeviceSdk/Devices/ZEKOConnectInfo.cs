using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>What an IO reported when it was attached. A virtual connection joins the ports 1 and 2.</summary>
public sealed record ZEKOConnectInfo(
    int PortID, ZEKORevision HardwareRevision, ZEKORevision SoftwareRevision, IOType Type,
    bool VirtualConnection = false, int PortID1 = 0, int PortID2 = 0)
{
    private const int FIRST_INTERNAL_PORT_ID = 50;

    /// <summary>Built into the hub.</summary>
    public bool IsInternal => PortID >= FIRST_INTERNAL_PORT_ID;
}
