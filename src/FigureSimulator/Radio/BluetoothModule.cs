using System.Globalization;
using System.Text;
using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using Engine.Time;
using FigureSimulator.Toys;
using Newtonsoft.Json.Linq;

namespace FigureSimulator.Radio;

/// <summary>
/// Stands in for the native Bluetooth module: it understands the same commands, sends the same texts and keeps the same
/// promises, but a list of toys takes the place of the radio.
/// </summary>
internal sealed class BluetoothModule : ITRILNative, IToyRadio, IDisposable
{
    private const int LargestMtu = 247;

    private const double SecondsBetweenLooks = 0.1;
    private const double ConnectSeconds = 0.3;
    private const double PatienceToConnect = 5;
    private const double InvisibleAfter = 1;
    private const double ForgottenAfter = 10;

    private readonly IReadOnlyList<Toy> toys;
    private readonly Dictionary<string, Peer> peers = [];
    private readonly List<Peer> walked = [];
    private readonly HashSet<string> services = [];
    private readonly HashSet<string> notifying = [];
    private readonly IDisposable eachFrame;

    private AdapterScanState? state; // null before the app has initialized the module
    private bool isSwitchedOn = true;
    private double lastLook;

    public BluetoothModule(IReadOnlyList<Toy> toys)
    {
        this.toys = toys;
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
    }

    public event Action<ModuleText>? Traced;

    /// <summary>Raised when a toy has begun to advertise.</summary>
    public event Action<Toy>? FoundNew;

    public bool IsSwitchedOn
    {
        get => isSwitchedOn;
        set
        {
            if (isSwitchedOn == value) return;
            isSwitchedOn = value;
            if (state is null) return;
            Report(value ? AdapterScanState.NotScanning : AdapterScanState.BluetoothDisabled);
            if (!value) ForgetAll();
        }
    }

    public void handleMessageFromPlovo(string message) => Loop.Post(() =>
    {
        Traced?.Invoke(new(FromApp: true, message));
        try { Handle(message.Split('|')); }
        catch (Exception error) when (error is FormatException or IndexOutOfRangeException or OverflowException or ArgumentException)
        {
            Log("warn", $"Not understood: {message} ({error.Message})");
        }
    });

    public void Dispose() => eachFrame.Dispose();

    public void Notify(Toy toy, string service, string characteristic, byte[] data)
    {
        if (notifying.Contains(characteristic)) Tell(ModuleEvents.Received(toy.Id, service, characteristic, data));
    }

    public int MtuOf(Toy toy) => peers.TryGetValue(toy.Id, out var peer) ? peer.Mtu : IToyRadio.SmallestMtu;

    public void DropLink(Toy toy, string? reason = null)
    {
        if (peers.TryGetValue(toy.Id, out var peer) && peer.Connection == DeviceConnectionState.Connected) EndLink(peer, reason);
    }

    private void Handle(string[] command)
    {
        switch (command[0])
        {
            case "Initialize": Initialize(command[1]); break;
            case "SetScanState": SetScanState(command[1] == "T"); break;
            case "SetLogLevel": break; // it has little to say at any level
            case "ConnectToDevice": Connect(command[1], Encoding.UTF8.GetString(Convert.FromBase64String(command[2]))); break;
            default: HandleForPeer(command); break;
        }
    }

    private void HandleForPeer(string[] command)
    {
        if (!peers.TryGetValue(command[1], out var peer))
        {
            Error($"{command[0]}: there is no device {command[1]}");
            return;
        }
        switch (command[0])
        {
            case "DisconnectFromDevice":
                if (peer.Connection != DeviceConnectionState.Disconnected) EndLink(peer, reason: null);
                break;
            case "SendPacket": Send(peer, ReadPacket(command)); break;
            case "SendPacketNotifyOnDataTransmitted":
                Send(peer, new(command[2].ToLowerInvariant(), command[3].ToLowerInvariant(), Convert.FromBase64String(command[4]),
                    Id: -1, SequenceNumber: Int(command[5])));
                break;
            case "SetNoAckParameters":
                if (peer.Window is not null) peer.Window = new SendWindow(Int(command[2]), Int(command[3]) / 1000.0);
                break;
            case "GetWriteMTUSize":
                const int header = 3;
                Tell(ModuleEvents.WriteMtu(peer.Toy.Id, command[2], command[3], peer.Mtu - header));
                break;
            case "RequestMtuSize":
                peer.Mtu = Math.Clamp(Int(command[2]), IToyRadio.SmallestMtu, LargestMtu);
                Tell(ModuleEvents.Mtu(peer.Toy.Id, peer.Mtu));
                break;
            default: throw new FormatException("unknown command");
        }
    }

