using System.Globalization;
using System.Text;
using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using Engine.Time;
using Newtonsoft.Json.Linq;
using Tmds.DBus.Protocol;

namespace Radio;

/// <summary>
/// Gives the app this machine's Bluetooth radio through its native interface. Devices are identified by their paths in the
/// system's Bluetooth service, which begin with a slash as no other module's identifiers do.
/// </summary>
public sealed class SystemRadio : ITRILNative, IDisposable
{
    private const double SecondsBetweenLooks = 1, InvisibleAfter = 10;

    private readonly Action<string> tell;
    private readonly BluetoothService service;
    private readonly Dictionary<string, Peer> peers = [];

    /// <summary>Identifiers by path: of GATT services, and of characteristics together with their service's.</summary>
    private readonly Dictionary<string, string> gattServices = [];
    private readonly Dictionary<string, (string Service, string Uuid)> characteristics = [];
    private readonly HashSet<string> wantedServices = [], notifying = [];
    private readonly IDisposable eachFrame;
    private string? adapter;
    private AdapterScanState? state; // null before the app has initialized the module
    private double lastLook;

    /// <param name="tell">Receives the texts for the app.</param>
    /// <param name="busAddress">The address of another bus than the machine's own.</param>
    public SystemRadio(Action<string> tell, string? busAddress = null)
    {
        this.tell = tell;
        service = new(busAddress ?? DBusAddress.System ?? "");
        service.Added += OnAdded;
        service.Changed += OnChanged;
        service.Removed += OnRemoved;
        service.Gone += OnServiceGone;
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
    }

    public event Action? StatusChanged;

