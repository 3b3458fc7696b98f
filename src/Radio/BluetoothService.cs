using System.Net.Sockets;
using Engine.Time;
using Tmds.DBus.Protocol;

namespace Radio;

/// <summary>
/// The system's Bluetooth service. Methods are called on its objects; their signals arrive in order on the main thread. The
/// service may stop and start while the program runs.
/// </summary>
internal sealed class BluetoothService(string busAddress) : IDisposable
{
    public const string Adapter = "org.bluez.Adapter1", Device = "org.bluez.Device1", Characteristic = "org.bluez.GattCharacteristic1",
        GattService = "org.bluez.GattService1";
    public const string InProgress = "org.bluez.Error.InProgress";
    private const string Name = "org.bluez", Bus = "org.freedesktop.DBus", ObjectManager = Bus + ".ObjectManager",
        Properties = Bus + ".Properties";

    private static readonly KeyValuePair<string, VariantValue>[] asRequest = [new("type", "request")], asCommand = [new("type", "command")];

    private static readonly string[] rank = [Adapter, Device, GattService, Characteristic];

    private static readonly TimeSpan patienceAtEnd = TimeSpan.FromSeconds(1);

    private readonly DBusConnection connection = new(busAddress);
    private bool isThere, isOver;

    /// <summary>Raised with an object's path, a new interface of it, and the properties of that interface.</summary>
    public event Action<string, string, Dictionary<string, VariantValue>>? Added;

    /// <summary>
    /// Raised with the changed properties of an object's interface, and the names of those whose value is no longer known.
    /// </summary>
    public event Action<string, string, Dictionary<string, VariantValue>, string[]>? Changed;
    public event Action<string, string>? Removed;

    /// <summary>Raised after <see cref="Added"/> for all objects that the service had when it was found.</summary>
    public event Action? Listed;

    /// <summary>
    /// Raised when the service has stopped, and all its objects with it, or when it cannot be reached: then with the reason. It may return.
    /// </summary>
    public event Action<DBusExceptionBase?>? Gone;

    /// <summary>Whether the machine does not let this program use its Bluetooth.</summary>
    public static bool IsForbidden(DBusExceptionBase? error) =>
        error is DBusErrorReplyException { ErrorName: Bus + ".Error.AccessDenied" }
        || error?.InnerException is SocketException { SocketErrorCode: SocketError.AccessDenied };

    /// <exception cref="DBusExceptionBase">There is no bus, or it refuses the connection.</exception>
    public async Task Open()
    {
        using var work = RealWork.Begin();
        await connection.ConnectAsync();
        await Hear(new()
        {
            Type = MessageType.Signal,
            Sender = Name,
            Interface = ObjectManager,
            Member = "InterfacesAdded",
        }, static message =>
        {
            var reader = message.GetBodyReader();
            return (reader.ReadObjectPathAsString(), ReadFaces(ref reader));
        }, added => AddAll([added]));
        await Hear(new()
        {
            Type = MessageType.Signal,
            Sender = Name,
            Interface = ObjectManager,
            Member = "InterfacesRemoved",
        }, static message =>
        {
            var reader = message.GetBodyReader();
            return (Path: reader.ReadObjectPathAsString(), Faces: reader.ReadArrayOfString());
        }, removed =>
        {
            foreach (var face in removed.Faces) Removed?.Invoke(removed.Path, face);
        });
        await Hear(new()
        {
            Type = MessageType.Signal,
            Sender = Name,
            Interface = Properties,
            Member = "PropertiesChanged",
        }, static message =>
        {
            var reader = message.GetBodyReader();
            return (Path: message.PathAsString!, Face: reader.ReadString(), Now: reader.ReadDictionaryOfStringToVariantValue(),
                Unknown: reader.ReadArrayOfString());
        }, changed => Changed?.Invoke(changed.Path, changed.Face, changed.Now, changed.Unknown));
        await Hear(new()
        {
            Type = MessageType.Signal,
            Sender = Bus,
            Interface = Bus,
            Member = "NameOwnerChanged",
            Arg0 = Name,
        }, static message =>
        {
            var reader = message.GetBodyReader();
            reader.ReadString();
            reader.ReadString();
            return reader.ReadString() != ""; // the new owner
        }, hasOwner =>
        {
            if (hasOwner) LookAround().Unawaited();
            else Leave();
        });
        await LookAround();
    }

    /// <exception cref="DBusExceptionBase">The service refuses, and says why; or it has gone.</exception>
    public Task Call(string path, string face, string method) => Send(Message(path, face, method));

