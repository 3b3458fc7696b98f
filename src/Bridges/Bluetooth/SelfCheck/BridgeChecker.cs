/*
 * Commands enter through the IPlovoToNative methods, are checked and go on to realP2N; events come
 * from realN2P, run through the Check methods and then reach the bridge through Hub. The two
 * directions meet in pendingExpectations: a command adds what must follow, and an event removes
 * what it fulfils. The event side alone keeps adapterState and knownDevices. A broken rule is only
 * reported; it stops neither the command nor the event. The collections have no locks: events are
 * raised on the main thread, so commands must be given there too.
 */
using Bridges.Bluetooth.TextProtocol;
using Foundation.Logging;

namespace Bridges.Bluetooth.SelfCheck;

/// <summary>
/// Sits between the bridge and the text protocol and reports violations of the native module's rules. Every command and event is passed on
/// unchanged.
/// </summary>
internal sealed class BridgeChecker : IPlovoToNative
{
    private static readonly ILog log = LogManager.GetLogger<BridgeChecker>();

    private readonly IPlovoToNative realP2N;
    /// <summary>
    /// An entry stays until an event meets it, even after its timeout has been reported.
    /// </summary>
    private readonly List<Expectation> pendingExpectations = [];
    /// <summary>
    /// Keyed by device ID. CheckDeviceState adds a device and CheckDisappeared removes it; the
    /// other checks only look it up.
    /// </summary>
    private readonly Dictionary<string, DeviceState> knownDevices = [];
    /// <summary>
    /// Null until the first scan state arrives, which lets CheckScanState tell an initial state
    /// from a transition.
    /// </summary>
    private AdapterScanState? adapterState;
    private bool isInitialized;

    public BridgeChecker(INativeToPlovo realN2P, IPlovoToNative realP2N)
    {
        this.realP2N = realP2N;

        // The checks subscribe first, so that they see an event before the bridge does.
        realN2P.AdapterScanStateChanged += CheckScanState;
        realN2P.DeviceConnectionStateChanged += CheckConnectionState;
        realN2P.DeviceDisappeared += CheckDisappeared;
        realN2P.DeviceStateChanged += CheckDeviceState;
        realN2P.Error += CheckError;
        // PacketSent and PacketTransmitted share one argument type, so the kind has to be passed
        // along by name for the report.
        realN2P.PacketSent += packet => CheckPacket("PacketSent", packet);
        realN2P.PacketReceived += packet => CheckPacket("PacketReceived", packet);
        realN2P.PacketTransmitted += packet => CheckPacket("PacketTransmitted", packet);
        realN2P.PacketDropped += packet => CheckPacket("PacketDropped", packet);
        realN2P.MTUSizeChanged += CheckMtuSize;

        // These must stay below the checks, because handlers run in the order of subscription. Log
        // and WriteMTUSize have no check and are only passed on.
        realN2P.AdapterScanStateChanged += Hub.OnAdapterScanStateChanged;
        realN2P.DeviceConnectionStateChanged += Hub.OnDeviceConnectionStateChanged;
        realN2P.DeviceDisappeared += Hub.OnDeviceDisappeared;
        realN2P.DeviceStateChanged += Hub.OnDeviceStateChanged;
        realN2P.Error += Hub.OnError;
        realN2P.Log += Hub.OnLog;
        realN2P.PacketSent += Hub.OnPacketSent;
        realN2P.PacketReceived += Hub.OnPacketReceived;
        realN2P.PacketTransmitted += Hub.OnPacketTransmitted;
        realN2P.PacketDropped += Hub.OnPacketDropped;
        realN2P.MTUSizeChanged += Hub.OnMtuSizeChanged;
        realN2P.WriteMTUSize += Hub.OnWriteMTUSize;
    }

    /// <summary>The events that the bridge subscribes to.</summary>
    public NativeToPlovo Hub { get; } = new();

    /// <summary>
    /// While this is null, SetScanState sees no current state and adds no expectation.
    /// </summary>
    public IBleBridge? BleBridge { get; set; }

    public void Initialize(string services)
    {
        if (isInitialized) Report("'Initialize' must only be called once!");
        isInitialized = true;
        // Added before the command goes out, so that the answer finds it pending. Any scan state
        // will do, as long as it arrives within 5 seconds.
        Expect("Initialize->AdapterScanStateChanged", ev => ev is AdapterScanStateChangedEventArgs, timeout: 5);
        realP2N.Initialize(services);
    }

