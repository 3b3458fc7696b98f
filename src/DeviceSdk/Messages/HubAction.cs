namespace DeviceSdk.Messages;

public enum HubAction
{
    SWITCH_OFF = 1,
    DISCONNECT = 2,
    VCC_PORT_CONTROL_ON = 3,
    VCC_PORT_CONTROL_OFF = 4,
    ACTIVATE_BUSY_INDICATION = 5,
    DEACTIVATE_BUSY_INDICATION = 6,
    REBOOT = 7,

    // From here on the hub announces what it is about to do.
    WILL_SWITCH_OFF = 0x30,
    WILL_DISCONNECT = 0x31,
    WILL_GO_INTO_BOOT_MODE = 0x32,
    WILL_LOCK_MEM = 0x33,
    WILL_REBOOT = 0x34,
}

public sealed class MessageHubAction(uint hubID, HubAction action) : ZekoMessage(hubID, ZekoMessageType.ACTION)
{
    public readonly HubAction action = action;

    public static MessageHubAction parse(ref PacketReader reader, byte hubID) => new(hubID, (HubAction)reader.Byte());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)action);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageHubAction(this, arg);
}
