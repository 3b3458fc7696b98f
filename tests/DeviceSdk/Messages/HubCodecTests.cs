/*
 * Checks that hub messages and their bytes convert into each other, with tables of packets in hex
 * text that are parsed, written again and compared. Separate tables hold packets that must be
 * refused, packets cut short, and loose ones that are accepted but written back in a regular form.
 * The remaining tests cover the variable-length numbers, the visitor calls that lead a message to
 * its handler, the masks of mode combinations and the reading of hex text.
 */
using DeviceSdk.Messages;

namespace DeviceSdk.Tests.Messages;

public class HubCodecTests
{
    /// <summary>
    /// Static fields are initialised in the order of the text, so these must stay above Packets,
    /// which uses them. In a packet a revision takes four bytes, lowest part first, with decimal
    /// digits as half bytes: 2.1.5.1234 becomes 34 12 05 21.
    /// </summary>
    private static readonly ZEKORevision hardware = new(1, 0, 0, 30), firmware = new(2, 1, 5, 1234);

    /// <summary>
    /// The key is the packet expected for the message. It starts with its own length in bytes, then
    /// the hub number and the message type; numbers of several bytes have the lowest byte first, so
    /// 65536 is written 00 00 01 00. A new entry is picked up by the theory below without further
    /// work.
    /// </summary>
    public static readonly Dictionary<string, ZekoMessage> Packets = new()
    {
        ["08 00 01 01 06 41 62 63"] = new MessageHubProperty(0, HubProperty.NAME, HubPropertyOperation.UPDATE, "Abc"u8.ToArray()),
        ["05 00 01 05 05"] = new MessageHubProperty(0, HubProperty.RSSI, HubPropertyOperation.REQUEST_UPDATE, []),
        ["04 07 02 30"] = new MessageHubAction(7, HubAction.WILL_SWITCH_OFF),
        ["06 00 03 04 04 01"] = new MessageHubAlert(0, HubAlert.HIGH_POWER_USE, HubAlertOperation.UPDATE, [1]),
        ["06 00 05 81 06 FF"] = new MessageError(0, 0x81, ErrorType.INVALID_USE, [0xFF]),
        ["05 00 10 41 42"] = new MessageFirmwareBootMode(0, [0x41, 0x42]),
        ["05 00 04 01 00"] = new MessageHubAttachedIODetached(0, 1),
        ["0F 00 04 01 01 55 00 30 00 00 10 34 12 05 21"] = new MessageHubAttachedIOAttached(0, 1, IOType.ZEIOTypeMOSKFriendship,
            hardware, firmware),
        ["09 00 04 10 02 01 00 00 01"] = new MessageHubAttachedIOVirtualAttached(0, 0x10, IOType.ZEIOTypeMotor, 0, 1),
        ["05 00 21 03 01"] = new MessagePortInformationRequest(0, 3, PortInformationType.MODE_INFO),
        ["06 00 22 03 02 80"] = new MessagePortModeInformationRequest(0, 3, 2, PortModeInformationType.VALUE_FORMAT),
        ["0B 00 43 01 01 07 03 07 00 02 00"] = new MessagePortInformationModeInfo(0, 1, 7, 3, 7, 2),
        ["07 00 43 01 02 03 00"] = new MessagePortInformationAllowedCombinations(0, 1, [3, 0]),
        ["09 00 44 01 00 00 50 4F 53"] = new MessagePortModeInformationName(0, 1, 0, "POS"),
        ["0E 00 44 01 02 01 00 00 80 BF 00 00 20 41"] = new MessagePortModeInformationRaw(0, 1, 2, -1, 10),
        ["0E 00 44 01 02 02 00 00 00 00 00 00 C8 42"] = new MessagePortModeInformationPct(0, 1, 2, 0, 100),
        ["0E 00 44 01 02 03 00 00 00 3F 00 00 C0 3F"] = new MessagePortModeInformationSI(0, 1, 2, 0.5f, 1.5f),
        ["09 00 44 01 02 04 64 65 67"] = new MessagePortModeInformationSymbol(0, 1, 2, "deg"),
        ["08 00 44 01 02 05 84 00"] = new MessagePortModeInformationMapping(0, 1, 2, 0x84, 0),
        ["0A 00 44 01 00 80 03 01 05 01"] = new MessagePortModeInformationValueFormat(0, 1, 0, 3,
            ModeInformationValueFormatType.TYPE_16BIT, 5, 1),
        ["0A 00 41 01 02 05 00 00 00 01"] = new MessagePortInputFormatSetupSingle(0, 1, 2, 5, true),
        ["0A 00 47 01 02 00 00 01 00 00"] = new MessagePortInputFormatSingle(0, 1, 2, 65536, false),
        ["07 00 42 01 01 00 10"] = new MessagePortInputFormatSetupCombined(0, 1,
            PortInputFormatSetupCombinedSubCommandTypeEnum.SET_MODE_AND_DATA, [0, 0x10]),
        ["07 00 48 01 81 03 00"] = new MessagePortInputFormatCombined(0, 1, 0x81, 3),
        ["07 00 45 01 2A 02 07"] = new MessagePortValueSingle(0, 1, [0x2A, 2, 7]),
        ["04 00 45 01"] = new MessagePortValueSingle(0, 1, []),
        ["07 00 46 01 00 03 2A"] = new MessagePortValueCombined(0, 1, 0x0300, [0x2A]),
        ["05 00 61 00 03"] = new MessageVirtualPortSetupDisconnect(0, 3),
        ["06 00 61 01 00 01"] = new MessageVirtualPortSetupConnect(0, 0, 1),
        ["08 00 81 02 11 51 01 FF"] = new MessagePortOutputCommand(0, 2, 0x11,
            PortOutputCommandSubCommandTypeEnum.DIRECT_MODE_WRITE, [1, 0xFF]),
        ["07 00 82 02 0A 03 01"] = new MessagePortOutputCommandFeedback(0, 2, 10, [3, 1]),
    };

