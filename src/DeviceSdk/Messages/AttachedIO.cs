namespace DeviceSdk.Messages;

/// <summary>The hub's report that something was attached to a port or taken off, or that two ports were joined.</summary>
public abstract class MessageHubAttachedIO(uint hubID, uint portID, uint eventType)
    : MessagePortConnectivityRelated(hubID, ZekoMessageType.ATTACHED_IO, portID)
{
    private protected const byte Detached = 0, Attached = 1, VirtualAttached = 2;

    public readonly byte eventType = (byte)eventType;

    public static MessageHubAttachedIO parse(ref PacketReader reader, byte hubID, byte portID) => reader.Byte() switch
    {
        Detached => new MessageHubAttachedIODetached(hubID, portID),
        Attached => MessageHubAttachedIOAttached.parse(ref reader, hubID, portID, (IOType)reader.UInt16()),
        VirtualAttached => MessageHubAttachedIOVirtualAttached.parse(ref reader, hubID, portID, (IOType)reader.UInt16()),
        var other => throw new ArgumentException($"Invalid value of eventType: {other}"),
    };

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(eventType);
    }
}

public sealed class MessageHubAttachedIODetached(uint hubID, uint portID) : MessageHubAttachedIO(hubID, portID, Detached)
{
    public override void visitWith<T>(MessagePortConnectivityRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessageHubAttachedIODetached(this, arg);
}

public abstract class MessageHubAttachedIOAbstractAttached(uint hubID, uint portID, uint eventType, IOType ioType)
    : MessageHubAttachedIO(hubID, portID, eventType)
{
    public readonly IOType ioType = ioType;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.UInt16((ushort)ioType);
    }
}

public sealed class MessageHubAttachedIOAttached(
    uint hubID, uint portID, IOType ioType, ZEKORevision hardwareRevision, ZEKORevision firmwareRevision)
    : MessageHubAttachedIOAbstractAttached(hubID, portID, Attached, ioType)
{
    public readonly ZEKORevision hardwareRevision = hardwareRevision;
    public readonly ZEKORevision firmwareRevision = firmwareRevision;

    public static MessageHubAttachedIOAttached parse(ref PacketReader reader, byte hubID, byte portID, IOType ioType) =>
        new(hubID, portID, ioType, ZEKORevision.parse(reader.parseByteString(4)), ZEKORevision.parse(reader.parseByteString(4)));

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Bytes(hardwareRevision.unparse());
        writer.Bytes(firmwareRevision.unparse());
    }

    public override void visitWith<T>(MessagePortConnectivityRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessageHubAttachedIOAttached(this, arg);
}

/// <summary>Ports A and B now also answer together as <see cref="MessagePortRelated.portID"/>.</summary>
public sealed class MessageHubAttachedIOVirtualAttached(uint hubID, uint portID, IOType ioType, uint portA, uint portB)
    : MessageHubAttachedIOAbstractAttached(hubID, portID, VirtualAttached, ioType)
{
    public readonly byte portA = (byte)portA;
    public readonly byte portB = (byte)portB;

    public static MessageHubAttachedIOVirtualAttached parse(ref PacketReader reader, byte hubID, byte portID, IOType ioType) =>
        new(hubID, portID, ioType, reader.Byte(), reader.Byte());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portA);
        writer.Byte(portB);
    }

    public override void visitWith<T>(MessagePortConnectivityRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessageHubAttachedIOVirtualAttached(this, arg);
}