    /// <inheritdoc cref="Call(string, string, string)"/>
    /// <summary>Lets an adapter forget a device, with all that it has remembered of its services.</summary>
    public Task Remove(string device)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Name, device[..device.LastIndexOf('/')], Adapter, "RemoveDevice", "o");
        writer.WriteObjectPath(device);
        return Send(writer.CreateMessage());
    }

    /// <inheritdoc cref="Call(string, string, string)"/>
    /// <summary>With a list of options as the only argument.</summary>
    public Task Call(string path, string face, string method, Dictionary<string, VariantValue> options) =>
        Send(Message(path, face, method, options));

    /// <inheritdoc cref="Call(string, string, string)"/>
    /// <param name="isAnswered">Whether the device itself confirms it.</param>
    public Task Write(string characteristic, byte[] data, bool isAnswered)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Name, characteristic, Characteristic, "WriteValue", "aya{sv}");
        writer.WriteArray(data);
        writer.WriteDictionary(isAnswered ? asRequest : asCommand);
        return Send(writer.CreateMessage());
    }

    /// <summary>Acquires a characteristic's own line to or from the device; null if the service does not give it.</summary>
    /// <param name="method">"AcquireWrite" or "AcquireNotify".</param>
    public async Task<DirectLine?> Acquire(string characteristic, string method)
    {
        using var work = RealWork.Begin();
        try
        {
            return await connection.CallMethodAsync(Message(characteristic, Characteristic, method, []),
                static (message, _) =>
                {
                    var reader = message.GetBodyReader();
                    return reader.ReadHandle<SafeSocketHandle>() is { } line ? new DirectLine(line, reader.ReadUInt16()) : null;
                });
        }
        catch (DBusErrorReplyException) { return null; } // another program has it, or the device wants an answer to each packet
    }

    /// <inheritdoc cref="Call(string, string, string)"/>
    public Task Set(string path, string face, string property, VariantValue value)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Name, path, Properties, "Set", "ssv");
        writer.WriteString(face);
        writer.WriteString(property);
        writer.WriteVariant(value);
        return Send(writer.CreateMessage());
    }

    /// <inheritdoc cref="Call(string, string, string)"/>
    /// <summary>The length of the longest packet of a device's link, with its header. Old services do not tell it.</summary>
    public async Task<int> ReadMtu(string characteristic)
    {
        using var work = RealWork.Begin();
        return await connection.CallMethodAsync(Ask(), static (message, _) => (int)message.GetBodyReader().ReadVariantValue().GetUInt16());

        MessageBuffer Ask()
        {
            using var writer = connection.GetMessageWriter();
            writer.WriteMethodCallHeader(Name, characteristic, Properties, "Get", "ss");
            writer.WriteString(Characteristic);
            writer.WriteString("MTU");
            return writer.CreateMessage();
        }
    }

    /// <summary>
    /// Reports all objects of a device once more. The service may say that it knows what the device offers just before it reports that.
    /// </summary>
    /// <inheritdoc cref="Call(string, string, string)"/>
    public Task ListAgain(string device) =>
        ReadObjects(found => AddAll(found.Where(one => one.Path.StartsWith(device + "/", StringComparison.Ordinal))));

    /// <summary>Waits until the bus has passed on all that was sent, which would else be lost with the connection.</summary>
    public void Flush()
    {
        try { Task.Run(connection.ListServicesAsync).Wait(patienceAtEnd); }
        catch (AggregateException error) when (error.InnerException is DBusExceptionBase) { } // the bus has gone
    }

    public void Dispose()
    {
        isOver = true;
        connection.Dispose();
    }

    private async Task LookAround()
    {
        try
        {
            await ReadObjects(found =>
            {
                isThere = true;
                AddAll(found);
                Listed?.Invoke();
            });
        }
        catch (DBusErrorReplyException error) { Post(() => Leave(error)); } // the service does not run, and a signal will report its start
    }

    /// <summary>Reads all objects. That happens in the order of the signals, so that nothing newer is overwritten.</summary>
    private async Task ReadObjects(Action<List<(string Path, Dictionary<string, Dictionary<string, VariantValue>> Faces)>> act)
    {
        using var work = RealWork.Begin();
        await connection.CallMethodAsync(Message("/", ObjectManager, "GetManagedObjects"), (message, _) =>
        {
            var found = new List<(string, Dictionary<string, Dictionary<string, VariantValue>>)>();
            var reader = message.GetBodyReader();
            var end = reader.ReadDictionaryStart();
            while (reader.HasNext(end)) found.Add((reader.ReadObjectPathAsString(), ReadFaces(ref reader)));
            Post(() => act(found));
            return true;
        });
    }

    private void Leave(DBusExceptionBase? error = null)
    {
        isThere = false;
        Gone?.Invoke(error);
    }

    private async Task Send(MessageBuffer message)
    {
        // A call would start the service again, although somebody has stopped it.
        if (!isThere) throw new DBusConnectionClosedException("The Bluetooth service has gone.");
        using (RealWork.Begin()) await connection.CallMethodAsync(message);
    }

    private MessageBuffer Message(string path, string face, string method)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Name, path, face, method);
        return writer.CreateMessage();
    }

    private MessageBuffer Message(string path, string face, string method, Dictionary<string, VariantValue> options)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Name, path, face, method, "a{sv}");
        writer.WriteDictionary(options);
        return writer.CreateMessage();
    }

    private async Task Hear<T>(MatchRule rule, Func<Message, T> read, Action<T> act) =>
        await connection.AddMatchAsync(rule, (message, _) => read(message),
            heard =>
            {
                if (heard.HasValue) Post(() => act(heard.Value));
                else Post(() => Leave());
            }, emitOnCapturedContext: false, ObserverFlags.EmitOnConnectionClosed);

    private void Post(Action action) => Loop.Post(() =>
    {
        if (!isOver) action();
    });

    private void AddAll(IEnumerable<(string Path, Dictionary<string, Dictionary<string, VariantValue>> Faces)> found)
    {
        // Objects to which others belong come first. A bad object loses only itself.
        foreach (var (path, face, properties) in found.SelectMany(static one => one.Faces,
            static (one, face) => (one.Path, Face: face.Key, face.Value)).OrderBy(static one => Array.IndexOf(rank, one.Face)))
            Guard.Run(() => Added?.Invoke(path, face, properties), this);
    }

    private static Dictionary<string, Dictionary<string, VariantValue>> ReadFaces(ref Reader reader)
    {
        var faces = new Dictionary<string, Dictionary<string, VariantValue>>();
        var end = reader.ReadDictionaryStart();
        while (reader.HasNext(end)) faces[reader.ReadString()] = reader.ReadDictionaryOfStringToVariantValue();
        return faces;
    }
}