    /// <summary>
    /// Only the keys are handed to the theory, so each packet is a test case with a readable name,
    /// and the message is looked up again by its key.
    /// </summary>
    public static TheoryData<string> AllPackets => [.. Packets.Keys];

    /// <summary>
    /// The type is checked separately because Equivalent compares members and would accept another
    /// class with equal ones.
    /// </summary>
    [Theory, MemberData(nameof(AllPackets))]
    public void Each_message_is_written_and_read_as_its_packet(string packet)
    {
        Assert.Equal(packet, Hex.Text(Packets[packet].unparse()));
        var read = ZekoMessage.parse(Hex.Bytes(packet));
        Assert.IsType(Packets[packet].GetType(), read);
        Assert.Equivalent(Packets[packet], read, strict: true);
    }

    /// <summary>
    /// The reason is compared word for word, so these texts are part of what the parser promises.
    /// In the first row a hub action needs 4 bytes and gets 5, hence one extra; in the fourth the
    /// value 0 is a known kind of information but not one that this reply can carry.
    /// </summary>
    [Theory]
    [InlineData("05 00 02 01 00", "Extra bytes after message: 1")]
    [InlineData("04 00 06 00", "Invalid value of msgType: 6")]
    [InlineData("05 00 04 01 03", "Invalid value of eventType: 3")]
    [InlineData("05 00 43 01 00", "Invalid value of informationType: VALUE")]
    [InlineData("06 00 44 01 00 06", "Invalid value of information: 6")]
    [InlineData("05 00 61 02 00", "Invalid value of subCommand: 2")]
    public void Invalid_messages_are_refused_with_a_reason(string packet, string reason) =>
        Assert.Equal(reason, Assert.Throws<ArgumentException>(() => ZekoMessage.parse(Hex.Bytes(packet))).Message);

    /// <summary>
    /// Assert.Throws wants exactly this exception type, which keeps packets that end too early
    /// apart from those with invalid values. The fourth row, for example, stops after two of the
    /// four bytes of its second float.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("03 00")]
    [InlineData("04 00 02")]
    [InlineData("0E 00 44 01 02 01 00 00 80 BF 00 00")]
    [InlineData("0A 00 41 01 02 05 00")]
    public void A_packet_cut_inside_a_field_fails(string packet) =>
        Assert.Throws<EndOfStreamException>(() => ZekoMessage.parse(Hex.Bytes(packet)));

    /// <summary>
    /// Row by row: a wrong length byte is ignored and written correctly; a flag of 2 counts as true
    /// and becomes 1; zeros that pad a name are dropped, so the length falls from 0D to 09; a
    /// character outside ASCII turns into a question mark (3F); and missing bytes at the end of the
    /// firmware revision are taken as zero.
    /// </summary>
    [Theory] // packets that hubs may send, and the bytes that they are written back as
    [InlineData("C8 00 02 01", "04 00 02 01")]
    [InlineData("0A 00 47 01 02 05 00 00 00 02", "0A 00 47 01 02 05 00 00 00 01")]
    [InlineData("0D 00 44 01 00 00 50 4F 53 00 00 00 00", "09 00 44 01 00 00 50 4F 53")]
    [InlineData("07 00 44 01 00 00 E9", "07 00 44 01 00 00 3F")]
    [InlineData("0F 00 04 01 01 64 00 30 00 00 10 34 12", "0F 00 04 01 01 64 00 30 00 00 10 34 12 00 00")]
    public void Loose_packets_are_understood(string received, string written) =>
        Assert.Equal(written, Hex.Text(ZekoMessage.parse(Hex.Bytes(received)).unparse()));

