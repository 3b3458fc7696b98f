using System.Net.Sockets;
using System.Runtime.InteropServices;
using Bridges.Bluetooth;
using Engine.Time;
using FigureSimulator.Hubs;
using FigureSimulator.Toys;
using Tmds.DBus.Protocol;

/// <summary>
/// A toy as one adapter knows it: first by what it advertises, and after a link by what it offered then. Links belong to the service and
/// not to the program that asked for them: they stay when that ends, but its subscriptions do not.
/// </summary>
internal sealed class ToyDevice(BusObjects objects, string adapter, Toy toy) : IToyRadio
{
    public const string Face = "org.bluez.Device1", CharacteristicFace = "org.bluez.GattCharacteristic1";
    private const string ServiceFace = "org.bluez.GattService1";
    private const ushort Mtu = 185, WriteHeader = 3, Maker = 0x0397;
    private const double SecondsToConnect = 0.3, PatienceToConnect = 5, SecondsToResolve = 0.2, SecondsToTell = 0.1,
        SecondsToDisconnect = 0.5, SecondsKept = 30;

    /// <summary>By path. They stay after a link until the toy offers something else, or the device is removed.</summary>
    private readonly Dictionary<string, Characteristic> characteristics = [];
    private string offered = "";
    private int handle = 0x10, links;
    private double lastHeard = double.NegativeInfinity;
    private bool isConnecting, isResolved, isKept;

    public string Path { get; } = $"{adapter}/dev_{toy.Id.Replace(':', '_')}";
    public Toy Toy => toy;
    public bool IsConnected { get; private set; }
    public int Links => links;

    /// <summary>Whether the user has paired the toy in the system's settings.</summary>
    public bool IsPaired { get; set; }

    /// <summary>Packets that came over a socket instead of the bus.</summary>
    public List<byte[]> HeardByLine { get; } = [];

    /// <summary>
    /// Characteristics to which nobody can subscribe, and how the service answers: with a refusal, or, if that is null, not before the link
    /// ends.
    /// </summary>
    public Dictionary<string, BusRefusal?> Mute { get; } = [];

    private bool IsListed => objects.Has(Path, Face);

    public int MtuOf(Toy toy) => Mtu;

    public void DropLink(Toy toy, string? reason = null) => EndLink();

    public void Notify(Toy toy, string service, string characteristic, byte[] data)
    {
        var (path, port) = characteristics.FirstOrDefault(one => one.Value.Service == service && one.Value.Uuid == characteristic);
        if (port is null) return;
        if (port.In is not null) port.Send(objects, path, data);
        else if (port.Listeners.Count > 0) objects.Change(path, CharacteristicFace, ("Value", VariantValue.Array(data)));
    }

    /// <summary>Takes an advertisement in, if the last one is that old.</summary>
    public void Hear(double secondsBetween = 0)
    {
        if (IsListed && Clock.Now - lastHeard < secondsBetween) return;
        lastHeard = Clock.Now;
        var heard = toy.Advertise();
        var data = new Dict<ushort, VariantValue> { [Maker] = VariantValue.Array(heard.ManufacturerData) }.AsVariantValue();
        (string, VariantValue)[] now = [("Name", heard.Name ?? ""), ("RSSI", (short)toy.Signal), ("ManufacturerData", data)];
        if (!IsListed)
            objects.Add(Path, Face, new(now.ToDictionary(static one => one.Item1, static one => one.Item2))
            {
                ["Adapter"] = new ObjectPath(adapter),
                ["Paired"] = IsPaired,
                ["Connected"] = false,
                ["ServicesResolved"] = false,
                ["UUIDs"] = VariantValue.Array(new[] { heard.Service }),
            });
        else if (offered != "") objects.Change(Path, Face, now); // the services found in a link count more than advertised ones
        else objects.Change(Path, Face, [.. now, ("UUIDs", VariantValue.Array(new[] { heard.Service }))]);
    }

    /// <summary>Without a search no signal is measured.</summary>
    public void ForgetSignal()
    {
        if (objects.Find(Path, Face, "RSSI") is not null) objects.Forget(Path, Face, "RSSI");
    }

    /// <summary>Devices that were never connected are only kept for a while.</summary>
    public void Expire()
    {
        if (IsListed && !isKept && !IsPaired && Clock.Now - lastHeard > SecondsKept) Remove();
    }

