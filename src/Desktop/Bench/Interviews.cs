using DeviceSdk.Devices;
using DeviceSdk.Messages;
using FigureSimulator;
using FigureSimulator.Radio;

namespace Desktop.Bench;

/// <summary>Counts what the app asks each device after connecting, and the answers, as they pass through the air.</summary>
internal sealed class Interviews(ToyBox box)
{
    private readonly Dictionary<string, Interview> all = [];

    public Interview With(IZEKODevice device) => With(device.DeviceID);
    public void Listen() => box.TextPassed += Read;
    public void Ignore() => box.TextPassed -= Read;

    private Interview With(string id)
    {
        if (!all.TryGetValue(id, out var interview)) all[id] = interview = new();
        return interview;
    }

    private void Read(ModuleText text)
    {
        var parts = text.Text.Split('|');
        if (parts[0] == "ConnectToDevice") With(parts[1]).Begin();
        if (parts[0] is "SendPacket" or "ReceivedPacket") With(parts[1]).Take(Convert.FromBase64String(parts[4]));
    }
}

internal sealed class Interview
{
    public int Asked { get; private set; }
    public int Answered { get; private set; }

    /// <summary>The questions about ports and their modes.</summary>
    public int AskedAboutModes { get; private set; }

    public void Begin() => Asked = Answered = AskedAboutModes = 0;

    public void Take(byte[] packet)
    {
        if (packet.Length < 5) return;
        switch ((ZekoMessageType)packet[2], packet[4])
        {
            case (ZekoMessageType.PORT_INFORMATION_REQUEST or ZekoMessageType.PORT_MODE_INFORMATION_REQUEST, _):
                AskedAboutModes++;
                Asked++;
                break;
            case (ZekoMessageType.PROPERTY, (byte)HubPropertyOperation.REQUEST_UPDATE)
                or (ZekoMessageType.ALERT, (byte)HubAlertOperation.REQUEST_UPDATE):
                Asked++;
                break;
            case (ZekoMessageType.PORT_INFORMATION or ZekoMessageType.PORT_MODE_INFORMATION, _)
                or (ZekoMessageType.PROPERTY, (byte)HubPropertyOperation.UPDATE) or (ZekoMessageType.ALERT, (byte)HubAlertOperation.UPDATE):
                Answered = Math.Min(Answered + 1, Asked); // some come unasked
                break;
        }
    }
}
