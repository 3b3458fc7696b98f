using System.Buffers.Binary;
using System.Globalization;
using DeviceSdk.Devices;
using DeviceSdk.Services;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Toys;

/// <summary>
/// Access to a figure's friendship service. Friends have the same friendship code; the app takes part as a third member. A
/// new instance is needed for each attempt to connect the services, because repeated events are ignored.
/// </summary>
public sealed class FriendshipServiceAccess : IZEKOMOSKFriendshipDelegate
{
    public const short NoFriendshipCode = -1;

    private const double DefaultTimeoutDuration = 5;
    private const int Interval = 1;
    private const short FsInvalidEventValue = -1;

    private readonly IMoskLogger logger = new MoskLogger<FriendshipServiceAccess>();
    private ZEKOMOSKFriendship? friendshipService;
    private FriendshipEvent lastFriendshipEvent = FriendshipEvent.FsInvalidEvent;
    private short lastFriendshipEventValue = FsInvalidEventValue;

    public enum FriendshipEvent : short
    {
        FsInvalidEvent = -1,

        /// <summary>The figure is connected to a member of its friendship.</summary>
        FriendshipDeviceConnected = 1,
        FsDeviceDisconnected = 2,
        FsStartAdvertiseAndScanCmd = 3,
        FsDiscoveryProcessDone = 4,
        FsDiscoveryHelloCmd = 5,
        FsInvalidVersionsCmd = 6,
        FsResetIdleTimerCmd = 7,
        FsRelayStartAdvertiseAndScanCmd = 8,
        FsGetCodeCmd = 9,
        FsSetCodeCmd = 10,
        FsCodeUpdate = 11,
    }

    /// <summary>The members of a friendship. Other kinds of figures have numbers that are not listed here.</summary>
    public enum FriendshipSystemType : short { Pelto = 67, Varno = 68, App = 254 }

    public event Action<FriendshipSystemType>? OnFigureFriendConnected;
    public event Action<short>? OnFriendshipCodeUpdated;

    public static string FormatFriendshipCode(short code) => string.Create(CultureInfo.InvariantCulture, $"0x{(ushort)code:X4}");

    /// <summary>Returns the code that a figure advertises before it is connected.</summary>
    public static short GetFriendshipCodeFromManufacturerData(ZEKOManufacturerData? data) =>
        data is null or { LastNetwork: 0 or 255 } ? NoFriendshipCode : (short)(data.Status << 8 | data.LastNetwork);

    public Promise<FriendshipServiceAccess> TryActivate(IZEKODevice device)
    {
        if (FindService(device) is not { } service)
            return Promise<FriendshipServiceAccess>.Rejected(new ArgumentNullException(null, "Friendship service missing"));
        friendshipService = service;
        service.RegisterDelegate(this);
        service.UpdateInputFormat(new(service.ConnectInfo.PortID, service.ioType, (int)ZEKOMOSKFriendshipMode.EVENTS, Interval,
            ZEKOInputFormat.InputFormatUnit.ZEInputFormatUnitRaw, NotificationsEnabled: true));
        return Promise<FriendshipServiceAccess>.Resolved(this);
    }

    public void Deactivate()
    {
        logger.Info("Friendship service deactivated");
        if (friendshipService is not { } service) return;
        friendshipService = null;
        service.UnregisterDelegate(this);
        service.UpdateInputFormat(service.DefaultInputFormat);
    }

    /// <summary>
    /// Introduces the app to the figure. Resolves when the figure is connected to a member for which
    /// <paramref name="isMeant"/> returns true.
    /// </summary>
    public Promise RequestFigureFriendshipStatus(Predicate<FriendshipSystemType> isMeant)
    {
        var linked = new Promise();
        OnFigureFriendConnected += Listen;
        RequestHandshakeEvent();
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, linked.Reject, "Never received friendship code");
        return linked.Finally(() => OnFigureFriendConnected -= Listen);

