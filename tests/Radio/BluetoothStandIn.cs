using System.Diagnostics;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Bridges.Bluetooth;
using Engine.Time;
using FigureSimulator.Radio;
using FigureSimulator.Toys;
using Tmds.DBus.Protocol;

/// <summary>
/// A simulated Bluetooth service on a message bus of its own, with simulated toys in range. It implements as much of the system's
/// service as the radio uses.
/// </summary>
internal sealed class BluetoothStandIn : IToyRadio, IPathMethodHandler, IDisposable
{
    private const string Adapter = "/org/bluez/hci0", AdapterFace = "org.bluez.Adapter1", DeviceFace = "org.bluez.Device1",
        ServiceFace = "org.bluez.GattService1", CharacteristicFace = "org.bluez.GattCharacteristic1",
        PropertiesFace = "org.freedesktop.DBus.Properties";
    private const ushort Mtu = 185, Maker = 0x0397;

    private readonly OrderedDictionary<string, OrderedDictionary<string, Dictionary<string, VariantValue>>> objects = [];
    private readonly Bus bus;
    private readonly Dictionary<string, Toy> toys = [];
    private readonly HashSet<Toy> connected = [];
    private readonly HashSet<string> notifying = [];
    private readonly IDisposable eachFrame;
    private readonly Dictionary<string, Socket> lines = []; // the sockets of characteristics, by path, over which toys send notifications
    private DBusConnection connection;
    private bool isDiscovering;
    private double lastLook;

    public BluetoothStandIn(Bus bus, params Toy[] inTheAir)
    {
        this.bus = bus;
        foreach (var toy in inTheAir) toys[$"{Adapter}/dev_{toy.Id.Replace(':', '_')}"] = toy;
        connection = Open();
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
    }

    public int Connections { get; private set; }

    /// <summary>Packets received over sockets instead of the bus.</summary>
    public List<byte[]> HeardByLine { get; } = [];

    string IPathMethodHandler.Path => "/";
    bool IPathMethodHandler.HandlesChildPaths => true;

    public void Dispose()
    {
        eachFrame.Dispose();
        connection.Dispose();
    }

    /// <summary>Replaces the service by a new one under the same name without any state, as after a crash.</summary>
    public void Restart()
    {
        foreach (var toy in connected)
            if (toy.IsConnected) toy.LinkDown();
        connected.Clear();
        connection.Dispose();
        connection = Open();
        Settle(connection);
    }

    public void SwitchAdapter(bool on) => Change(Adapter, AdapterFace, ("Powered", on));

    /// <summary>Adds an object that is no valid toy.</summary>
    public void Shout(string path, string face, Dictionary<string, VariantValue> nonsense) => Add(path, face, nonsense);

    public int MtuOf(Toy toy) => Mtu;

    public void Notify(Toy toy, string service, string characteristic, byte[] data)
    {
        var path = $"{PathOf(toy)}/{service}/{characteristic}".Replace('-', '_');
        if (lines.TryGetValue(path, out var line)) line.Send(data);
        else if (notifying.Contains(path)) Change(path, CharacteristicFace, ("Value", VariantValue.Array(data)));
    }

    public void DropLink(Toy toy, string? reason = null) => EndLink(PathOf(toy));

    public ValueTask HandleMethodAsync(MethodContext context)
    {
        context.DisposesAsynchronously = true;
        var (path, method) = (context.Request.PathAsString!, context.Request.MemberAsString);
        var reader = context.Request.GetBodyReader();
        var (face, property) = method == "Set" ? (reader.ReadString(), reader.ReadString()) : ("", "");
        var value = method == "Set" ? reader.ReadVariantValue() : default;
        var data = method == "WriteValue" ? reader.ReadArrayOfByte() : [];
        Loop.Post(() =>
        {
            using (context)
            {
                if (Handle(path, method!, face, property, value, data) is { } error) context.ReplyError("org.bluez.Error.Failed", error);
                else if (method == "GetManagedObjects") ReplyObjects(context);
                else if (method is "AcquireWrite" or "AcquireNotify") ReplyLine(context, path, isOut: method == "AcquireWrite");
                else
                {
                    using var writer = context.CreateReplyWriter(null!);
                    context.Reply(writer.CreateMessage());
                }
            }
        });
        return default;
    }

    private Toy? Find(string characteristic) =>
        toys.FirstOrDefault(one => characteristic.StartsWith(one.Key, StringComparison.Ordinal)).Value;

    private IEnumerable<string> ListenedTo(Toy toy) => from service in toy.Services
                                                       from port in PortsOf(service.Uuid)
                                                       where port.NotifyValue
                                                       select $"{PathOf(toy)}/{service.Uuid.Replace('-', '_')}/{Name(port)}";

