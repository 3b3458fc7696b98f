using Engine.Time;
using Tmds.DBus.Protocol;

/// <summary>The objects of a service on a bus. Every change of them is sent to all listeners.</summary>
internal sealed class BusObjects(DBusConnection connection)
{
    private const string Manager = "org.freedesktop.DBus.ObjectManager", Properties = "org.freedesktop.DBus.Properties";

    private readonly OrderedDictionary<string, OrderedDictionary<string, Dictionary<string, VariantValue>>> all = [];

    /// <summary>News of added objects that nobody has been told yet; null while they are told at once.</summary>
    private List<Action>? held;

    private delegate void Write(ref MessageWriter writer);

    public bool Has(string path, string face) => all.TryGetValue(path, out var faces) && faces.ContainsKey(face);

    public VariantValue? Find(string path, string face, string property) =>
        Has(path, face) && all[path][face].TryGetValue(property, out var value) ? value : default(VariantValue?);

    public void Add(string path, string face, Dictionary<string, VariantValue> properties)
    {
        if (!all.TryGetValue(path, out var faces)) all[path] = faces = [];
        faces[face] = properties;
        if (held is null) Tell();
        else held.Add(Tell);

        void Tell() => Send("/", Manager, "InterfacesAdded", "oa{sa{sv}}", (ref MessageWriter writer) =>
        {
            writer.WriteObjectPath(path);
            WriteFaces(ref writer, new() { [face] = properties });
        });
    }

    /// <summary>Keeps the news of added objects back until <see cref="TellHeldNews"/>; who asks for all objects gets them.</summary>
    public void HoldNews() => held ??= [];

    public void TellHeldNews()
    {
        var news = held ?? [];
        held = null;
        try { news.ForEach(static tell => tell()); }
        catch (ObjectDisposedException) { } // the service has ended before it could tell
    }

    /// <summary>Removes an object and all below it.</summary>
    public void Remove(string path)
    {
        TellHeldNews();
        foreach (var gone in all.Keys.Where(one => one == path || one.StartsWith(path + "/", StringComparison.Ordinal)).Reverse().ToArray())
        {
            all.Remove(gone, out var faces);
            Send("/", Manager, "InterfacesRemoved", "oas", (ref MessageWriter writer) =>
            {
                writer.WriteObjectPath(gone);
                writer.WriteArray(faces!.Keys.Append(Properties).ToArray());
            });
        }
    }

    public void Change(string path, string face, params (string Name, VariantValue Value)[] now)
    {
        foreach (var (name, value) in now) all[path][face][name] = value;
        TellChange(path, face, now.ToDictionary(static one => one.Name, static one => one.Value), []);
    }

    /// <summary>Takes properties back whose values are no longer known.</summary>
    public void Forget(string path, string face, params string[] names)
    {
        foreach (var name in names) all[path][face].Remove(name);
        TellChange(path, face, [], names);
    }

    public void Describe(MethodContext context)
    {
        var writer = context.CreateReplyWriter("a{oa{sa{sv}}}");
        var start = writer.WriteDictionaryStart();
        foreach (var (path, faces) in all)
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

    private void TellChange(string path, string face, Dictionary<string, VariantValue> now, string[] unknown) =>
        Send(path, Properties, "PropertiesChanged", "sa{sv}as", (ref MessageWriter writer) =>
        {
            writer.WriteString(face);
            writer.WriteDictionary(now);
            writer.WriteArray(unknown);
        });

    private void Send(string path, string face, string member, string signature, Write write)
    {
        var writer = connection.GetMessageWriter();
        writer.WriteSignalHeader(null, path, face, member, signature);
        write(ref writer);
        connection.TrySendMessage(writer.CreateMessage());
        writer.Dispose();
        if (Clock.IsHandDriven) Settle(connection);
    }
}
