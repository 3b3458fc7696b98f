using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using Engine.Time;
using Tmds.DBus.Protocol;

namespace Radio;

/// <summary>A Bluetooth device: its properties, and the link to it.</summary>
internal sealed class Peer(string path, BluetoothService service, Action<string> tell)
{
    private const int WriteHeader = 3;

    private readonly Dictionary<string, VariantValue> properties = [];
    private readonly Dictionary<(string Service, string Uuid), Port> ports = [];
    private string told = "", main = "";
    private Link? link;

    /// <summary>Runs while the service ends the last link.</summary>
    private Task parting = Task.CompletedTask;

    /// <summary>Raised when the link has changed. A connected device does not advertise, and does so again afterwards.</summary>
    public event Action? LinkChanged;

    public string Path => path;
    public DeviceConnectionState Connection => link switch
    {
        null => DeviceConnectionState.Disconnected,
        { IsOpen: true } => DeviceConnectionState.Connected,
        _ => DeviceConnectionState.Connecting,
    };
    public double LastHeard { get; private set; }
    public int Mtu => link?.Mtu ?? Link.SmallestMtu;
    public int LongestWrite => Mtu - WriteHeader;

    /// <summary>Whether the app has been told of the device.</summary>
    public bool IsKnown => told != "";

    /// <summary>The first of the device's services that is among the wanted ones.</summary>
    public string? ServiceAmong(HashSet<string> wanted) =>
        properties.TryGetValue("UUIDs", out var uuids) && uuids.Type == VariantValueType.Array
            ? uuids.GetArray<string>().Select(static uuid => uuid.ToLowerInvariant()).FirstOrDefault(wanted.Contains) : null;

    public bool HasSignal => properties.ContainsKey("RSSI");

    /// <summary>
    /// Whether the device is connected, but not by this program. Before it has told what it offers, nobody can listen to it: another
    /// program may be about to.
    /// </summary>
    public bool HasForeignLink =>
        link is null && parting.IsCompleted && properties.IsTrue("Connected") && properties.IsTrue("ServicesResolved");

    public void Take(Dictionary<string, VariantValue> now, IReadOnlyList<string> unknown)
    {
        var wasConnected = properties.IsTrue("Connected");
        foreach (var name in unknown) properties.Remove(name);
        foreach (var (name, value) in now) properties[name] = value;
        if (now.ContainsKey("RSSI") || now.ContainsKey("ManufacturerData")) LastHeard = Clock.Now;
        if (wasConnected || properties.IsTrue("Connected")) LastHeard = double.NegativeInfinity; // it has to advertise anew
        if (!parting.IsCompleted) return; // this is still the last link's end
        if (now.IsTrue("ServicesResolved")) link?.Resolve();
        if (now.TryGetValue("Connected", out var connected) && !connected.GetBool()) Disconnect("The link was lost.");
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
        if (HasForeignLink && !ports.Values.Any(static port => port.HasListener)) Part();
    }

    public void Add(Port port) => ports[(port.Service, port.Uuid)] = port;

    public void Remove(Port port)
    {
        if (ports.GetValueOrDefault((port.Service, port.Uuid)) == port) ports.Remove((port.Service, port.Uuid));
    }

    public async void Connect(string options, HashSet<string> notifying)
    {
        if (link is not null) return;
        var isAnswered = !options.Contains($"sendStrategy={SendStrategy.NoAck};", StringComparison.Ordinal);
        var next = link = new(path, main, ports, service, tell, isAnswered);
        Report();
        try
        {
            await parting;
            if (next != link) return;
            if (properties.IsTrue("ServicesResolved")) next.Resolve();
            await next.Open(notifying);
            if (next != link) return;
            next.IsOpen = true;
            Report();
            next.TellEarly();
        }
        catch (Exception error) when (error is DBusExceptionBase or TimeoutException or OperationCanceledException)
        {
            if (next == link) Disconnect((error as DBusErrorReplyException)?.ErrorMessage ?? error.Message);
        }
    }

    public void Disconnect(string? reason)
    {
        if (link is not { } ended) return;
        link = null;
        LastHeard = double.NegativeInfinity; // the device has to advertise anew
        Report(reason);
        ended.Dispose();
        Part();
    }

    public void Receive(Port port, byte[] data) => link?.Receive(port, data);
    public void SetWindow(int packets, double seconds) => link?.SetWindow(packets, seconds);

    public void Send(Packet packet)
    {
        if (link is { IsOpen: true }) link.Send(packet);
        else packet.TellDropped(path, tell);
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

    private void Report(string? error = null)
    {
        tell(ModuleEvents.ConnectionState(path, Connection, error));
        LinkChanged?.Invoke();
    }
}
