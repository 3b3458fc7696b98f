using Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace App.Data.UserData;

/// <summary>All saved data of the user except the creations: the data of all rooms, side by side in one record.</summary>
public sealed class UserStateStore
{
    public const int CurrentVersion = 10;

    private readonly Dictionary<Type, IKept> parts = PartTypes.ToDictionary(type => type,
        type => (IKept)Activator.CreateInstance(type, nonPublic: true)!);

    [JsonProperty(Order = 1)] internal int UserStateVersion;

    /// <summary>Values of newer programs, which find them again when they read the file.</summary>
    [JsonExtensionData] internal IDictionary<string, JToken> Unknown { get; private set; } = new Dictionary<string, JToken>();

    internal static IReadOnlyList<Type> PartTypes { get; } = [
        .. HouseTypes.All.Where(type => type.IsClass && type.IsAssignableTo(typeof(IKept)))];

    public static UserStateStore InitResetUserStateStore()
    {
        var store = new UserStateStore();
        foreach (var part in store.parts.Values) part.BeginAgain();
        return store;
    }

    /// <summary>The data of which each account has its own.</summary>
    internal IEnumerable<IOwned> Owned => parts.Values.OfType<IOwned>();

    public T Get<T>() where T : class, IKept => (T)parts[typeof(T)];

    public void PrepareForSave() => UserStateVersion = CurrentVersion;

    public void ProcessPostLoad()
    {
        foreach (var part in parts.Values) part.Mend();
    }

    /// <summary>Takes over what a reset does not concern. Returns false if there is nothing.</summary>
    public bool TakeOver(UserStateStore before)
    {
        var hasAny = false;
        foreach (var (type, part) in parts) hasAny |= part.TakeOver(before.parts[type]);
        return hasAny;
    }

    internal IKept Get(Type part) => parts[part];
    internal void Put(IKept part) => parts[part.GetType()] = part;
}
