using System.Net.Sockets;
using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using Engine.Time;
using Tmds.DBus.Protocol;

namespace Radio;

/// <param name="Id">Reported when the packet is dropped; −1 when the sender does not need that.</param>
/// <param name="SequenceNumber">Reported once the packet has left, where the sender asks for that.</param>
internal readonly record struct Packet(string Service, string Characteristic, byte[] Data, int Id, int? SequenceNumber);

/// <summary>A Bluetooth device: its properties, and the link to it.</summary>
internal sealed class Peer(string path, BluetoothService service, Action<string> tell)
{
    public const int WriteHeader = 3;
    private const int SmallestMtu = 23;
    private const double SecondsToResolve = 20;

    private readonly Dictionary<string, VariantValue> properties = [];
    private readonly Dictionary<(string Service, string Uuid), Port> characteristics = [];

    /// <summary>
    /// The lines for outgoing packets of this link by characteristic; null for a characteristic without a line of its own.
    /// </summary>
    private readonly Dictionary<string, DirectLine?> linesOut = [];
    private readonly List<DirectLine> linesIn = [];
    private readonly Queue<Packet> waiting = [];

    /// <summary>Texts that arrived before the app knew of the link.</summary>
    private readonly List<string> early = [];
    private TaskCompletionSource? resolved;
    private SendWindow? window;
    private string told = "";
    private bool isSending, isAnswered;
    private int links;

    /// <summary>Raised when the link has changed. A connected device does not advertise, and does so again afterwards.</summary>
    public event Action? LinkChanged;

    public string Path => path;
    public DeviceConnectionState Connection { get; private set; }
    public double LastHeard { get; private set; }
    public int Mtu { get; private set; } = SmallestMtu;

    /// <summary>Whether the app has been told of the device.</summary>
    public bool IsKnown => told != "";

    /// <summary>The first of the device's services that is among the wanted ones.</summary>
    public string? ServiceAmong(HashSet<string> wanted) =>
        properties.TryGetValue("UUIDs", out var uuids) && uuids.Type == VariantValueType.Array
            ? uuids.GetArray<string>().Select(static uuid => uuid.ToLowerInvariant()).FirstOrDefault(wanted.Contains) : null;

    public bool HasSignal => properties.ContainsKey("RSSI");

    public void Take(Dictionary<string, VariantValue> now, IReadOnlyList<string> unknown)
    {
        foreach (var name in unknown) properties.Remove(name);
        foreach (var (name, value) in now) properties[name] = value;
        if (now.ContainsKey("RSSI") || now.ContainsKey("ManufacturerData")) LastHeard = Clock.Now;
        if (now.TryGetValue("ServicesResolved", out var all) && all.GetBool()) resolved?.TrySetResult();
        if (now.TryGetValue("Connected", out var connected) && !connected.GetBool() && Connection != DeviceConnectionState.Disconnected)
            EndLink("The link was lost.");
    }

    public void TellState(string offered, bool isVisible)
    {
        var text = ModuleEvents.DeviceState(path, isVisible ? DeviceVisibilityState.Visible : DeviceVisibilityState.Invisible, Name,
            offered, Signal, ManufacturerData);
        if (told == text) return;
        told = text;
        tell(text);
    }

    /// <summary>Ends the link and reports the device as gone. It is reported anew when it is next heard.</summary>
    public void Forget(string? reason)
    {
        Disconnect(reason);
        if (!IsKnown) return;
        told = "";
        tell(ModuleEvents.Disappeared(path));
    }

    /// <param name="lines">Which direct lines the service has for the characteristic.</param>
    public void Add(string characteristicPath, string ofService, string uuid, (bool In, bool Out) lines) =>
        characteristics[(ofService, uuid)] = new(characteristicPath, lines.In, lines.Out);
    public void SetMtu(int mtu) => Mtu = Math.Max(mtu, SmallestMtu);

    public async void Connect(string options, HashSet<string> notifying)
    {
        if (Connection != DeviceConnectionState.Disconnected) return;
        isAnswered = !options.Contains($"sendStrategy={SendStrategy.NoAck};", StringComparison.Ordinal);
        window = isAnswered ? null : new(packets: 20, seconds: 0.001);
        resolved = new();
        if (properties.TryGetValue("ServicesResolved", out var all) && all.GetBool()) resolved.SetResult();
        Report(DeviceConnectionState.Connecting);
        var link = ++links;
        try
        {
            await service.Call(path, BluetoothService.Device, "Connect");
            await Task.WhenAny(resolved.Task, Frames.Delay(SecondsToResolve));
            if (!resolved.Task.IsCompleted) throw new TimeoutException("The device does not say what it offers.");
            foreach (var (key, characteristic) in characteristics.ToArray())
                if (link == links && notifying.Contains(key.Uuid)) await Listen(characteristic, key, link);
            if (link != links) return;
            Report(DeviceConnectionState.Connected);
            foreach (var text in early) tell(text);
            early.Clear();
        }
        catch (Exception error) when (error is DBusExceptionBase or TimeoutException)
        {
            if (link == links) Disconnect((error as DBusErrorReplyException)?.ErrorMessage ?? error.Message);
        }
    }