    public async Task Connect()
    {
        if (isConnecting) throw BusRefusal.InProgress;
        if (IsConnected) return;
        (isConnecting, isKept) = (true, true);
        using (RealWork.WaitForClock())
        {
            var begun = Clock.Now;
            while (isConnecting && (!toy.IsHeard || toy.IsConnected || Clock.Now - begun < SecondsToConnect))
            {
                if (Clock.Now - begun > PatienceToConnect) isConnecting = false;
                else await Frames.Next();
            }
        }
        if (!isConnecting) throw new BusRefusal("Failed", "le-connection-abort-by-local");
        isConnecting = false;
        links++;
        IsConnected = true;
        objects.Change(Path, Face, ("Connected", true));
        Resolve(links).Unawaited();
    }

    public async Task Disconnect()
    {
        if (isConnecting) isConnecting = false;
        else if (!IsConnected) throw BusRefusal.NotConnected;
        else
        {
            var link = links;
            using (RealWork.WaitForClock()) await Frames.Delay(SecondsToDisconnect);
            if (link == links) EndLink();
        }
    }

    public void Remove()
    {
        EndLink();
        (isConnecting, isKept, offered) = (false, false, "");
        characteristics.Clear();
        if (IsListed) objects.Remove(Path);
    }

    public void EndLink()
    {
        if (!IsConnected) return;
        (IsConnected, isResolved) = (false, false);
        if (toy.IsConnected) toy.LinkDown();
        foreach (var (path, port) in characteristics) port.Close(objects, path);
        objects.Change(Path, Face, ("ServicesResolved", false));
        objects.Change(Path, Face, ("Connected", false));
    }

    /// <summary>Ends the subscriptions of a program that has left the bus.</summary>
    public void Lose(string client)
    {
        foreach (var (path, port) in characteristics) port.Lose(objects, path, client);
    }

    public async Task Write(string path, byte[] data, bool isCommand)
    {
        var port = Linked(path);
        if (port.Out is not null) throw new BusRefusal("NotPermitted", "Write acquired");
        if (data.Length > (isCommand ? Mtu - WriteHeader : 512)) throw new BusRefusal("Failed", "Failed to initiate write");
        var link = links;
        using (RealWork.WaitForClock()) await Frames.Until(() => !toy.IsWriting || !IsConnected || link != links);
        if (!IsConnected || link != links) throw BusRefusal.NotConnected;
        toy.Receive(port.Service, port.Uuid, data);
    }

    public async Task StartNotify(string path, string client)
    {
        var port = Linked(path);
        if (Mute.TryGetValue(port.Uuid, out var refusal))
        {
            if (refusal is not null) throw refusal;
            var link = links;
            using (RealWork.WaitForClock()) await Frames.Until(() => !IsConnected || link != links);
            throw BusRefusal.NotConnected;
        }
        if (port.In is not null) throw new BusRefusal("NotPermitted", "Notify acquired");
        if (!port.Listeners.Add(client)) throw BusRefusal.InProgress;
        objects.Change(path, CharacteristicFace, ("Notifying", true));
        GreetIfHeard();
    }

    /// <summary>Gives out one end of a socket for a characteristic, and the size of the link's largest packet.</summary>
    public (SafeSocketHandle Line, ushort Mtu) Acquire(string path, string client, bool isOut)
    {
        var port = Linked(path);
        if ((isOut ? port.Out : port.In) is not null) throw new BusRefusal("NotPermitted", "It is acquired");
        if (!isOut && port.Listeners.Count > 0) throw BusRefusal.InProgress;
        var ends = new int[2];
        if (SocketPair(domain: 1, type: 5, protocol: 0, ends) != 0) throw new InvalidOperationException("no sockets left");
        var ours = new Socket(new SafeSocketHandle(ends[0], ownsHandle: true));
        port.Owner = client;
        objects.Change(path, CharacteristicFace, (isOut ? "WriteAcquired" : "NotifyAcquired", true));
        if (isOut)
        {
            port.Out = ours;
            HearLine(ours, port, path);
        }
        else
        {
            port.In = ours;
            GreetIfHeard();
        }
        return (new(ends[1], ownsHandle: true), Mtu);
    }

    [DllImport("libc", EntryPoint = "socketpair")]
    private static extern int SocketPair(int domain, int type, int protocol, int[] ends);

    private Characteristic Linked(string path) => !IsConnected ? throw BusRefusal.NotConnected : characteristics[path];

