using DeviceSdk.BootloaderMessages;
using DeviceSdk.Messages;

namespace DeviceSdk.Tests.BootloaderMessages;

public class BootloaderCodecTests
{
    public static readonly Dictionary<string, DownstreamMessage> Commands = new()
    {
        ["11"] = new EraseFlashReq(),
        ["22 08 00 80 00 00 01 02 03"] = new ProgramFlashData(0x8000, [1, 2, 3]),
        ["22 05 00 80 00 00"] = new ProgramFlashData(0x8000, []),
        ["33"] = new StartAppReq(),
        ["44 70 11 01 00"] = new InitiateLoaderReq(70000),
        ["55"] = new GetInfoReq(),
        ["66"] = new GetChecksumReq(),
        ["77"] = new GetFlashStateReq(),
        ["88"] = new Disconnect(),
    };

    public static readonly Dictionary<string, UpstreamMessage> Replies = new()
    {
        ["11 01"] = new EraseFlashResp(1),
        ["22 5A 10 00 00 00"] = new ProgramFlashDone(0x5A, 16),
        ["44 00"] = new InitiateLoaderResp(0),
        ["55 34 12 05 21 00 80 00 00 FF FF 00 00 41"] = new GetInfoResp(new ZEKORevision(2, 1, 5, 1234), 0x8000, 0xFFFF, 0x41),
        ["66 5A"] = new GetChecksumResp(0x5A),
        ["77 02"] = new GetFlashStateResp(2),
    };

    public static TheoryData<string> AllCommands => [.. Commands.Keys];
    public static TheoryData<string> AllReplies => [.. Replies.Keys];

    [Theory, MemberData(nameof(AllCommands))]
    public void Each_command_is_written_and_read_as_its_packet(string packet)
    {
        Assert.Equal(packet, Hex.Text(Commands[packet].unparse()));
        Assert.Equivalent(Commands[packet], DownstreamMessage.parse(Hex.Bytes(packet)), strict: true);
    }

    [Theory, MemberData(nameof(AllReplies))]
    public void Each_reply_is_written_and_read_as_its_packet(string packet)
    {
        Assert.Equal(packet, Hex.Text(Replies[packet].unparse()));
        Assert.Equivalent(Replies[packet], UpstreamMessage.parse(Hex.Bytes(packet)), strict: true);
    }

    [Theory]
    [InlineData("88", "Invalid value of msgType: DISCONNECT")]
    [InlineData("01", "Invalid value of msgType: 1")]
    [InlineData("11 00 00", "Extra bytes after message: 1")]
    public void Invalid_replies_are_refused_with_a_reason(string packet, string reason) =>
        Assert.Equal(reason, Assert.Throws<ArgumentException>(() => UpstreamMessage.parse(Hex.Bytes(packet))).Message);

    [Fact]
    public void A_reply_cut_short_fails() =>
        Assert.Throws<EndOfStreamException>(() => UpstreamMessage.parse(Hex.Bytes("55 34 12 05 21 00 80 00 00 FF FF 00 00")));
}
