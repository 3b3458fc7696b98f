/*
 * Carries the order to join two ports or to split a virtual one. The first body byte, subCommand,
 * decides in parse which subclass is built and whether one port or two follow. Both subclasses go
 * straight to their own method of the top-level visitor, with no step for the shared base.
 */
namespace DeviceSdk.Messages;

/// <summary>Joins two ports into a virtual one, or splits it.</summary>
public abstract class MessageVirtualPortSetup(uint hubID, uint subCommand) : ZekoMessage(hubID, ZekoMessageType.VIRTUAL_PORT_SETUP)
{
    /// <summary>
    /// Constants, because the patterns in parse require them. The subclasses pass the same ones to
    /// the base constructor, which keeps class and byte in agreement.
    /// </summary>
    private protected const byte Disconnect = 0, Connect = 1;

    public readonly byte subCommand = (byte)subCommand;

    /// <summary>
    /// The switch itself consumes the subCommand byte, so the arms read only ports: 01 00 02 joins
    /// ports 0 and 2, and 00 10 splits port 16.
    /// </summary>
    public static MessageVirtualPortSetup parse(ref PacketReader reader, byte hubID) => reader.Byte() switch
    {
        Disconnect => new MessageVirtualPortSetupDisconnect(hubID, reader.Byte()),
        Connect => new MessageVirtualPortSetupConnect(hubID, reader.Byte(), reader.Byte()),
        var other => throw new ArgumentException($"Invalid value of subCommand: {other}"),
    };

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(subCommand);
    }
}

public sealed class MessageVirtualPortSetupDisconnect(uint hubID, uint portID) : MessageVirtualPortSetup(hubID, Disconnect)
{
    public readonly byte portID = (byte)portID;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portID);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageVirtualPortSetupDisconnect(this, arg);
}

public sealed class MessageVirtualPortSetupConnect(uint hubID, uint portA, uint portB) : MessageVirtualPortSetup(hubID, Connect)
{
    public readonly byte portA = (byte)portA;
    public readonly byte portB = (byte)portB;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portA);
        writer.Byte(portB);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageVirtualPortSetupConnect(this, arg);
}