    public void SetScanState(bool enabled)
    {
        CheckInitialized();
        // Read before the command is passed on, since the expected change depends on the state at
        // the time of the call. Enabling while already scanning, for example, expects nothing.
        var state = BleBridge?.AdapterScanState;
        // A module without usable Bluetooth may answer with its disabled or unavailable state
        // instead. A repeated NotScanning does not meet the expectation, so it times out after 1
        // second.
        if (enabled && state == AdapterScanState.NotScanning)
            Expect("start scanning -> scanState = TurningOnScanning", ev => ev is AdapterScanStateChangedEventArgs
            {
                AdapterScanState: AdapterScanState.TurningOnScanning
                    or AdapterScanState.BluetoothDisabled or AdapterScanState.BluetoothUnavailable,
            }, timeout: 1);
        // Any state but Scanning will do, for stopping may also end in a disabled adapter.
        if (!enabled && state == AdapterScanState.Scanning)
            Expect("stop scanning -> scanState != Scanning",
                ev => ev is AdapterScanStateChangedEventArgs { AdapterScanState: not AdapterScanState.Scanning }, timeout: 5);
        realP2N.SetScanState(enabled);
    }

    /// <summary>
    /// Only the order after Initialize is checked, here and in the commands below. A device ID that
    /// is missing from knownDevices is passed on without a report.
    /// </summary>
    public void ConnectToDevice(string deviceID, SendStrategy? sendStrategy)
    {
        CheckInitialized();
        realP2N.ConnectToDevice(deviceID, sendStrategy);
    }

    public void DisconnectFromDevice(string deviceID)
    {
        CheckInitialized();
        realP2N.DisconnectFromDevice(deviceID);
    }

    public void SetNoAckParameters(string deviceID, int packetCount, int windowLengthMs)
    {
        CheckInitialized();
        realP2N.SetNoAckParameters(deviceID, packetCount, windowLengthMs);
    }

    public void GetWriteMTUSize(string deviceID, string service, string gattChar)
    {
        CheckInitialized();
        realP2N.GetWriteMTUSize(deviceID, service, gattChar);
    }

    public void SendPacket(string deviceID, string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID)
    {
        CheckInitialized();
        realP2N.SendPacket(deviceID, service, gattChar, data, group, sendFlags, packetID);
    }

    public void SendPacketNotifyOnDataTransmitted(
        string deviceID, string service, string gattChar, byte[] data, int seqNr, bool softAck)
    {
        CheckInitialized();
        realP2N.SendPacketNotifyOnDataTransmitted(deviceID, service, gattChar, data, seqNr, softAck);
    }

    public void SetLogLevel(int logLevel)
    {
        CheckInitialized();
        realP2N.SetLogLevel(logLevel);
    }

    public void RequestMtuSize(string deviceID, int mtuSize)
    {
        CheckInitialized();
        realP2N.RequestMtuSize(deviceID, mtuSize);
    }

    private static void Report(string text) => Violation.Report(log, text);

    private void CheckInitialized()
    {
        if (!isInitialized) Report("Bridge used before Initialize");
    }

    /// <summary>
    /// The timer starts in the constructor of Expectation, so the time runs from this call.
    /// </summary>
    private void Expect(string description, Func<object, bool> predicate, float timeout) =>
        pendingExpectations.Add(new Expectation(description, predicate, timeout));

    /// <summary>
    /// One event can meet several expectations, and all of them are removed. Their timers must be
    /// stopped as well, or a met expectation would still report a timeout later.
    /// </summary>
    private void UpdateExpectations(object ev) => pendingExpectations.RemoveAll(expectation =>
    {
        if (!expectation.IsMetBy(ev)) return false;
        expectation.StopTimer();
        return true;
    });