    private static GattCharacteristic[] PortsOf(string service) =>
        GattService.AllServices.First(one => one.Uuid.Equals(service, StringComparison.OrdinalIgnoreCase)).Characteristics;
    private static string Name(GattCharacteristic port) => port.Uuid.ToLowerInvariant().Replace('-', '_');
    private static string Plain(string path) => path.Replace('_', '-');

    private string PathOf(Toy toy) => toys.First(one => one.Value == toy).Key;

    private DBusConnection Open()
    {
        objects.Clear();
        notifying.Clear();
        isDiscovering = false;
        objects[Adapter] = new() { [AdapterFace] = new() { ["Powered"] = true } };
        var opened = new DBusConnection(bus.Address);
        Task.Run(async () =>
        {
            await opened.ConnectAsync();
            opened.AddMethodHandler(this);
            await opened.RequestNameAsync("org.bluez");
        }).Wait();
        return opened;
    }

    private string? Handle(string path, string method, string face, string property, VariantValue value, byte[] data)
    {
        switch (method)
        {
            case "StartDiscovery": isDiscovering = true; break;
            case "StopDiscovery": isDiscovering = false; break;
            case "Set": Change(path, face, (property, value)); break;
            case "StartNotify": Listen(path); break;
            case "Connect":
                if (!toys.TryGetValue(path, out var toy) || !toy.IsHeard || !connected.Add(toy)) return "The device does not answer.";
                Connections++;
                Change(path, DeviceFace, ("Connected", true));
                foreach (var service in toy.Services) AddService(path, service.Uuid);
                Change(path, DeviceFace, ("ServicesResolved", true));
                break;
            case "Disconnect": EndLink(path); break;
            case "WriteValue":
                if (Find(path) is not { IsConnected: true } to) return "Not connected";
                to.Receive(Plain(path.Split('/')[^2]), Plain(path.Split('/')[^1]), data);
                break;
        }
        return null;
    }

    /// <summary>Subscribes to a characteristic. A toy's link is up as soon as all its characteristics are subscribed to.</summary>
    private void Listen(string path)
    {
        notifying.Add(path);
        if (Find(path) is { IsConnected: false } device && ListenedTo(device).All(notifying.Contains)) device.LinkUp(this);
    }

    private void ReplyLine(MethodContext context, string path, bool isOut)
    {
        var ends = new int[2];
        if (SocketPair(domain: 1, type: 5, protocol: 0, ends) != 0) throw new InvalidOperationException("no sockets left");
        var ours = new Socket(new SafeSocketHandle(ends[0], ownsHandle: true));
        using var theirs = new SafeSocketHandle(ends[1], ownsHandle: true);
        using (var writer = context.CreateReplyWriter("hq"))
        {
            writer.WriteHandle(theirs);
            writer.WriteUInt16(Mtu);
            context.Reply(writer.CreateMessage());
        }
        if (isOut) HearLine(ours, path);
        else
        {
            lines[path] = ours;
            Listen(path);
        }
    }

    private async void HearLine(Socket line, string path)
    {
        using var end = line;
        var buffer = new byte[Mtu];
        var (service, characteristic) = (Plain(path.Split('/')[^2]), Plain(path.Split('/')[^1]));
        while (await line.ReceiveAsync(buffer).ConfigureAwait(false) is > 0 and var length)
        {
            var packet = buffer[..length];
            Loop.Post(() =>
            {
                HeardByLine.Add(packet);
                if (Find(path) is { IsConnected: true } to) to.Receive(service, characteristic, packet);
            });
        }
    }

    [DllImport("libc", EntryPoint = "socketpair")]
    private static extern int SocketPair(int domain, int type, int protocol, int[] ends);

    private void AddService(string device, string service)
    {
        var path = $"{device}/{service.Replace('-', '_')}";
        if (objects.ContainsKey(path)) return;
        Add(path, ServiceFace, new() { ["UUID"] = service, ["Device"] = new ObjectPath(device) });
        foreach (var port in PortsOf(service))
        {
            Dictionary<string, VariantValue> now = new() { ["UUID"] = port.Uuid, ["Service"] = new ObjectPath(path), ["MTU"] = Mtu };
            // A hand-driven clock cannot wait for packets on these sockets, so they are only offered in real time.
            if (!Clock.IsHandDriven) (now["WriteAcquired"], now["NotifyAcquired"]) = (false, false);
            Add($"{path}/{Name(port)}", CharacteristicFace, now);
        }
    }

