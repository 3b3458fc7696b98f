using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data;

/// <summary>
/// Reads and writes the user's data once on a background thread and discards the result. This makes the runtime compile the
/// code for the first real access, which would otherwise delay the loading bar by a tenth of a second.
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