    private static Packet ReadPacket(string[] command) =>
        new(command[2].ToLowerInvariant(), command[3].ToLowerInvariant(), Convert.FromBase64String(command[4]), Int(command[7]), null);

    private static int Int(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    private void Initialize(string filter)
    {
        foreach (var service in JObject.Parse(filter)["GattServices"] ?? new JArray())
        {
            services.Add(Uuid(service));
            foreach (var characteristic in service["Characteristics"] ?? new JArray())
                if ((string?)characteristic["NotifyValue"] == "True") notifying.Add(Uuid(characteristic));
        }
        Report(isSwitchedOn ? AdapterScanState.NotScanning : AdapterScanState.BluetoothDisabled);

        static string Uuid(JToken of) => ((string?)of["Uuid"] ?? throw new FormatException("no Uuid")).ToLowerInvariant();
    }

    private void SetScanState(bool on)
    {
        if (on && state == AdapterScanState.NotScanning) Report(AdapterScanState.TurningOnScanning);
        if (!on && state is AdapterScanState.Scanning or AdapterScanState.TurningOnScanning) Report(AdapterScanState.NotScanning);
    }

    private void Connect(string id, string options)
    {
        if (!peers.TryGetValue(id, out var peer))
        {
            Error($"ConnectToDevice: there is no device {id}");
            return;
        }
        if (peer.Connection != DeviceConnectionState.Disconnected) return;
        peer.Window = options.Contains($"sendStrategy={SendStrategy.NoAck};") ? new SendWindow(packets: 20, seconds: 0.001) : null;
        peer.ConnectingSince = Clock.Now;
        Report(peer, DeviceConnectionState.Connecting);
    }

    private void Send(Peer peer, Packet packet)
    {
        if (peer.Connection != DeviceConnectionState.Connected) ReportDropped(peer.Toy.Id, packet);
        else if (peer.Waiting.Count == 0 && peer.CanTake(Clock.Running)) Deliver(peer, packet);
        else peer.Waiting.Enqueue(packet);
    }

    private void Deliver(Peer peer, Packet packet)
    {
        var (id, service, characteristic) = (peer.Toy.Id, packet.Service, packet.Characteristic);
        Tell(packet.SequenceNumber is { } number
            ? ModuleEvents.Transmitted(id, service, characteristic, number)
            : ModuleEvents.Sent(id, service, characteristic));
        Guard.Run(() => peer.Toy.Receive(packet.Service, packet.Characteristic, packet.Data), peer.Toy);
    }

    private void EachFrame()
    {
        if (state is null or AdapterScanState.BluetoothDisabled) return;
        // A change of a toy's state can change the list.
        walked.Clear();
        walked.AddRange(peers.Values);
        foreach (var peer in walked)
        {
            if (peer.Connection == DeviceConnectionState.Connecting) TryToConnect(peer);
            else if (peer.Connection == DeviceConnectionState.Connected && !peer.Toy.IsHeard) EndLink(peer, "The link was lost.");
            while (peer.Waiting.Count > 0 && peer.CanTake(Clock.Running)) Deliver(peer, peer.Waiting.Dequeue());
        }
        if (Clock.Now - lastLook < SecondsBetweenLooks) return;
        lastLook = Clock.Now;
        if (state == AdapterScanState.TurningOnScanning) Report(AdapterScanState.Scanning);
        else Look();
    }

    private void TryToConnect(Peer peer)
    {
        var waited = Clock.Now - peer.ConnectingSince;
        if (waited >= ConnectSeconds && peer.Toy is { IsHeard: true, IsConnected: false })
        {
            Report(peer, DeviceConnectionState.Connected);
            peer.IsVisible = false; // a connected toy does not advertise
            TellState(peer);
            peer.Toy.LinkUp(this);
        }
        else if (waited >= PatienceToConnect) EndLink(peer, "The device does not answer.");
    }

    private void EndLink(Peer peer, string? reason)
    {
        var wasUp = peer.Connection == DeviceConnectionState.Connected;
        Report(peer, DeviceConnectionState.Disconnected, reason);
        while (peer.Waiting.TryDequeue(out var packet)) ReportDropped(peer.Toy.Id, packet);
        (peer.Window, peer.Mtu) = (null, IToyRadio.SmallestMtu);
        peer.LastHeard = Clock.Now;
        if (wasUp) peer.Toy.LinkDown();
    }

    /// <summary>
    /// Reports toys that advertise, and those that have stopped. Without scanning, only connected toys are reported, for
    /// their signal.
    /// </summary>
    private void Look()
    {
        foreach (var toy in toys)
        {
            peers.TryGetValue(toy.Id, out var peer);
            if (toy.IsConnected) TellState(peer!);
            else if (state != AdapterScanState.Scanning) continue;
            else if (toy.IsHeard) Hear(toy, peer);
            else if (peer is { Connection: DeviceConnectionState.Disconnected }) MissOut(peer);
        }
    }

    private void Hear(Toy toy, Peer? peer)
    {
        var heard = toy.Advertise();
        if (!services.Contains(heard.Service)) return;
        if (peer is not null && peer.Advertisement.Service != heard.Service)
        {
            Forget(peer, "The device has restarted as another one.");
            peer = null;
        }
        if (peer is null) peers.Add(toy.Id, peer = new Peer(toy));
        var isNew = !peer.IsVisible;
        (peer.Advertisement, peer.IsVisible, peer.LastHeard) = (heard, true, Clock.Now);
        TellState(peer);
        if (isNew) FoundNew?.Invoke(toy);
    }

    private void MissOut(Peer peer)
    {
        var silence = Clock.Now - peer.LastHeard;
        if (silence >= ForgottenAfter) Forget(peer);
        else if (silence >= InvisibleAfter)
        {
            peer.IsVisible = false;
            TellState(peer);
        }
    }

    private void ForgetAll()
    {
        foreach (var peer in peers.Values.ToArray()) Forget(peer, "Bluetooth was switched off.");
    }

    /// <param name="reason">Why a connection with it ends, should there be one.</param>
    private void Forget(Peer peer, string? reason = null)
    {
        if (peer.Connection != DeviceConnectionState.Disconnected) EndLink(peer, reason);
        peer.IsVisible = false;
        TellState(peer);
        Tell(ModuleEvents.Disappeared(peer.Toy.Id));
        peers.Remove(peer.Toy.Id);
    }

    private void TellState(Peer peer)
    {
        var (name, service, manufacturerData) = peer.Advertisement;
        var visibility = peer.IsVisible ? DeviceVisibilityState.Visible : DeviceVisibilityState.Invisible;
        var text = ModuleEvents.DeviceState(peer.Toy.Id, visibility, name, service, peer.Toy.Signal, manufacturerData);
        if (peer.Told == text) return;
        peer.Told = text;
        Tell(text);
    }

    private void Report(AdapterScanState now)
    {
        if (state == now) return;
        state = now;
        Tell(ModuleEvents.ScanState(now));
    }

    private void Report(Peer peer, DeviceConnectionState now, string? error = null)
    {
        peer.Connection = now;
        Tell(ModuleEvents.ConnectionState(peer.Toy.Id, now, error));
    }

    private void ReportDropped(string id, Packet packet)
    {
        if (packet.Id != -1) Tell(ModuleEvents.Dropped(id, packet.Service, packet.Characteristic, packet.Id));
    }

    private void Error(string text) => Tell(ModuleEvents.Error(text));

    private void Log(string level, string text) => Tell(ModuleEvents.Log(text, level));

    private void Tell(string text)
    {
        Traced?.Invoke(new(FromApp: false, text));
        ModuleEvents.Tell(text);
    }
}
