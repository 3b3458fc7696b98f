using DeviceSdk.BootloaderMessages;
using FigureSimulator.Radio;

namespace FigureSimulator.Hubs;

/// <summary>What is left of a hub that waits for new firmware: it tells who it is, and can start the old firmware again.</summary>
internal sealed class FlashLoader(Hub hub) : RadioService(hub, "00001625-1212-efde-1623-785feabcd123")
{
    private const string Characteristic = "00001626-1212-efde-1623-785feabcd123";
    private const uint FirstAddress = 0x8000, LastAddress = 0x3FFFF;

    protected internal override void Receive(string characteristic, byte[] data)
    {
        switch (DownstreamMessage.parse(data))
        {
            case GetInfoReq: Send(new GetInfoResp(new(1, 0, 0, 0), FirstAddress, LastAddress, hub.TypeByte)); break;
            case StartAppReq: hub.StartFirmware(); break;
            case DeviceSdk.BootloaderMessages.Disconnect: hub.HangUp(); break;
        }
    }

    private void Send(UpstreamMessage message) => Notify(Characteristic, message.unparse());
}
