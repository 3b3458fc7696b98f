using System.Text;
using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;

namespace Bridges.Tests.Bluetooth;

public sealed class TextProtocolTests
{
    private const string Service = "00001623-1212-efde-1623-785feabcd123";

    private sealed class Channel : AbstractPlovoToNativeBridge
    {
        public readonly List<string> Sent = [];
        protected override void SendMessageToNative(string message) => Sent.Add(message);
    }

    [Fact]
    public void Commands_are_written_as_the_module_reads_them()
    {
        using var _ = new HeardLog();
        var channel = new Channel();
        IPlovoToNative commands = new PlovoToNative(channel);
        commands.Initialize("{}");
        commands.SetScanState(true);
        commands.SetScanState(false);
        commands.ConnectToDevice("id", SendStrategy.HardAck);
        commands.ConnectToDevice("id", null);
        commands.DisconnectFromDevice("id");
        commands.SetNoAckParameters("id", 100, 0);
        commands.SetNoAckParameters("id", 0, 9000);
        commands.GetWriteMTUSize("id", "S", "C");
        commands.SendPacket("id", "S", "C", [4, 0, 2, 1], 101, SendFlags.NonReplaceable | SendFlags.NonOvertaking, -1);
        commands.SendPacketNotifyOnDataTransmitted("id", "S", "C", [], 7, softAck: true);
        commands.RequestMtuSize("id", 185);
        Assert.Equal(
        [
            "Initialize|{}", "SetLogLevel|3", "SetScanState|T", "SetScanState|F",
            $"ConnectToDevice|id|{Base64("sendStrategy=HardAck;autoConnect=false;")}",
            $"ConnectToDevice|id|{Base64("autoConnect=false;")}",
            "DisconnectFromDevice|id", "SetNoAckParameters|id|20|1", "SetNoAckParameters|id|1|5000", "GetWriteMTUSize|id|S|C",
            "SendPacket|id|S|C|BAACAQ==|101|3|-1", "SendPacketNotifyOnDataTransmitted|id|S|C||7|T", "RequestMtuSize|id|185",
        ], channel.Sent);
    }

    [Fact]
    public void The_scan_filter_names_all_services_without_a_blank()
    {
        var filter = new BleSettings.Filtering { GattServices = GattService.AllServices }.ToString();
        Assert.Equal(707, filter.Length);
        Assert.StartsWith(
            $$"""{"GattServices":[{"Uuid":"{{Service}}","Characteristics":""" +
            """[{"Uuid":"00001624-1212-efde-1623-785feabcd123","NotifyValue":"True"}]},""", filter);
        Assert.Contains("""{"Uuid":"F000FFC3-0451-4000-B000-000000000000","NotifyValue":"False"}""", filter);
        Assert.Equal("""{"GattServices":[]}""", new BleSettings.Filtering().ToString());
    }

    [Theory]
    [InlineData("ScanStateChanged|Scanning", "AdapterScanState: Scanning")]
    [InlineData("ScanStateChanged|2", "AdapterScanState: Scanning")]
    [InlineData("DeviceStateChanged|A|Visible|UGVsdG8=|00001623-1212-EFDE-1623-785FEABCD123|-60|AEMP",
        $"DeviceID: A, DeviceVisibilityState: Visible, DeviceName: Pelto, ServiceGuid: {Service}, Rssi: -60, ManufaturerData: 00-43-0F")]
    [InlineData("DeviceStateChanged|A|0|%||0|%",
        "DeviceID: A, DeviceVisibilityState: Invisible, DeviceName: , ServiceGuid: , Rssi: 0, ManufaturerData: null")]
    [InlineData("DeviceStateChanged|A|0||nonsense|0|",
        "DeviceID: A, DeviceVisibilityState: Invisible, DeviceName: , ServiceGuid: , Rssi: 0, ManufaturerData: ")]
    [InlineData("DeviceDisappeared|A", "DeviceID: A")]
    [InlineData("DeviceConnectionStateChanged|A|Disconnected|bG9zdA==",
        "DeviceID: A, DeviceConnectionState: Disconnected, ErrorMessage: lost")]
    [InlineData("ReceivedPacket|A|AB|CD|BAACMA==", "DeviceID: A, Service: ab, GattCharacteristic: cd, Data: 04-00-02-30")]
    [InlineData("PacketSent|A|AB|CD", "DeviceID: A, ServiceInterface: ab, GattCharacteristic: cd, SequenceNumber: 0")]
    [InlineData("PacketTransmitted|A|ab|cd|9", "DeviceID: A, ServiceInterface: ab, GattCharacteristic: cd, SequenceNumber: 9")]
    [InlineData("PacketDropped|A|ab|cd|12", "DeviceID: A, Service: ab, GattCharacteristic: cd, PacketID: 12")]
    [InlineData("WriteMTUSize|A|ab|cd|182", "DeviceID: A, Service: ab, GattCharacteristic: cd, WriteMTUSize: 182")]
    [InlineData("MtuSizeChanged|A|185", "DeviceID: A, MtuSize: 185")]
    [InlineData("Log|aGk=|V0FSTg==", "hi WARN")]
    [InlineData("Log|aGk=|dHJhY2U=", "hi DEBUG")]
    [InlineData("Error|%", "Message: ")]
    [InlineData("Hello|x", "Message: Unhandled message-from-native: <Hello|x>")]
    public void Events_are_read(string text, string expected) => Assert.Equal([expected], Interpret(text));

    [Theory]
    [InlineData("ScanStateChanged|scanning")]
    [InlineData("ScanStateChanged|17")]
    [InlineData("ScanStateChanged")]
    [InlineData("PacketSent|A|ab|cd|1")]
    [InlineData("ReceivedPacket|A|ab|cd|no base64!")]
    [InlineData("PacketDropped|A|ab|cd|99999999999")]
    [InlineData("DeviceStateChanged|A|Visible|%|%|near|%")]
    public void Malformed_events_are_logged_and_dropped(string text)
    {
        using var log = new HeardLog();
        Assert.Empty(Interpret(text));
        Assert.Equal([$"ERROR Interpreting failed for the N2P message <{text}>"], log.Lines);
    }

    private static string Base64(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    private static List<string> Interpret(string text)
    {
        var raised = new List<string>();
        var hub = new NativeToPlovo();
        hub.Error += Add;
        hub.Log += (message, level) => raised.Add($"{message} {level}");
        hub.AdapterScanStateChanged += Add;
        hub.DeviceDisappeared += Add;
        hub.DeviceStateChanged += Add;
        hub.DeviceConnectionStateChanged += Add;
        hub.PacketSent += Add;
        hub.PacketReceived += Add;
        hub.PacketTransmitted += Add;
        hub.PacketDropped += Add;
        hub.WriteMTUSize += Add;
        hub.MTUSizeChanged += Add;
        new NativeMessageInterpreter(hub).HandleMessage(text);
        return raised;

        void Add(object happened) => raised.Add(happened.ToString()!);
    }
}