    /// <summary>
    /// A byte carries seven bits, the lowest first, and its top bit says that more follow: 0x80
    /// gives 80 01. The last byte allowed by maxBytes needs no such mark and uses all eight bits,
    /// so two bytes reach 0x7FFF and four reach 0x1FFFFFFF.
    /// </summary>
    [Theory]
    [InlineData(0, 4, "00")]
    [InlineData(0x7F, 4, "7F")]
    [InlineData(0x80, 4, "80 01")]
    [InlineData(0x3FFF, 2, "FF 7F")]
    [InlineData(0x7FFF, 2, "FF FF")] // the last byte holds eight bits
    [InlineData(0xFF, 1, "FF")]
    [InlineData(0x4000, 4, "80 80 01")]
    [InlineData(0x1FFFFFFF, 4, "FF FF FF FF")]
    public void Numbers_take_only_the_bytes_they_need(uint value, int maxBytes, string bytes)
    {
        // The buffer has exactly the computed size, so a size that disagrees with the writer shows
        // up as an error or as a surplus zero.
        var written = new byte[VariableLength.varIntSize(value, maxBytes)];
        var writer = new PacketWriter(written);
        writer.unparseVarInt(value, maxBytes);
        Assert.Equal(bytes, Hex.Text(written));

        // The additional byte proves that the reader stops in time, even where the last byte has
        // its top bit set, as in FF FF.
        var reader = new PacketReader([.. written, 0x55]);
        Assert.Equal(value, reader.parseVarInt(maxBytes));
        Assert.Equal(1, reader.RemainingBytesInBuffer);
    }

    [Fact]
    public void A_port_message_reaches_its_handler_level_by_level()
    {
        var trace = new Trace();
        var reply = ZekoMessage.parse(Hex.Bytes("0B 00 43 01 01 07 03 07 00 02 00"));
        reply.visitWith<string>(trace, "argument");
        Assert.Equal(["metadata argument", "information argument", "mode info argument"], trace.Calls);
    }

    /// <summary>
    /// Plays every level of the visitor itself: a handler notes its call and sends the message on
    /// to the next narrower one. Handlers that this message must not reach note "wrong", which
    /// would spoil the expected list.
    /// </summary>
    private sealed class Trace
        : Abstract_ZekoMessage_Visitor<string>, MessagePortMetadataRelated_Visitor<string>, MessagePortInformation_Visitor<string>
    {
        public List<string> Calls { get; } = [];

        public override void handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, string arg)
        {
            Calls.Add("metadata " + arg);
            // The cast picks the visitor for the next level, as this class implements several; the
            // argument is passed on unchanged.
            message.visitWith((MessagePortMetadataRelated_Visitor<string>)this, arg);
        }

        public void handle_MessagePortInformation(MessagePortInformation message, string arg)
        {
            Calls.Add("information " + arg);
            message.visitWith((MessagePortInformation_Visitor<string>)this, arg);
        }

        public void handle_MessagePortInformationModeInfo(MessagePortInformationModeInfo message, string arg) =>
            Calls.Add("mode info " + arg);
        public void handle_MessagePortInformationRequest(MessagePortInformationRequest message, string arg) => Calls.Add("wrong");
        public void handle_MessagePortModeInformationRequest(MessagePortModeInformationRequest message, string arg) => Calls.Add("wrong");
        public void handle_MessagePortModeInformation(MessagePortModeInformation message, string arg) => Calls.Add("wrong");
        public void handle_MessagePortInformationAllowedCombinations(MessagePortInformationAllowedCombinations message, string arg) =>
            Calls.Add("wrong");
    }

    [Fact]
    public void Mode_combinations_are_masks_of_modes()
    {
        var message = new MessagePortInformationAllowedCombinations(0, 1, [0x03, 0x00, 0x01, 0x80]);
        // Two bytes form one mask, the lower first: 01 80 is 0x8001, with bits 0 and 15 set, hence
        // modes 0 and 15. Three bytes leave half a mask over and are refused.
        Assert.Equal([3u, 0x8001u], message.ParseAllowedCombinationMasks());
        Assert.Equal([[0, 1], [0, 15]], message.ParseAllowedCombinations());
        Assert.Throws<ArgumentException>(() => new MessagePortInformationAllowedCombinations(0, 1, [3, 0, 1]).ParseAllowedCombinations());
    }

    [Fact]
    public void Hex_text_becomes_bytes_with_pads()
    {
        // The numbers ask for one zero byte in front and two behind the converted bytes. Upper and
        // lower case digits may be mixed.
        Assert.Equal([0, 0x0A, 0xFF, 0, 0], ProtocolUtils.HexstringToByteArray("0aFF", 1, 2));
        Assert.Equal("The hexstring must have an even number of digits",
            Assert.Throws<ArgumentException>(() => ProtocolUtils.HexstringToByteArray("abc")).Message);
        Assert.Equal("Bad hex character: 'z'", Assert.Throws<ArgumentException>(() => ProtocolUtils.HexstringToByteArray("zz")).Message);
    }
}