    /// <summary>Finds out what the toy offers. New software moves all of it to other places.</summary>
    private async Task Resolve(int link)
    {
        await Frames.Delay(SecondsToResolve);
        if (!IsConnected || link != links) return;
        var now = string.Join(' ', toy.Services.Select(static one => one.Uuid)) + (toy as HubToy)?.Firmware.RevisionString;
        if (now != offered)
        {
            foreach (var gone in characteristics.Keys.Select(static path => path[..path.LastIndexOf('/')]).Distinct().ToArray())
                objects.Remove(gone);
            characteristics.Clear();
            offered = now;
            objects.HoldNews(); // the service tells of new objects when it has nothing else to do
            foreach (var service in toy.Services) Add(service.Uuid);
            objects.Change(Path, Face, ("UUIDs", VariantValue.Array(toy.Services.Select(static one => one.Uuid)
                .Append("00001800-0000-1000-8000-00805f9b34fb").Order(StringComparer.Ordinal).ToArray())));
        }
        isResolved = true;
        objects.Change(Path, Face, ("ServicesResolved", true));
        GreetIfHeard();
        await Frames.Delay(SecondsToTell);
        objects.TellHeldNews();
    }

    private void Add(string service)
    {
        var place = $"{Path}/service{handle += 0x10:x4}";
        objects.Add(place, ServiceFace, new() { ["UUID"] = service, ["Device"] = new ObjectPath(Path), ["Primary"] = true });
        var known = GattService.AllServices.First(one => one.Uuid.Equals(service, StringComparison.OrdinalIgnoreCase));
        foreach (var port in known.Characteristics)
        {
            var path = $"{place}/char{++handle:x4}";
            characteristics[path] = new(service, port.Uuid.ToLowerInvariant(), port.NotifyValue);
            Dictionary<string, VariantValue> now = new()
            {
                ["UUID"] = port.Uuid.ToLowerInvariant(),
                ["Service"] = new ObjectPath(place),
                ["MTU"] = Mtu, // read anew in later links, no change of it is sent
                ["Notifying"] = false,
            };
            // A hand-driven clock cannot wait for packets on sockets, so they are only offered in real time.
            if (!Clock.IsHandDriven) now["WriteAcquired"] = now["NotifyAcquired"] = false;
            objects.Add(path, CharacteristicFace, now);
        }
    }

    /// <summary>Lets a toy begin to speak as soon as somebody listens to all that it can say.</summary>
    private void GreetIfHeard()
    {
        var isHeard = characteristics.Values.All(one => one.IsHeard || Mute.ContainsKey(one.Uuid));
        if (isResolved && isHeard && !toy.IsConnected) toy.LinkUp(this);
    }

    private async void HearLine(Socket line, Characteristic port, string path)
    {
        var buffer = new byte[Mtu];
        try
        {
            while (await line.ReceiveAsync(buffer).ConfigureAwait(false) is > 0 and var length)
            {
                var packet = buffer[..length];
                Loop.Post(() =>
                {
                    HeardByLine.Add(packet);
                    if (toy.IsConnected) toy.Receive(port.Service, port.Uuid, packet);
                });
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { } // the link has ended
        Loop.Post(() =>
        {
            if (port.Out == line) port.Close(objects, path);
        });
    }

    private sealed record Characteristic(string Service, string Uuid, bool CanNotify)
    {
        /// <summary>Programs on the bus; they remain subscribed in the next link.</summary>
        public HashSet<string> Listeners { get; } = [];
        public Socket? In { get; set; }
        public Socket? Out { get; set; }

        /// <summary>The program that has the sockets' other ends.</summary>
        public string Owner { get; set; } = "";
        public bool IsHeard => !CanNotify || In is not null || Listeners.Count > 0;

        public void Send(BusObjects objects, string path, byte[] data)
        {
            try { In!.Send(data); }
            catch (SocketException) { Close(objects, path); } // the program has closed its end
        }

        public void Close(BusObjects objects, string path)
        {
            if (In is not null) objects.Change(path, CharacteristicFace, ("NotifyAcquired", false));
            if (Out is not null) objects.Change(path, CharacteristicFace, ("WriteAcquired", false));
            In?.Dispose();
            Out?.Dispose();
            In = Out = null;
        }

        public void Lose(BusObjects objects, string path, string client)
        {
            if (Owner == client) Close(objects, path);
            if (Listeners.Remove(client) && Listeners.Count == 0) objects.Change(path, CharacteristicFace, ("Notifying", false));
        }
    }
}

/// <summary>An answer by which the service refuses a call, with the name that it documents.</summary>
internal sealed class BusRefusal(string name, string text) : Exception(text)
{
    public static BusRefusal InProgress => new("InProgress", "Operation already in progress");
    public static BusRefusal NotConnected => new("NotConnected", "Not Connected");
    public string Name { get; } = name.Contains('.') ? name : "org.bluez.Error." + name;
}
