using System.Buffers.Binary;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Hubs;

namespace FigureSimulator.Figures;

/// <summary>
/// A figure's friendship service. Friends carry the same code; two that look for each other find each other by it.
/// </summary>
internal sealed class Friendship : Port
{
    public const short NoCode = -1;

    private const short Linked = 1, Parted = 2, Seek = 3, Hello = 5, RelaySeek = 8, GetCode = 9, SetCode = 10, CodeIs = 11;
    private const short App = 254;
    private const double SecondsOfSeeking = 20;

    private double seeksUntil = double.NegativeInfinity;

    public Friendship(byte id) : base(id, IOType.ZEIOTypeMOSKFriendship,
        new PortMode("EVENTS", 2, ModeInformationValueFormatType.TYPE_16BIT)
        {
            IsOutput = true,
            TellsEvents = true,
            Raw = (-32768, 32767),
            SI = (-32768, 32767),
        })
    { }

    public short Code { get; private set; } = NoCode;

    /// <summary>Whether the app gave the code. The app then counts as the first friend.</summary>
    public bool IsCodeOfApp { get; private set; }

    /// <summary>Whether the figure has met another one with this code.</summary>
    private bool hasMet;

    /// <summary>Whether another figure is its friend, near or not; the app alone is none.</summary>
    public bool HasFriend => Code != NoCode && (!IsCodeOfApp || hasMet);

    /// <summary>The friend that is near; null while the figure is alone.</summary>
    private DeviceType? company;

    public bool IsSeeking => Clock.Now < seeksUntil;

    /// <summary>Raised when the app wants the figure's friends to look for it, too.</summary>
    public event Action? RelaysSeek;
    public event Action? CodeChanged;

    public void Take(short code, bool ofApp = false)
    {
        hasMet &= code == Code;
        (Code, IsCodeOfApp) = (code, ofApp);
        Tell(CodeIs, code);
        CodeChanged?.Invoke();
    }

    /// <summary>Takes the code from an earlier run, at whose end lonely codes were forgotten.</summary>
    public void Restore(short code, bool ofApp)
    {
        Take(code, ofApp);
        hasMet = true;
    }

    public void StartSeeking() => seeksUntil = Clock.Now + SecondsOfSeeking;

    public void Meet(DeviceType friend)
    {
        seeksUntil = double.NegativeInfinity;
        hasMet = true;
        company = friend;
        Tell(Linked, NumberOf(friend));
    }

    /// <summary>Tells when a friend that the figure has met goes, or comes back.</summary>
    /// <param name="friend">The one that is near; null if none is.</param>
    public void Follow(DeviceType? friend)
    {
        if (friend == company) return;
        if (hasMet && (friend ?? company) is { } other) Tell(friend is null ? Parted : Linked, NumberOf(other));
        company = friend;
    }

    /// <summary>A code that the app gave ends with the connection, unless the figure has met another one that has it.</summary>
    public void ForgetLonelyCode(bool isShared)
    {
        if (!IsCodeOfApp || isShared && hasMet) return;
        (Code, IsCodeOfApp) = (NoCode, false);
        CodeChanged?.Invoke();
    }

    protected override void Write(int mode, byte[] data)
    {
        if (data.Length != 4) return;
        var value = BinaryPrimitives.ReadInt16LittleEndian(data.AsSpan(2));
        switch (BinaryPrimitives.ReadInt16LittleEndian(data))
        {
            case Hello: Tell(Linked, value == 0 ? App : value); break;
            case GetCode: Tell(CodeIs, Code); break;
            case SetCode: Take(value, ofApp: true); break;
            case Seek: StartSeeking(); break;
            case RelaySeek: RelaysSeek?.Invoke(); break;
        }
    }

    private static short NumberOf(DeviceType friend) => (short)((int)friend.DeviceSystemType << 5 | friend.SystemDeviceNumber);
    private void Tell(short what, short value) => SetValue(0, what, value);
}
