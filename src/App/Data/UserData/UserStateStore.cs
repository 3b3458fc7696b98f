using Engine;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>All that the app remembers of its user but the saved creations: what the rooms keep, side by side in one record.</summary>
public sealed class UserStateStore
{
    public const int CurrentVersion = 10;

    private readonly Dictionary<Type, IKept> parts = PartTypes.ToDictionary(type => type, type => (IKept)Activator.CreateInstance(type, nonPublic: true)!);

    [JsonProperty(Order = 1)] internal int UserStateVersion;

    internal static IReadOnlyList<Type> PartTypes { get; } = [.. HouseTypes.All.Where(type => type.IsClass && type.IsAssignableTo(typeof(IKept)))];

    public static UserStateStore InitResetUserStateStore()
    {
        var store = new UserStateStore();
        foreach (var part in store.parts.Values) part.BeginAgain();
        return store;
    }

    public T Get<T>() where T : class, IKept => (T)parts[typeof(T)];

    public void PrepareForSave() => UserStateVersion = CurrentVersion;

    public void ProcessPostLoad()
    {
        foreach (var part in parts.Values) part.Mend();
    }

    internal IKept Get(Type part) => parts[part];
}
