using System.Security.Cryptography;
using LocalServices.Hosting;

namespace LocalServices.Identity;

/// <summary>Keeps things for a short time under names that cannot be guessed.</summary>
internal sealed class Waiting<T>(ServiceContext context, TimeSpan lifetime) where T : class
{
    private readonly Dictionary<string, (T Thing, DateTime Ends)> all = [];

    public IReadOnlyList<T> All
    {
        get { lock (all) return [.. all.Values.Where(one => one.Ends > context.UtcNow).Select(one => one.Thing)]; }
    }

    public string Add(T thing)
    {
        var name = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        FindOrAdd(name, () => thing);
        return name;
    }

    public T FindOrAdd(string name, Func<T> make)
    {
        lock (all)
        {
            if (Find(name) is { } known) return known;
            foreach (var (old, (_, ends)) in all)
                if (ends <= context.UtcNow) all.Remove(old);
            var thing = make();
            all[name] = (thing, context.UtcNow + lifetime);
            return thing;
        }
    }

    /// <summary>Leaves the entry in place: people go back and forth between pages.</summary>
    public T? Find(string? name)
    {
        lock (all) return name is not null && all.TryGetValue(name, out var found) && found.Ends > context.UtcNow ? found.Thing : null;
    }

    public T? Take(string? name)
    {
        lock (all)
        {
            var found = Find(name);
            if (found is not null) all.Remove(name!);
            return found;
        }
    }
}
