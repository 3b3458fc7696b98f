/*
 * Serves adapters and toys as objects on a private D-Bus connection under the name org.bluez.
 * Incoming calls are posted to the engine's loop, where Answer runs them through Handle to the
 * adapter, device or property code and sends the reply or the refusal. EachFrame lets devices
 * appear, expire or lose their links as toys come and go. Searches, devices and objects are shared
 * by these paths, and Open builds them anew for each connection.
 */
using Engine.Time;
using FigureSimulator.Toys;
using Tmds.DBus.Protocol;

/// <summary>
/// Takes the place of the system's Bluetooth service on a private bus, with simulated toys in range. It answers, takes its time and
/// refuses as the real one is documented to do, as far as a program with toys can notice.
/// </summary>
internal sealed class BluetoothStandIn : IPathMethodHandler, IDisposable
{
    private const string First = "/org/bluez/hci0", AdapterFace = "org.bluez.Adapter1", Name = "org.bluez";
    private const double SecondsToSearch = 0.1, SecondsBetweenLooks = 0.1;

    private readonly PrivateBus bus;
    private readonly Toy[] inTheAir;
    private readonly IDisposable eachFrame;
    private readonly List<ToyDevice> devices = [];

    /// <summary>The programs that search, by adapter; false while a search begins.</summary>
    private readonly Dictionary<string, Dictionary<string, bool>> searches = [];
    private DBusConnection connection = null!;
    private BusObjects objects = null!;
    private double lastLook;

    public BluetoothStandIn(PrivateBus bus, params Toy[] inTheAir)
    {
        (this.bus, this.inTheAir) = (bus, inTheAir);
        Open();
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
    }

    /// <summary>The links with toys so far.</summary>
    public int Connections => devices.Sum(static device => device.Links);

    /// <summary>How often adapters report a toy that stands still; some take 15 seconds.</summary>
    public double SecondsBetweenReports { get; set; }