        void Listen(FriendshipSystemType party)
        {
            if (isMeant(party)) linked.Resolve();
        }
    }

    public Promise<short> RequestFriendshipCode()
    {
        var answer = new Promise<short>();
        OnFriendshipCodeUpdated += answer.Resolve;
        Send("Request friendship code", FriendshipEvent.FsGetCodeCmd);
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, answer.Reject, "Never received friendship code");
        return answer.Finally(() => OnFriendshipCodeUpdated -= answer.Resolve);
    }

    /// <summary>Resolves when the figure reports the requested code.</summary>
    public Promise SetFriendshipCode(short requestedCode)
    {
        var taken = new Promise();
        OnFriendshipCodeUpdated += Compare;
        Send($"Send new friendship code {FormatFriendshipCode(requestedCode)}", FriendshipEvent.FsSetCodeCmd, requestedCode);
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, taken.Reject, "Never received confirmation on friendship code update");
        return taken.Finally(() => OnFriendshipCodeUpdated -= Compare);

        void Compare(short code)
        {
            if (code == requestedCode) taken.Resolve();
            else taken.Reject(new ArgumentException($"Figure code {code} does not match requested code {requestedCode}"));
        }
    }

    public void RequestHandshakeEvent() => Send("Request handshake", FriendshipEvent.FsDiscoveryHelloCmd, (short)FriendshipSystemType.App);

    /// <summary>Whom the figure meets now is news, even if it is of the same kind as the last friend.</summary>
    public void Advertise()
    {
        lastFriendshipEvent = FriendshipEvent.FsInvalidEvent;
        Send("Request figure to advertise", FriendshipEvent.FsStartAdvertiseAndScanCmd);
    }

    public void RelayAdvertise() => Send("Request figure to relay advertise command", FriendshipEvent.FsRelayStartAdvertiseAndScanCmd);

    void IZEKOMOSKFriendshipDelegate.DidUpdateEvents(ZEKOMOSKFriendship friendship, ZEKOValue? oldEvents, ZEKOValue newEvents)
    {
        logger.Debug($"Events updated. Old: {Hex(oldEvents)} New: {Hex(newEvents)}");
        var (happened, value) = Read(newEvents.RawData.Span);
        if ((happened, value) == (lastFriendshipEvent, lastFriendshipEventValue)) return;
        (lastFriendshipEvent, lastFriendshipEventValue) = (happened, value);
        switch (happened)
        {
            case FriendshipEvent.FsCodeUpdate:
                logger.Info($"Received value: {happened} - {value}");
                OnFriendshipCodeUpdated?.Invoke(value);
                break;
            case FriendshipEvent.FriendshipDeviceConnected:
                logger.Info($"Received value: {happened} - {(FriendshipSystemType)value}");
                OnFigureFriendConnected?.Invoke((FriendshipSystemType)value);
                break;
        }
    }

    private static string Hex(ZEKOValue? value) => value is null ? "" : Convert.ToHexString(value.RawData.Span);

    private (FriendshipEvent Happened, short Value) Read(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length >= 4)
            return ((FriendshipEvent)BinaryPrimitives.ReadInt16LittleEndian(bytes), BinaryPrimitives.ReadInt16LittleEndian(bytes[2..]));
        logger.Error($"EXCEPTION triggered: Failed to read events information: {Convert.ToHexString(bytes)}");
        return (FriendshipEvent.FsInvalidEvent, FsInvalidEventValue);
    }

    private ZEKOMOSKFriendship? FindService(IZEKODevice device)
    {
        if (!DeviceTypeGroup.MOSK.Contains(device.DeviceType))
        {
            logger.Warning($"Zeko device: {device.DeviceID} is not a MOSK device");
            return null;
        }
        if (device.Services.OfType<ZEKOMOSKFriendship>().FirstOrDefault() is { } service) return service;
        logger.Warning($"Unable to find friendship service for device: {device.DeviceID}");
        return null;
    }

    private void Send(string remark, FriendshipEvent command, short value = 0)
    {
        logger.Info(remark);
        friendshipService?.SendCommand(new ZEKOMOSKFriendship.SetEventsCommand { Event1Code = (short)command, Event2Code = value });
    }
}
