using DeviceSdk.BootloaderMessages;
using DeviceSdk.FirmwareUpgrade;
using Engine.Time;
using FigureSimulator.Toys;

namespace FigureSimulator.Hubs;

/// <summary>
/// The flash loader of a hub that waits for new firmware. It erases, programs and counts, and only starts complete firmware.
/// </summary>
internal sealed class FlashLoader(Hub hub) : RadioService(hub, V3BootloaderDevice.V3_BOOTLOADER_SERVICE)
{
    private const uint FirstAddress = 0x8000, LastAddress = 0x3FFFF;
    private const double EraseSeconds = 0.5;
    private const byte Refused = 1, EmptyChecksum = 0xFF;

    /// <summary>Null while the hub still has the firmware that it came with.</summary>
    private byte[]? memory;
    private uint announced, received;
    private byte checksum;
    private int heard;
    private bool hasStarted;
    private double begun;

    public bool IsWriting => Trouble.BytesPerSecond > 0 && received > (Clock.Now - begun) * Trouble.BytesPerSecond;

    private Trouble Trouble => hub.Trouble;

    protected internal override void LinkDown() => announced = 0;

    protected internal override void Receive(string characteristic, byte[] data)
    {
        switch (DownstreamMessage.parse(data))
        {
            case GetInfoReq: Send(new GetInfoResp(new(1, 0, 0, 0), FirstAddress, LastAddress, hub.TypeByte)); break;
            case EraseFlashReq: hub.InThisLink(EraseSeconds + Trouble.SecondsLate(), Erase); break;
            case InitiateLoaderReq request: Initiate(request.byteCount); break;
            case ProgramFlashData chunk: Program(chunk); break;
            case GetChecksumReq: Send(new GetChecksumResp(checksum)); break;
            case GetFlashStateReq: Send(new GetFlashStateResp(0)); break;
            case StartAppReq: Start(); break;
            case DeviceSdk.BootloaderMessages.Disconnect:
                Start(); // so that it runs its firmware when it is switched on again
                hub.Vanish();
                break;
        }
    }

    private void Erase()
    {
        if (Trouble.Refuses == Refusal.Beforehand)
        {
            Send(new EraseFlashResp(Refused));
            return;
        }
        hasStarted = false;
        memory = new byte[LastAddress - FirstAddress + 1];
        Array.Fill(memory, (byte)0xFF);
        Send(new EraseFlashResp(0));
    }

    private void Initiate(uint byteCount)
    {
        var isPossible = memory is not null && byteCount > 0 && byteCount <= memory.Length && Trouble.Refuses != Refusal.AtStart;
        announced = isPossible ? byteCount : 0;
        received = 0;
        begun = Clock.Now;
        checksum = EmptyChecksum;
        heard = 0;
        hasStarted = false;
        Send(new InitiateLoaderResp(isPossible ? 0u : Refused));
    }

    private void Program(ProgramFlashData chunk)
    {
        if (received >= announced || Trouble.Happens(Trouble.LosesPackets)) return;
        heard++;
        if (Trouble.LosesPowerAt == heard) hub.Vanish();
        else if (Trouble.LosesLinkAt == heard) hub.HangUp();
        if (announced == 0) return;

        var place = (long)chunk.address - FirstAddress;
        if (place < 0 || place + chunk.payload.Length > memory!.Length) return;
        chunk.payload.CopyTo(memory, place);
        if (Trouble.RemembersWronglyAt == heard) memory[place] ^= 0x10;
        for (var i = 0; i < chunk.payload.Length; i++) checksum ^= memory[place + i];
        received += (uint)chunk.payload.Length;
        if (Trouble.Refuses == Refusal.Afterwards && received == announced) checksum ^= 0x10;
        if (received >= announced) hub.InThisLink(Trouble.SecondsLate(), () => Send(new ProgramFlashDone(checksum, received)));
    }

    private void Start()
    {
        if (memory is null || hasStarted) hub.StartFirmware();
        else if (HubFirmware.VersionOf(memory) is { } version)
        {
            hasStarted = true;
            hub.StartFirmware(version, memory);
        }
        else hub.StayInFlashLoader();
    }

    private void Send(UpstreamMessage message) => Notify(V3BootloaderDevice.V3_BOOTLOADER_CHARACTERISTIC, message.unparse());
}