    private async Task Listen(Port port, (string Service, string Uuid) key, int link)
    {
        if (!port.HasLineIn || await service.Acquire(port.Path, "AcquireNotify") is not { } line)
        {
            await service.Call(port.Path, BluetoothService.Characteristic, "StartNotify");
            return;
        }
        if (link != links)
        {
            line.Dispose();
            return;
        }
        linesIn.Add(line);
        line.Listen(data =>
        {
            if (link == links) Receive(key.Service, key.Uuid, data);
        });
    }

    public void Receive(string ofService, string uuid, byte[] data)
    {
        var text = ModuleEvents.Received(path, ofService, uuid, data);
        if (Connection == DeviceConnectionState.Connected) tell(text);
        else if (Connection == DeviceConnectionState.Connecting) early.Add(text);
    }

    public void Disconnect(string? reason)
    {
        if (Connection == DeviceConnectionState.Disconnected) return;
        EndLink(reason);
        LetGo();
    }

    public void SetWindow(int packets, double seconds)
    {
        if (window is not null) window = new(packets, seconds);
    }

    public void Send(Packet packet)
    {
        if (Connection != DeviceConnectionState.Connected || !characteristics.ContainsKey((packet.Service, packet.Characteristic)))
        {
            ReportDropped(packet);
            return;
        }
        waiting.Enqueue(packet);
        if (!isSending) SendAll();
    }

    /// <summary>Sends the waiting packets one after the other, so that none overtakes another.</summary>
    private async void SendAll()
    {
        isSending = true;
        for (var link = links; link == links && waiting.TryDequeue(out var packet);)
        {
            while (window?.Take(Clock.Running) is > 0 and var seconds) await Hold(seconds);
            try
            {
                if (link != links) throw new TimeoutException();
                await Write(characteristics[(packet.Service, packet.Characteristic)], packet.Data, link);
                tell(packet.SequenceNumber is { } number ? ModuleEvents.Transmitted(path, packet.Service, packet.Characteristic, number)
                    : ModuleEvents.Sent(path, packet.Service, packet.Characteristic));
            }
            catch (Exception error) when (error is DBusExceptionBase or TimeoutException or SocketException or ObjectDisposedException)
            {
                ReportDropped(packet);
            }
        }
        isSending = false;
        if (waiting.Count > 0) SendAll(); // of the next link
    }

    /// <summary>
    /// Waits until the next packet may leave. During a transfer that is much shorter than a frame, and than any timer can
    /// wait.
    /// </summary>
    private static async Task Hold(double seconds)
    {
        if (Clock.IsHandDriven || seconds > 0.001) await Frames.Delay(seconds);
        else for (var until = Clock.Running + seconds; Clock.Running < until;) await Task.Yield();
    }

    private async ValueTask Write(Port port, byte[] data, int link)
    {
        if (!isAnswered && port.HasLineOut && !linesOut.ContainsKey(port.Path))
        {
            var opened = await service.Acquire(port.Path, "AcquireWrite");
            if (link != links)
            {
                opened?.Dispose();
                throw new TimeoutException();
            }
            linesOut[port.Path] = opened;
        }
        if (!isAnswered && linesOut.GetValueOrDefault(port.Path) is { } line) await line.Write(data);
        else await service.Write(port.Path, data, isAnswered);
    }

    private string? Name => properties.TryGetValue("Name", out var name) && name.Type == VariantValueType.String ? name.GetString() : null;
    private int Signal => properties.TryGetValue("RSSI", out var rssi) && rssi.Type == VariantValueType.Int16 ? rssi.GetInt16() : 0;

    /// <summary>The advertised data without the manufacturer's number, which precedes them in the packet.</summary>
    private byte[]? ManufacturerData =>
        properties.TryGetValue("ManufacturerData", out var data) && data is { Type: VariantValueType.Dictionary, Count: > 0 }
            && data.GetDictionaryEntry(0).Value is var bytes
            ? (bytes.Type == VariantValueType.Variant ? bytes.GetVariantValue() : bytes).GetArray<byte>()
            : null;

    private async void LetGo()
    {
        try { await service.Call(path, BluetoothService.Device, "Disconnect"); }
        catch (DBusExceptionBase) { } // it has gone already
    }

    private void EndLink(string? reason)
    {
        links++;
        resolved = null;
        early.Clear();
        foreach (var line in linesIn.Concat(linesOut.Values)) line?.Dispose();
        linesIn.Clear();
        linesOut.Clear();
        LastHeard = double.NegativeInfinity; // the device has to advertise anew
        Report(DeviceConnectionState.Disconnected, reason);
        while (waiting.TryDequeue(out var packet)) ReportDropped(packet);
        (window, Mtu) = (null, SmallestMtu);
    }

    private void Report(DeviceConnectionState now, string? error = null)
    {
        Connection = now;
        tell(ModuleEvents.ConnectionState(path, now, error));
        LinkChanged?.Invoke();
    }

    private sealed record Port(string Path, bool HasLineIn, bool HasLineOut);

    private void ReportDropped(Packet packet)
    {
        if (packet.Id != -1) tell(ModuleEvents.Dropped(path, packet.Service, packet.Characteristic, packet.Id));
    }
}