    /// <summary>The state of the radio as the user should know it.</summary>
    public RadioStatus Status
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            StatusChanged?.Invoke();
        }
    }

    public static bool Owns(string deviceId) => deviceId.StartsWith('/');

    public void handleMessageFromPlovo(string message) => Loop.Post(() =>
    {
        try { Handle(message.Split('|')); }
        catch (Exception error) when (error is FormatException or IndexOutOfRangeException or OverflowException or ArgumentException)
        {
            tell(ModuleEvents.Log($"Not understood: {message} ({error.Message})", "warn"));
        }
    });

    /// <summary>False if the machine does not allow it, or a hardware switch has turned Bluetooth off.</summary>
    public async Task<bool> SwitchOn()
    {
        if (adapter is null) return false;
        try { await service.Set(adapter, BluetoothService.Adapter, "Powered", true); }
        catch (DBusExceptionBase error)
        {
            tell(ModuleEvents.Log($"Bluetooth could not be switched on: {error.Message}", "warn"));
            return false;
        }
        return true;
    }

    /// <summary>Ends all links and reports all devices anew when they are next heard.</summary>
    public void ForgetAll(string reason)
    {
        foreach (var peer in peers.Values.ToArray()) peer.Forget(reason);
    }

    public void Dispose()
    {
        eachFrame.Dispose();
        service.Dispose();
    }

    private void Handle(string[] command)
    {
        switch (command[0])
        {
            case "Initialize": Initialize(command[1]).Unawaited(); break;
            case "SetScanState": SetScanState(command[1] == "T").Unawaited(); break;
            case "SetLogLevel": break; // it has little to say at any level
            default:
                if (peers.GetValueOrDefault(command[1]) is { IsKnown: true } peer) HandleFor(peer, command);
                else
                {
                    tell(ModuleEvents.Error($"{command[0]}: there is no device {command[1]}"));
                    if (command[0] == "SendPacket" && command[7] != "-1")
                        tell(ModuleEvents.Dropped(command[1], command[2], command[3], Int(command[7])));
                }
                break;
        }
    }

    private void HandleFor(Peer peer, string[] command)
    {
        switch (command[0])
        {
            case "ConnectToDevice": peer.Connect(Encoding.UTF8.GetString(Convert.FromBase64String(command[2])), notifying); break;
            case "DisconnectFromDevice": peer.Disconnect(null); break;
            case "SendPacket": peer.Send(ReadPacket(command, Int(command[7]), null)); break;
            case "SendPacketNotifyOnDataTransmitted": peer.Send(ReadPacket(command, -1, Int(command[5]))); break;
            case "SetNoAckParameters": peer.SetWindow(Int(command[2]), Int(command[3]) / 1000.0); break;
            case "GetWriteMTUSize": tell(ModuleEvents.WriteMtu(peer.Path, command[2], command[3], peer.Mtu - Peer.WriteHeader)); break;
            case "RequestMtuSize": tell(ModuleEvents.Mtu(peer.Path, peer.Mtu)); break; // the radios have settled it between themselves
            default: throw new FormatException("unknown command");
        }
    }

    private static Packet ReadPacket(string[] command, int id, int? sequenceNumber) =>
        new(command[2].ToLowerInvariant(), command[3].ToLowerInvariant(), Convert.FromBase64String(command[4]), id, sequenceNumber);

    private static int Int(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    private async Task Initialize(string filter)
    {
        foreach (var wanted in JObject.Parse(filter)["GattServices"] ?? new JArray())
        {
            wantedServices.Add(Uuid(wanted));
            foreach (var characteristic in wanted["Characteristics"] ?? new JArray())
                if ((string?)characteristic["NotifyValue"] == "True") notifying.Add(Uuid(characteristic));
        }
        Report(AdapterScanState.BluetoothUnavailable);
        try { await service.Open(); }
        catch (DBusExceptionBase error)
        {
            // A machine without such a bus has no radio either.
            Status = error is DBusErrorReplyException { ErrorName: "org.freedesktop.DBus.Error.AccessDenied" }
                ? RadioStatus.Refused
                : RadioStatus.Absent;
            tell(ModuleEvents.Log($"There is no Bluetooth service: {error.Message}", "info"));
        }

        static string Uuid(JToken of) => ((string?)of["Uuid"] ?? throw new FormatException("no Uuid")).ToLowerInvariant();
    }

    private async Task SetScanState(bool on)
    {
        if (adapter is null) return;
        try
        {
            if (on && state == AdapterScanState.NotScanning)
            {
                Report(AdapterScanState.TurningOnScanning);
                await service.Call(adapter, BluetoothService.Adapter, "SetDiscoveryFilter", new()
                {
                    ["Transport"] = "le", ["DuplicateData"] = true, ["UUIDs"] = VariantValue.Array(wantedServices.ToArray()),
                });
                await service.Call(adapter, BluetoothService.Adapter, "StartDiscovery");
                if (state == AdapterScanState.TurningOnScanning) Report(AdapterScanState.Scanning);
            }
            else if (!on && state is AdapterScanState.Scanning or AdapterScanState.TurningOnScanning)
            {
                Report(AdapterScanState.NotScanning);
                await service.Call(adapter, BluetoothService.Adapter, "StopDiscovery");
            }
        }
        catch (DBusExceptionBase error)
        {
            if (state == AdapterScanState.TurningOnScanning) Report(AdapterScanState.NotScanning);
            if (error is DBusErrorReplyException { ErrorName: "org.freedesktop.DBus.Error.AccessDenied" }) Status = RadioStatus.Refused;
            tell(ModuleEvents.Error($"Scanning: {error.Message}"));
        }
    }

    private void OnAdded(string path, string face, Dictionary<string, VariantValue> now)
    {
        switch (face)
        {
            case BluetoothService.Adapter when adapter is null || adapter == path:
                adapter = path;
                SetPower(now.TryGetValue("Powered", out var powered) && powered.GetBool());
                break;
            case BluetoothService.Device:
                if (!peers.TryGetValue(path, out var peer))
                {
                    peers[path] = peer = new(path, service, tell);
                    peer.LinkChanged += () => TellState(peer);
                }
                peer.Take(now, []);
                TellState(peer);
                break;
            case BluetoothService.GattService: gattServices[path] = now["UUID"].GetString().ToLowerInvariant(); break;
            case BluetoothService.Characteristic:
                var (of, uuid) = (now["Service"].GetObjectPathAsString(), now["UUID"].GetString().ToLowerInvariant());
                if (!gattServices.TryGetValue(of, out var name) || OwnerOf(path) is not { } owner) break;
                characteristics[path] = (name, uuid);
                owner.Add(path, name, uuid, (now.ContainsKey("NotifyAcquired"), now.ContainsKey("WriteAcquired")));
                TakeMtu(owner, now);
                break;
        }
    }

    private void OnChanged(string path, string face, Dictionary<string, VariantValue> now, string[] unknown)
    {
        if (face == BluetoothService.Adapter && path == adapter && now.TryGetValue("Powered", out var powered)) SetPower(powered.GetBool());
        if (face == BluetoothService.Device && peers.TryGetValue(path, out var peer))
        {
            var before = peer.ServiceAmong(wantedServices);
            peer.Take(now, unknown);
            if (before is not null && before != peer.ServiceAmong(wantedServices)) peer.Forget("The device has restarted as another one.");
            TellState(peer);
        }
        if (face != BluetoothService.Characteristic || !characteristics.TryGetValue(path, out var known) || OwnerOf(path) is not { } owner)
            return;
        TakeMtu(owner, now);
        if (now.TryGetValue("Value", out var value)) owner.Receive(known.Service, known.Uuid, value.GetArray<byte>());
    }

    private void OnRemoved(string path, string face)
    {
        if (face == BluetoothService.Adapter && path == adapter) OnServiceGone();
        if (face == BluetoothService.Device && peers.Remove(path, out var peer)) peer.Forget("The device has gone.");
        if (face == BluetoothService.GattService) gattServices.Remove(path);
        if (face == BluetoothService.Characteristic) characteristics.Remove(path);
    }

    private void OnServiceGone()
    {
        ForgetAll("The Bluetooth service has gone.");
        peers.Clear();
        characteristics.Clear();
        gattServices.Clear();
        (adapter, Status) = (null, RadioStatus.Absent);
        Report(AdapterScanState.BluetoothUnavailable);
    }

    private void SetPower(bool on)
    {
        Status = on ? RadioStatus.On : RadioStatus.Off;
        if (on && state is AdapterScanState.BluetoothDisabled or AdapterScanState.BluetoothUnavailable)
            Report(AdapterScanState.NotScanning);
        if (on) return;
        Report(AdapterScanState.BluetoothDisabled);
        ForgetAll("Bluetooth was switched off.");
    }

    private Peer? OwnerOf(string path)
    {
        foreach (var (device, peer) in peers)
            if (path.StartsWith(device, StringComparison.Ordinal) && path.Length > device.Length && path[device.Length] == '/') return peer;
        return null;
    }

    private static void TakeMtu(Peer owner, Dictionary<string, VariantValue> now)
    {
        if (now.TryGetValue("MTU", out var mtu)) owner.SetMtu(mtu.GetUInt16());
    }

    private void EachFrame()
    {
        if (state != AdapterScanState.Scanning || Clock.Now - lastLook < SecondsBetweenLooks) return;
        lastLook = Clock.Now;
        foreach (var peer in peers.Values) TellState(peer);
    }

    /// <summary>Reports a device to the app once it is in range, and from then on until the service forgets it.</summary>
    private void TellState(Peer peer)
    {
        if (peer.ServiceAmong(wantedServices) is not { } offered) return;
        var isVisible = peer.HasSignal && peer.Connection != DeviceConnectionState.Connected && Clock.Now - peer.LastHeard < InvisibleAfter;
        if (isVisible || peer.IsKnown) peer.TellState(offered, isVisible);
    }

    private void Report(AdapterScanState now)
    {
        if (state == now) return;
        state = now;
        tell(ModuleEvents.ScanState(now));
    }
}
