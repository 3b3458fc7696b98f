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
    private const int WriteHeader = 3, SmallestMtu = 23;
    private const double SecondsToResolve = 20, SecondsToSubscribe = 5;

    private readonly Dictionary<string, VariantValue> properties = [];
    private readonly Dictionary<(string Service, string Uuid), Port> ports = [];

    /// <summary>
    /// The lines for outgoing packets of this link by characteristic; null for a characteristic without a line of its own.
    /// </summary>
    private readonly Dictionary<string, DirectLine?> linesOut = [];
    private readonly List<DirectLine> linesIn = [];
    private readonly Queue<Packet> waiting = [];

    /// <summary>Texts that arrived before the app knew of the link.</summary>
    private readonly List<string> early = [];

    /// <summary>Set from the request for a link to its end; completed when the service knows what the device offers.</summary>
    private TaskCompletionSource? resolved;
    private SendWindow? window;
    private string told = "", main = "";
    private bool isSending, isAnswered;
    private int links;
    private int mtu; // 0 while it is not known

    /// <summary>Runs while the service ends the last link.</summary>
    private Task parting = Task.CompletedTask;

    /// <summary>Raised when the link has changed. A connected device does not advertise, and does so again afterwards.</summary>
    public event Action? LinkChanged;

    public string Path => path;
    public DeviceConnectionState Connection { get; private set; }
    public double LastHeard { get; private set; }
    public int Mtu => Math.Max(mtu, SmallestMtu);
    public int LongestWrite => Mtu - WriteHeader;

    /// <summary>Whether the app has been told of the device.</summary>
    public bool IsKnown => told != "";

    /// <summary>The first of the device's services that is among the wanted ones.</summary>
    public string? ServiceAmong(HashSet<string> wanted) =>
        properties.TryGetValue("UUIDs", out var uuids) && uuids.Type == VariantValueType.Array
            ? uuids.GetArray<string>().Select(static uuid => uuid.ToLowerInvariant()).FirstOrDefault(wanted.Contains) : null;

    public bool HasSignal => properties.ContainsKey("RSSI");

    public void Take(Dictionary<string, VariantValue> now, IReadOnlyList<string> unknown)
    {
        var wasConnected = properties.IsTrue("Connected");
        foreach (var name in unknown) properties.Remove(name);
        foreach (var (name, value) in now) properties[name] = value;
        if (now.ContainsKey("RSSI") || now.ContainsKey("ManufacturerData")) LastHeard = Clock.Now;
        if (wasConnected || properties.IsTrue("Connected")) LastHeard = double.NegativeInfinity; // it has to advertise anew
        if (now.IsTrue("ServicesResolved")) resolved?.TrySetResult();
        if (now.TryGetValue("Connected", out var connected) && !connected.GetBool() && resolved is not null)
            Disconnect("The link was lost.");
    }

    /// <param name="mainService">By which the app knows what kind of device it is.</param>
    public void TellState(string mainService, bool isVisible)
    {
        main = mainService;
        var text = ModuleEvents.DeviceState(path, isVisible ? DeviceVisibilityState.Visible : DeviceVisibilityState.Invisible, Name,
            main, Signal, ManufacturerData);
        if (told == text) return;
        told = text;
        tell(text);
    }

    /// <summary>Ends the link and reports the device as gone. It is reported anew when it is next heard.</summary>
    public void Forget(string? reason)
    {
        Disconnect(reason);
        if (!IsKnown) return;
        TellState(main, isVisible: false); // else the app would take it for one that is there
        told = "";
        tell(ModuleEvents.Disappeared(path));
    }

    /// <summary>
    /// Ends a link of an earlier program, which was killed: the service keeps it although nobody listens to the device any more, and a
    /// connected device cannot be found.
    /// </summary>
    public void EndForeignLink()
    {
        var isForeign = Connection == DeviceConnectionState.Disconnected && properties.IsTrue("Connected");
        if (isForeign && !ports.Values.Any(static port => port.HasListener)) Part();
    }

    public void Add(Port port) => ports[(port.Service, port.Uuid)] = port;

    public void Remove(Port port)
    {
        if (ports.GetValueOrDefault((port.Service, port.Uuid)) == port) ports.Remove((port.Service, port.Uuid));
    }

    public async void Connect(string options, HashSet<string> notifying)
    {
        if (Connection != DeviceConnectionState.Disconnected) return;
        isAnswered = !options.Contains($"sendStrategy={SendStrategy.NoAck};", StringComparison.Ordinal);
        window = isAnswered ? null : new(packets: 20, seconds: 0.001);
        Report(DeviceConnectionState.Connecting);
        var link = ++links;
        try
        {
            await parting;
            if (link != links) return;
            var ready = resolved = new();
            if (properties.IsTrue("ServicesResolved")) ready.SetResult();
            await service.Call(path, BluetoothService.Device, "Connect");
            await Task.WhenAny(ready.Task, Frames.Delay(SecondsToResolve));
            await service.ListAgain(path);
            if (link != links) return;
            if (!ready.Task.IsCompleted || !ports.Values.Any(IsMain)) throw new TimeoutException("The device does not say what it offers.");
            await ListenToAll(notifying, link);
            if (link == links && mtu == 0) await AskForMtu(ports.Values.First());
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

    private bool IsMain(Port port) => port.Service == main;

    /// <summary>Only the main service has to be heard: the others may refuse that, or not answer.</summary>
    private async Task ListenToAll(HashSet<string> notifying, int link)
    {
        var wanted = ports.Values.Where(port => notifying.Contains(port.Uuid)).ToLookup(IsMain);
        await Task.WhenAll(wanted[true].Select(Subscribe));
        if (link != links) return;
        try { await Task.WhenAll(wanted[false].Select(Subscribe)); }
        catch (Exception error) when (error is DBusErrorReplyException or TimeoutException)
        {
            tell(ModuleEvents.Log($"Only a part of the device is heard: {error.Message}", "warn"));
        }

        async Task Subscribe(Port port)
        {
            var listening = Listen(port, link);
            if (await Task.WhenAny(listening, Frames.Delay(SecondsToSubscribe)) != listening)
                throw new TimeoutException($"The device does not answer at {port.Uuid}.");
            await listening;
        }
    }

    private async Task Listen(Port port, int link)
    {
        if (!port.HasLineIn || await service.Acquire(port.Path, "AcquireNotify") is not { } line)
        {
            try { await service.Call(port.Path, BluetoothService.Characteristic, "StartNotify"); }
            catch (DBusErrorReplyException error) when (error.ErrorName == BluetoothService.InProgress) { } // it goes on from the last link
            return;
        }
        if (link != links)
        {
            line.Dispose();
            return;
        }
        linesIn.Add(line);
        mtu = line.Mtu;
        line.Listen(data =>
        {
            if (link == links) Receive(port, data);
        });
    }

    private async Task AskForMtu(Port port)
    {
        var link = links;
        try
        {
            var now = await service.ReadMtu(port.Path);
            if (link == links) mtu = now;
        }
        catch (DBusErrorReplyException) { } // an old service; the smallest size always works
    }

    public void Receive(Port port, byte[] data)
    {
        var text = ModuleEvents.Received(path, port.Service, port.Uuid, data);
        if (Connection == DeviceConnectionState.Connected) tell(text);
        else if (Connection == DeviceConnectionState.Connecting) early.Add(text);
    }

    public void Disconnect(string? reason)
    {
        if (Connection == DeviceConnectionState.Disconnected) return;
        EndLink(reason);
        Part();
    }

    public void SetWindow(int packets, double seconds)
    {
        if (window is not null) window = new(packets, seconds);
    }

    public void Send(Packet packet)
    {
        if (Connection != DeviceConnectionState.Connected || !ports.ContainsKey((packet.Service, packet.Characteristic)))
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
                var place = (packet.Service, packet.Characteristic);
                if (link != links || !ports.TryGetValue(place, out var port)) throw new TimeoutException();
                await Write(port, packet.Data, link);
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

    /// <summary>
    /// Ends the link, and lets the service forget the device unless the user has paired it. The service would otherwise go on listing the
    /// GATT services of this link, although the device can offer others when it is next heard, as after an update.
    /// </summary>
    private void Part()
    {
        // Both calls leave at once, as the program may be about to end.
        var calls = new List<Task> { service.Call(path, BluetoothService.Device, "Disconnect") };
        if (!properties.IsTrue("Paired")) calls.Add(service.Remove(path));
        parting = Finish();

        async Task Finish()
        {
            foreach (var call in calls)
                try { await call; }
                catch (DBusExceptionBase) { } // the link or the device has gone already
        }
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
        (window, mtu) = (null, 0);
    }

    private void Report(DeviceConnectionState now, string? error = null)
    {
        Connection = now;
        tell(ModuleEvents.ConnectionState(path, now, error));
        LinkChanged?.Invoke();
    }

    private void ReportDropped(Packet packet)
    {
        if (packet.Id != -1) tell(ModuleEvents.Dropped(path, packet.Service, packet.Characteristic, packet.Id));
    }
}
