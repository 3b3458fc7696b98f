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
    private const double SecondsBetweenLooks = 1;

    /// <summary>In seconds. Many adapters report a device that stands still only every 15 seconds.</summary>
    private const double InvisibleAfter = 18;

    private readonly Action<string> tell;
    private readonly BluetoothService service;
    private readonly Dictionary<string, Peer> peers = [];

    /// <summary>The identifiers of GATT services, by path.</summary>
    private readonly Dictionary<string, string> gattServices = [];
    private readonly Dictionary<string, (Peer Owner, Port Port)> ports = [];

    /// <summary>All adapters by path, and whether each is switched on.</summary>
    private readonly OrderedDictionary<string, bool> adapters = [];
    private readonly HashSet<string> wantedServices = [], notifying = [];
    private readonly IDisposable eachFrame;
    private string? adapter; // the one in use
    private Search? search; // while that is switched on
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
        service.Listed += EndForeignLinks;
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
        search?.Dispose();
        if (peers.Values.Any(static peer => peer.Connection != DeviceConnectionState.Disconnected))
        {
            // The service would keep the links after the program's end.
            foreach (var peer in peers.Values) peer.Disconnect(null);
            service.Flush();
        }
        service.Dispose();
    }

    private void Handle(string[] command)
    {
        switch (command[0])
        {
            case "Initialize": Initialize(command[1]).Unawaited(); break;
            case "SetScanState": SetScanState(command[1] == "T"); break;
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
            case "GetWriteMTUSize": tell(ModuleEvents.WriteMtu(peer.Path, command[2], command[3], peer.LongestWrite)); break;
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
        catch (DBusExceptionBase error) { OnServiceGone(error); } // a machine without such a bus has no radio either

        static string Uuid(JToken of) => ((string?)of["Uuid"] ?? throw new FormatException("no Uuid")).ToLowerInvariant();
    }

    private void SetScanState(bool on)
    {
        if (search is null) return;
        if (on && state == AdapterScanState.NotScanning) Report(AdapterScanState.TurningOnScanning);
        if (!on && state is AdapterScanState.Scanning or AdapterScanState.TurningOnScanning) Report(AdapterScanState.NotScanning);
        search.Switch(on);
    }

    private void OnSearchBegun()
    {
        if (state == AdapterScanState.TurningOnScanning) Report(AdapterScanState.Scanning);
        foreach (var peer in peers.Values)
            if (peer.HasForeignLink && peer.ServiceAmong(wantedServices) is not null) EndForeignLink(peer).Unawaited();
    }

    /// <summary>Frees a toy that was connected in the system's settings, unless another program listens to it now.</summary>
    private async Task EndForeignLink(Peer peer)
    {
        try { await service.ListAgain(peer.Path); }
        catch (DBusExceptionBase) { return; } // the service has gone, and the link with it
        peer.EndForeignLink();
    }

    private void OnSearchFailed(DBusExceptionBase error)
    {
        if (state is AdapterScanState.Scanning or AdapterScanState.TurningOnScanning) Report(AdapterScanState.NotScanning);
        if (BluetoothService.IsForbidden(error)) Status = RadioStatus.Refused;
        tell(ModuleEvents.Error($"Scanning: {error.Message}"));
    }

    private void OnAdded(string path, string face, Dictionary<string, VariantValue> now)
    {
        switch (face)
        {
            case BluetoothService.Adapter:
                adapters[path] = now.IsTrue("Powered");
                ChooseAdapter();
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
                var port = Port.Read(path, name, uuid, now);
                ports[path] = (owner, port);
                owner.Add(port);
                break;
        }
    }

    private void OnChanged(string path, string face, Dictionary<string, VariantValue> now, string[] unknown)
    {
        if (face == BluetoothService.Adapter && now.TryGetValue("Powered", out var powered))
        {
            adapters[path] = powered.GetBool();
            ChooseAdapter();
        }
        if (face == BluetoothService.Device && peers.TryGetValue(path, out var peer))
        {
            var before = peer.ServiceAmong(wantedServices);
            peer.Take(now, unknown);
            if (before is not null && before != peer.ServiceAmong(wantedServices)) peer.Forget("The device has restarted as another one.");
            TellState(peer);
        }
        if (face == BluetoothService.Characteristic && now.TryGetValue("Value", out var value) && ports.TryGetValue(path, out var known))
            known.Owner.Receive(known.Port, value.GetArray<byte>());
    }

    private void OnRemoved(string path, string face)
    {
        if (face == BluetoothService.Device && peers.Remove(path, out var peer)) peer.Forget("The device has gone.");
        if (face == BluetoothService.GattService) gattServices.Remove(path);
        if (face == BluetoothService.Characteristic && ports.Remove(path, out var gone)) gone.Owner.Remove(gone.Port);
        if (face != BluetoothService.Adapter) return;
        adapters.Remove(path);
        ChooseAdapter();
    }

    private void OnServiceGone(DBusExceptionBase? error)
    {
        if (error is not null) tell(ModuleEvents.Log($"There is no Bluetooth service: {error.Message}", "info"));
        adapters.Clear();
        ChooseAdapter();
        peers.Clear();
        ports.Clear();
        gattServices.Clear();
        if (BluetoothService.IsForbidden(error)) Status = RadioStatus.Refused;
    }

    private void EndForeignLinks()
    {
        foreach (var peer in peers.Values)
            if (peer.ServiceAmong(wantedServices) is not null) peer.EndForeignLink();
    }

    /// <summary>Uses one adapter as long as it is switched on, and then another that is.</summary>
    private void ChooseAdapter()
    {
        var next = adapter is not null && adapters.GetValueOrDefault(adapter) ? adapter
            : adapters.FirstOrDefault(static one => one.Value).Key ?? adapters.Keys.FirstOrDefault();
        var isOn = next is not null && adapters[next];
        if (next != adapter || !isOn)
        {
            search?.Dispose();
            search = null;
            ForgetAll(next is null ? "Bluetooth has gone." : isOn ? "Another adapter has taken over." : "Bluetooth was switched off.");
            adapter = next;
        }
        if (isOn && search is null) BeginToUse(next!);
        else if (!isOn) Report(next is null ? AdapterScanState.BluetoothUnavailable : AdapterScanState.BluetoothDisabled);
        Status = next is null ? RadioStatus.Absent : isOn ? RadioStatus.On : RadioStatus.Off;
    }

    private void BeginToUse(string chosen)
    {
        search = new(service, chosen, [.. wantedServices]);
        search.Begun += OnSearchBegun;
        search.Failed += OnSearchFailed;
        if (state is AdapterScanState.Scanning or AdapterScanState.TurningOnScanning) search.Switch(true);
        else Report(AdapterScanState.NotScanning);
    }

    private Peer? OwnerOf(string path)
    {
        foreach (var (device, peer) in peers)
            if (IsBelow(device, path)) return peer;
        return null;
    }

    private static bool IsBelow(string? place, string path) =>
        place is not null && path.Length > place.Length && path[place.Length] == '/' && path.StartsWith(place, StringComparison.Ordinal);

    private void EachFrame()
    {
        if (state != AdapterScanState.Scanning || Clock.Now - lastLook < SecondsBetweenLooks) return;
        lastLook = Clock.Now;
        foreach (var peer in peers.Values) TellState(peer);
    }

    /// <summary>Reports a device to the app once it is in range, and from then on until the service forgets it.</summary>
    private void TellState(Peer peer)
    {
        if (peer.ServiceAmong(wantedServices) is not { } offered || !IsOfChosenAdapter(peer)) return;
        var isVisible = peer.HasSignal && peer.Connection != DeviceConnectionState.Connected && Clock.Now - peer.LastHeard < InvisibleAfter;
        if (isVisible || peer.IsKnown) peer.TellState(offered, isVisible);
    }

    /// <summary>All adapters can hear the same device, and the app must see it once.</summary>
    private bool IsOfChosenAdapter(Peer peer) => IsBelow(adapter, peer.Path);

    private void Report(AdapterScanState now)
    {
        if (state == now) return;
        state = now;
        tell(ModuleEvents.ScanState(now));
    }
}