    /// <summary>
    /// True from the moment a search is asked for, even while it is still beginning and finds
    /// nothing yet.
    /// </summary>
    public bool IsSearching => searches.Values.Any(static programs => programs.Count > 0);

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
        // The toys outlive the service, and Open forgets the devices that held their links, so the
        // links are ended here first.
        foreach (var toy in inTheAir)
            if (toy.IsConnected) toy.LinkDown();
        // Closing the old connection frees the bus name for the new one to request.
        connection.Dispose();
        Open();
    }

    public void PlugIn(string adapter, bool isOn = true)
    {
        // The entry must exist as long as the adapter has devices, because EachFrame and
        // HandleAdapter look it up without checking.
        searches[adapter] = [];
        objects.Add(adapter, AdapterFace, new() { ["Powered"] = isOn, ["Discovering"] = false });
        // Each adapter gets its own device for each toy, so one toy can have several devices but
        // is linked through one at a time.
        devices.AddRange(inTheAir.Select(toy => new ToyDevice(objects, adapter, toy)));
    }

    public void PullOut(string adapter)
    {
        searches.Remove(adapter);
        foreach (var device in On(adapter)) device.Remove();
        devices.RemoveAll(device => device.Path.StartsWith(adapter, StringComparison.Ordinal));
        objects.Remove(adapter);
    }

    public void SwitchAdapter(bool on, string adapter = First)
    {
        objects.Change(adapter, AdapterFace, ("Powered", on));
        if (on) return;
        // Only emptied, not removed: the adapter can be searched with again once it is on, but
        // programs must ask anew.
        searches[adapter].Clear();
        foreach (var device in On(adapter)) device.EndLink();
    }

    /// <summary>
    /// Throws if the adapter has no such device. Restart makes new devices, so ask again after it
    /// instead of keeping the result.
    /// </summary>
    public ToyDevice DeviceOf(Toy toy, string adapter = First) => On(adapter).First(device => device.Toy == toy);

    /// <summary>Adds an object that is no valid toy.</summary>
    public void Shout(string path, string face, Dictionary<string, VariantValue> nonsense) => objects.Add(path, face, nonsense);

    public ValueTask HandleMethodAsync(MethodContext context)
    {
        // The call is answered after this method has returned, so the context must stay alive
        // until Answer disposes of it.
        context.DisposesAsynchronously = true;
        Loop.Post(() => Answer(context));
        return default;
    }

    private void Open()
    {
        // The local keeps the callbacks below tied to this connection even when Restart has put
        // another one into the field.
        var opened = connection = new(bus.Address);
        objects = new(opened);
        devices.Clear();
        searches.Clear();
        Task.Run(async () =>
        {
            await opened.ConnectAsync();
            opened.AddMethodHandler(this);
            await opened.AddMatchAsync(
                new() { Type = MessageType.Signal, Interface = "org.freedesktop.DBus", Member = "NameOwnerChanged" },
                static (message, _) =>
                {
                    var reader = message.GetBodyReader();
                    return (Name: reader.ReadString(), Before: reader.ReadString(), Now: reader.ReadString());
                },
                heard =>
                {
                    // A unique name such as :1.5 with an empty new owner means that a program has
                    // left. Changes of well-known names such as org.bluez are passed over.
                    if (heard is { HasValue: true, Value: { Name: [':', ..] name, Now: "" } }) Loop.Post(() => Lose(name));
                }, emitOnCapturedContext: false);
        }).Wait();
        PlugIn(First);
        // Requested last, so that a program that sees the name appear already finds the handler
        // and the first adapter in place.
        Task.Run(() => opened.RequestNameAsync(Name)).Wait();
    }

    /// <summary>
    /// The slash keeps hci1 from matching hci10. The result is a copy, so callers can change the
    /// list of devices while they walk through it.
    /// </summary>
    private ToyDevice[] On(string adapter) =>
        [.. devices.Where(device => device.Path.StartsWith(adapter + "/", StringComparison.Ordinal))];

    /// <summary>
    /// Calls that return a value reply by themselves; any other call that succeeds gets an empty
    /// reply here. A BusRefusal thrown by the handling code, before or after an await, becomes the
    /// D-Bus error reply.
    /// </summary>
    private async void Answer(MethodContext context)
    {
        using var answered = context;
        try
        {
            await Handle(context);
            if (!context.ReplySent) Reply(context);
        }
        catch (BusRefusal refusal) { context.ReplyError(refusal.Name, refusal.Message); }
    }

    private static void Reply(MethodContext context)
    {
        using var writer = context.CreateReplyWriter(null!);
        context.Reply(writer.CreateMessage());
    }

    /// <summary>
    /// Not async, since the reader is passed on by reference, which async methods do not allow.
    /// Arguments are therefore read here, in the order of the message body, before any waiting
    /// begins. Paths below a device, such as those of its characteristics, lead to that device by
    /// their beginning.
    /// </summary>
    private Task Handle(MethodContext context)
    {
        var (path, face, method) =
            (context.Request.PathAsString!, context.Request.InterfaceAsString!, context.Request.MemberAsString!);
        var reader = context.Request.GetBodyReader();
        if (method == "GetManagedObjects") objects.Describe(context);
        else if (face == "org.freedesktop.DBus.Properties")
            HandleProperty(context, path, face: reader.ReadString(), property: reader.ReadString(),
                value: method == "Set" ? reader.ReadVariantValue() : default(VariantValue?));
        else if (!objects.Has(path, face))
            throw new BusRefusal("org.freedesktop.DBus.Error.UnknownObject", $"Method \"{method}\" on interface \"{face}\" doesn't exist");
        else if (face == AdapterFace)
            return HandleAdapter(path, method, client: context.Request.SenderAsString!,
                device: method == "RemoveDevice" ? reader.ReadObjectPathAsString() : "");
        else if (devices.Find(one => path.StartsWith(one.Path, StringComparison.Ordinal)) is { } device)
            return HandleDevice(context, device, path, method, ref reader);
        return Task.CompletedTask;
    }

    private void HandleProperty(MethodContext context, string path, string face, string property, VariantValue? value)
    {
        if (objects.Find(path, face, property) is not { } known)
            throw new BusRefusal("org.freedesktop.DBus.Error.InvalidArgs", $"No such property '{property}'");
        // Powered is the one property whose setting has an effect; setting another known one is
        // merely acknowledged. Returning without a reply leaves it to Answer to send the empty
        // one.
        if (property == "Powered" && value is { } power) SwitchAdapter(power.GetBool(), path);
        if (value is not null) return;
        using var writer = context.CreateReplyWriter("v");
        writer.WriteVariant(known);
        context.Reply(writer.CreateMessage());
    }

    /// <summary>Each program can have one search. Until that has begun, all that it asks about it is refused.</summary>
    private async Task HandleAdapter(string adapter, string method, string client, string device)
    {
        if (method == "RemoveDevice")
        {
            // Each toy has a device from the start, but a program can remove it only while its
            // object is on the bus.
            if (devices.Find(one => one.Path == device) is not { } known || !objects.Has(device, ToyDevice.Face))
                throw new BusRefusal("DoesNotExist", "Does Not Exist");
            if (known.IsConnected) await known.Disconnect();
            known.Remove();
            return;
        }
        // Checked after RemoveDevice, which therefore also works while the adapter is off.
        if (objects.Find(adapter, AdapterFace, "Powered")!.Value.GetBool() is false) throw new BusRefusal("NotReady", "Resource Not Ready");
        var programs = searches[adapter];
        switch (method)
        {
            case "StartDiscovery":
                // Refuses a second start by the same program, whether its first search is still
                // beginning or already runs.
                if (!programs.TryAdd(client, false)) throw BusRefusal.InProgress;
                using (RealWork.WaitForClock()) await Frames.Delay(SecondsToSearch);
                // During the delay the program may have left the bus or the adapter may have been
                // switched off. Setting the value without this check would bring the ended search
                // back.
                if (programs.ContainsKey(client)) programs[client] = true;
                break;
            case "StopDiscovery":
                if (!programs.TryGetValue(client, out var hasBegun)) throw new BusRefusal("Failed", "No discovery started");
                if (!hasBegun) throw BusRefusal.InProgress;
                programs.Remove(client);
                // Other programs may still be searching; only when the last one stops do the
                // devices forget their signal.
                if (programs.Count == 0) Array.ForEach(On(adapter), static device => device.ForgetSignal());
                break;
        }
    }

    private static Task HandleDevice(MethodContext context, ToyDevice device, string path, string method, ref Reader reader)
    {
        var client = context.Request.SenderAsString!;
        switch (method)
        {
            case "Connect": return device.Connect();
            case "Disconnect": return device.Disconnect();
            case "StartNotify": return device.StartNotify(path, client);
            case "WriteValue":
                var (data, options) = (reader.ReadArrayOfByte(), reader.ReadDictionaryOfStringToVariantValue());
                return device.Write(path, data, isCommand: options["type"].GetString() == "command");
            case "AcquireWrite" or "AcquireNotify":
                var (line, mtu) = device.Acquire(path, client, isOut: method == "AcquireWrite");
                // The line is disposed of only after the reply that carries it has been handed
                // over.
                using (line)
                using (var writer = context.CreateReplyWriter("hq"))
                {
                    writer.WriteHandle(line);
                    writer.WriteUInt16(mtu);
                    context.Reply(writer.CreateMessage());
                }
                break;
        }
        return Task.CompletedTask;
    }

    /// <summary>A program has left the bus: its searches and subscriptions end, its links do not.</summary>
    private void Lose(string client)
    {
        foreach (var programs in searches.Values) programs.Remove(client);
        foreach (var device in devices) device.Lose(client);
    }

    private void EachFrame()
    {
        if (Clock.Now - lastLook < SecondsBetweenLooks) return;
        lastLook = Clock.Now;
        foreach (var device in devices)
        {
            if (!device.Toy.IsHeard) device.EndLink();
            // Cuts off the device's part: /org/bluez/hci0/dev_02_00_00_00_00_09 gives
            // /org/bluez/hci0.
            var adapter = device.Path[..device.Path.LastIndexOf('/')];
            // A toy linked through any adapter stops advertising on all of them, so every device
            // of the same toy is checked.
            var isAdvertising = device.Toy.IsHeard && !devices.Exists(one => one.Toy == device.Toy && one.IsConnected);
            // Only a search that has begun, marked true, lets a device be heard; one that is still
            // beginning does not count.
            if (isAdvertising && searches[adapter].ContainsValue(true)) device.Hear(SecondsBetweenReports);
            else device.Expire();
        }
    }
}