    private void CheckScanState(AdapterScanStateChangedEventArgs ev)
    {
        UpdateExpectations(ev);
        var state = ev.AdapterScanState;
        // Cannot hold for the first event, because adapterState is still null then.
        if (state == adapterState) Report($"Duplicate adapter scan state: {state}");
        // Scanning may only follow TurningOnScanning. NotScanning->Scanning is reported, and so is
        // Scanning as the very first state.
        if (state == AdapterScanState.Scanning && adapterState != AdapterScanState.TurningOnScanning)
            Report($"Invalid AdapterScanState transition: {adapterState}->{state}");
        // The "or" belongs to the pattern, so the null test covers both states. A first event of
        // Scanning therefore gives two reports, this one and the one above; a first
        // TurningOnScanning gives only this one.
        if (adapterState is null && state is AdapterScanState.TurningOnScanning or AdapterScanState.Scanning)
            Report($"Invalid initial scan state: {state}");
        // Stored even after a report, so that the next event is compared with what the module
        // really said last.
        adapterState = state;
    }

    private void CheckDeviceState(DeviceStateChangedEventArgs ev)
    {
        UpdateExpectations(ev);
        // This is the only event that may introduce a device. Packets, connection states and
        // disappearances of an ID that has not come through here are reported as unknown.
        if (!knownDevices.TryGetValue(ev.DeviceID, out var device)) knownDevices.Add(ev.DeviceID, device = new DeviceState());
        // Manufacturer data that are present count as a change, even if they are the same as before.
        if (device.Advertised is { ManufaturerData: null } && ev == device.Advertised with { DeviceID = ev.DeviceID })
            Report($"Duplicate DeviceStateChanged event on device {ev.DeviceID} containing no changes: {ev}");
        device.Advertised = ev;
    }

    private void CheckConnectionState(DeviceConnectionStateChangedEventArgs ev)
    {
        UpdateExpectations(ev);
        // The device is not added here, so further connection events of the same ID are reported
        // again until a DeviceStateChanged arrives.
        if (!knownDevices.TryGetValue(ev.DeviceID, out var device))
        {
            Report($"DeviceConnectionStateChanged of unknown device: {ev.DeviceID}");
            return;
        }
        // A repeated state is allowed if it brings an error message. A first Disconnected without
        // a message is reported, since a new device already counts as disconnected.
        if (device.ConnectionState == ev.DeviceConnectionState && ev.ErrorMessage is null)
            Report($"Duplicate connection state of device {ev.DeviceID}: {ev.DeviceConnectionState}");
        device.ConnectionState = ev.DeviceConnectionState;
    }

    private void CheckDisappeared(DeviceDisappearedEventArgs ev)
    {
        UpdateExpectations(ev);
        // The device is forgotten even if it was still connected. It needs a new
        // DeviceStateChanged to become known again, and then starts as disconnected.
        if (!knownDevices.Remove(ev.DeviceID, out var device)) Report($"Disappearance of unknown device: {ev.DeviceID}");
        else if (device.ConnectionState != DeviceConnectionState.Disconnected)
            Report($"Device with ID {ev.DeviceID} disappeared while in connection state {device.ConnectionState}");
    }

    private void CheckPacket(string kind, PacketEventArgs ev)
    {
        UpdateExpectations(ev);
        // The decoder yields an empty text, not null, for an empty UUID field: "PacketSent|a||c"
        // gives an empty Service. Data are null if the field was "%", while an empty packet
        // passes.
        if (!knownDevices.ContainsKey(ev.DeviceID)) Report($"{kind} event on unknown device: {ev.DeviceID}: {ev}");
        else if (ev.Service is "" || ev.GattCharacteristic is "" || ev is PacketReceivedEventArgs { Data: null })
            Report($"Invalid null field in {kind} event: {ev}");
    }

    private void CheckMtuSize(MtuSizeChangedEventArgs ev)
    {
        if (!knownDevices.ContainsKey(ev.DeviceID)) Report($"MtuSizeChanged event on unknown device: {ev}");
    }

    private void CheckError(ErrorEventArgs ev)
    {
        UpdateExpectations(ev);
        // Null stands for a "%" field in the module's text.
        if (ev.Message is null) Report($"Invalid null field in Error event: {ev}");
    }

    private sealed class DeviceState
    {
        /// <summary>
        /// Starts as Disconnected, the member with the value 0.
        /// </summary>
        public DeviceConnectionState ConnectionState;

        /// <summary>What the device last advertised; at first an invisible device without any data.</summary>
        public DeviceStateChangedEventArgs Advertised = new("", DeviceVisibilityState.Invisible, null, null, 0, null);
    }
}
