using Engine.Time;
using Newtonsoft.Json;

namespace LocalServices.Hosting;

/// <summary>What the host gives a service: its address, its data folder, the clock and the other services.</summary>
public sealed class ServiceContext
{
    private readonly ServiceHost host;
    private readonly Lock writing = new();

    internal ServiceContext(ServiceHost host, string name, string folder)
    {
        this.host = host;
        Folder = Path.Combine(folder, name);
        Address = host.AddressOf(name);
        Directory.CreateDirectory(Folder);
    }

    /// <summary>The service's own data folder. It outlives the program.</summary>
    public string Folder { get; }

    /// <summary>Where the service answers, without a slash at the end.</summary>
    public string Address { get; }

    /// <summary>The back end lives by the same clock as the app.</summary>
    public DateTime UtcNow => Clock.UtcNow;

    public T Other<T>() where T : ILocalService => host.Find<T>();

    /// <summary>A stored document, or none when there is none yet. A damaged one is set aside.</summary>
    public T? Read<T>(string file) where T : class
    {
        var path = Path.Combine(Folder, file);
        lock (writing)
        {
            if (!File.Exists(path)) return null;
            try { return JsonConvert.DeserializeObject<T>(File.ReadAllText(path)); }
            catch (JsonException)
            {
                File.Move(path, path + ".damaged", overwrite: true);
                return null;
            }
        }
    }

    public void Write<T>(string file, T document) where T : class
    {
        var path = Path.Combine(Folder, file);
        var text = JsonConvert.SerializeObject(document, Formatting.Indented);
        lock (writing)
        {
            File.WriteAllText(path + ".new", text);
            File.Move(path + ".new", path, overwrite: true);
        }
    }
}
