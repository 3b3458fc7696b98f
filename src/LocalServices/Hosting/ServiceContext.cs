using System.Text;
using Engine.Storage;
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

    /// <summary>The services use the same clock as the app.</summary>
    public DateTime UtcNow => Clock.UtcNow;

    public T Other<T>() where T : ILocalService => host.Find<T>();
    public string AddressOf<T>() where T : ILocalService => host.AddressOf(Other<T>().Name);

    /// <summary>
    /// Reads a stored document; null when there is none yet. A damaged one is replaced by its copy. While the file cannot be
    /// opened, this throws and the request fails, so that the next one finds everything as it was.
    /// </summary>
    public T? Read<T>(string file) where T : class
    {
        lock (writing)
            return SafeFile.Read(Path.Combine(Folder, file), static bytes =>
                JsonConvert.DeserializeObject<T>(Encoding.UTF8.GetString(bytes)) ?? throw new JsonException("It is empty."));
    }

    public void Write<T>(string file, T document) where T : class
    {
        lock (writing)
        {
            SafeFile.Write(Path.Combine(Folder, file), JsonConvert.SerializeObject(document, Formatting.Indented));
            SafeFile.KeepCopy(Path.Combine(Folder, file));
        }
    }

    public void Delete(string file)
    {
        lock (writing) SafeFile.Delete(Path.Combine(Folder, file));
    }
}
