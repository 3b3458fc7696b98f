using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data;

/// <summary>
/// Reads and writes the user's data once for nothing, beside the main thread. The runtime compiles on the way what the
/// first real reading needs; done there, it would hold up the loading bar for a tenth of a second.
/// </summary>
internal static class DataRehearsal
{
    public static async Task Run()
    {
        using var work = RealWork.Begin();
        await Task.Run(static () =>
        {
            new MoskContentDataStore().LoadAll();
            Repeat(new UserStateStore());
            Repeat(new UserCreationDataStore());
        });
    }

    private static void Repeat<T>(T record) where T : class =>
        new JSONSerializer<T>().Deserialize(JsonConvert.SerializeObject(record, PersistedFields.Settings));
}