    private void EndLink(string path)
    {
        if (!toys.TryGetValue(path, out var toy) || !connected.Remove(toy)) return;
        if (toy.IsConnected) toy.LinkDown();
        notifying.RemoveWhere(one => one.StartsWith(path, StringComparison.Ordinal));
        foreach (var line in lines.Keys.Where(one => one.StartsWith(path, StringComparison.Ordinal)).ToArray())
        {
            lines[line].Dispose();
            lines.Remove(line);
        }
        Change(path, DeviceFace, ("Connected", false), ("ServicesResolved", false));
    }

    private void EachFrame()
    {
        if (Clock.Now - lastLook < 0.1) return;
        lastLook = Clock.Now;
        foreach (var (path, toy) in toys)
        {
            if (!toy.IsHeard) EndLink(path);
            if (!isDiscovering || !toy.IsHeard || connected.Contains(toy)) continue;
            var heard = toy.Advertise();
            var data = new Dict<ushort, VariantValue> { [Maker] = VariantValue.Array(heard.ManufacturerData) }.AsVariantValue();
            (string, VariantValue)[] now = [("Name", heard.Name ?? ""), ("RSSI", (short)toy.Signal), ("ManufacturerData", data),
                ("UUIDs", VariantValue.Array(new[] { heard.Service }))];
            if (objects.ContainsKey(path)) Change(path, DeviceFace, now);
            else Add(path, DeviceFace, now.ToDictionary(static one => one.Item1, static one => one.Item2));
        }
    }

    private void Add(string path, string face, Dictionary<string, VariantValue> properties)
    {
        if (!objects.TryGetValue(path, out var faces)) objects[path] = faces = [];
        faces[face] = properties;
        Send("/", "org.freedesktop.DBus.ObjectManager", "InterfacesAdded", "oa{sa{sv}}", (ref MessageWriter writer) =>
        {
            writer.WriteObjectPath(path);
            WriteFaces(ref writer, new() { [face] = properties });
        });
    }

    private void Change(string path, string face, params (string Name, VariantValue Value)[] now)
    {
        if (!objects.TryGetValue(path, out var faces)) return;
        foreach (var (name, value) in now) faces[face][name] = value;
        Send(path, PropertiesFace, "PropertiesChanged", "sa{sv}as", (ref MessageWriter writer) =>
        {
            writer.WriteString(face);
            writer.WriteDictionary(now.ToDictionary(static one => one.Name, static one => one.Value));
            writer.WriteArray(Array.Empty<string>());
        });
    }

    private delegate void Write(ref MessageWriter writer);

    private void Send(string path, string face, string member, string signature, Write write)
    {
        var writer = connection.GetMessageWriter();
        writer.WriteSignalHeader(null, path, face, member, signature);
        write(ref writer);
        connection.TrySendMessage(writer.CreateMessage());
        writer.Dispose();
        if (Clock.IsHandDriven) Settle(connection);
    }

    /// <summary>Stops the hand-driven clock until all sent messages have been received.</summary>
    private static async void Settle(DBusConnection connection)
    {
        using var work = RealWork.Begin();
        try
        {
            await connection.ListServicesAsync().ConfigureAwait(false);
            await Task.Delay(1).ConfigureAwait(false);
        }
        catch (DBusExceptionBase) { } // the connection has just been closed
    }

    private void ReplyObjects(MethodContext context)
    {
        var writer = context.CreateReplyWriter("a{oa{sa{sv}}}");
        var start = writer.WriteDictionaryStart();
        foreach (var (path, faces) in objects)
        {
            writer.WriteDictionaryEntryStart();
            writer.WriteObjectPath(path);
            WriteFaces(ref writer, faces);
        }
        writer.WriteDictionaryEnd(start);
        context.Reply(writer.CreateMessage());
        writer.Dispose();
    }

    private static void WriteFaces(ref MessageWriter writer, OrderedDictionary<string, Dictionary<string, VariantValue>> faces)
    {
        var start = writer.WriteDictionaryStart();
        foreach (var (face, properties) in faces)
        {
            writer.WriteDictionaryEntryStart();
            writer.WriteString(face);
            writer.WriteDictionary(properties);
        }
        writer.WriteDictionaryEnd(start);
    }

    /// <summary>Starts a private message bus.</summary>
    public sealed class Bus : IDisposable
    {
        private readonly string folder = Directory.CreateTempSubdirectory("companion-bus-").FullName;
        private readonly Process daemon;

        public Bus()
        {
            Address = $"unix:path={Path.Combine(folder, "bus")}";
            string[] options = ["--session", "--nofork", "--nopidfile", "--address=" + Address, "--print-address"];
            daemon = Process.Start(new ProcessStartInfo("dbus-daemon", options)
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            })!;
            daemon.StandardOutput.ReadLine(); // the bus prints its address once it accepts connections
        }

        public string Address { get; }

        public void Dispose()
        {
            daemon.Kill();
            daemon.WaitForExit();
            Directory.Delete(folder, recursive: true);
        }
    }
}
