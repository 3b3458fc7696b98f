using System.Text;
using App.Data.Serialization;
using Engine.Storage;
using Foundation.Logging;
using Foundation.Text;
using Newtonsoft.Json.Linq;

namespace App.Data.UserData;

/// <summary>Loads, migrates and saves the data of all rooms.</summary>
public sealed class UserStateFile(string filename, ISerializer<UserStateStore> serializer) : KeptFile<UserStateStore>, IDisposable
{
    private const int LastOldVersion = 9;

    private readonly IMoskLogger logger = new MoskLogger<DataManager>();
    private LaterSave? later;

    protected override string Place => Path.Combine(Folders.Data, filename);

    /// <summary>
    /// Starts with new data, which skips parts of the introduction. The file is deleted unless it has data of accounts.
    /// </summary>
    public void Delete()
    {
        var next = UserStateStore.InitResetUserStateStore();
        var hasAccounts = next.TakeOver(Content);
        Replace(next, () =>
        {
            if (hasAccounts) Write(next);
            else serializer.Delete(filename, Folders.Data);
        });
    }

    public void Dispose() => later?.Dispose();

    protected override void HasMissed() => (later ??= new(SaveWaiting)).Ask();

    protected override UserStateStore Begin() => UserStateStore.InitResetUserStateStore();

    protected override UserStateStore? Read()
    {
        // The format of some values has changed between versions, so only the version is read first.
        if (serializer.LoadOverwrite<UserStateUpdater.AnyUserStateStore>(filename, Folders.Data, null) is not { } found) return null;
        if (found.UserStateVersion > UserStateStore.CurrentVersion) KeepVersion(found.UserStateVersion);
        var store = found.UserStateVersion <= LastOldVersion ? Migrate(found.UserStateVersion) : serializer.Load(filename, Folders.Data)!;
        store.ProcessPostLoad();
        logger.Debug("Loaded user state.");
        return store;
    }

    protected override UserStateStore Salvage(byte[] damaged)
    {
        var store = DamagedUserState.Salvage(Encoding.UTF8.GetString(damaged));
        store.ProcessPostLoad();
        return store;
    }

    protected override void Write(UserStateStore content)
    {
        content.PrepareForSave();
        serializer.Save(content, filename, Folders.Data);
        logger.Debug("Saved user state.");
    }

    protected override bool HasDamagedNames(string file, string copy) =>
        DamagedNames.AreIn<UserStateStore>(file, copy, PersistedFields.Settings);

    private UserStateStore Migrate(int version)
    {
        logger.Info("User data is outdated and needs to be updated...");
        var old = serializer.LoadOverwrite<JObject>(filename, Folders.Data, null)!;
        var store = serializer.Deserialize(UserStateUpdater.MigrateLocalData(version, $"{old}"));
        store.Unknown.Clear(); // values of the older version that nobody reads any more
        HasUnsaved = true;
        return store;
    }
}
