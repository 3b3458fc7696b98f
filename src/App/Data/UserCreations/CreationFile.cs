using App.Data.Serialization;
using App.Data.UserData;
using Engine.Storage;
using Foundation.Logging;
using Foundation.Text;

namespace App.Data.UserCreations;

/// <summary>Loads and saves the creations. Their photos are stored beside the file.</summary>
public sealed class CreationFile(string filename, ISerializer<UserCreationDataStore> serializer, OwnerRoom owners)
    : KeptFile<UserCreationDataStore>
{
    private readonly IMoskLogger logger = new MoskLogger<DataManager>();

    protected override string Place => Path.Combine(Folders.Data, filename);

    public void Delete() => Replace(new(), () => serializer.Delete(filename, Folders.Data));

    protected override UserCreationDataStore? Read()
    {
        var savedAt = File.GetLastWriteTimeUtc(Place);
        var store = serializer.Load(filename, Folders.Data);
        store?.ProcessPostLoad(store.UserCreationDataVersion, UserCreationDataStore.CurrentVersion);
        if (store?.UserCreationDataVersion > UserCreationDataStore.CurrentVersion) KeepVersion(store.UserCreationDataVersion);
        return IsKnown ? store : WithLatePhotos(store, savedAt);
    }

    /// <summary>Restores the creations from their photos, which are separate files.</summary>
    protected override UserCreationDataStore? Salvage(byte[] damaged) => WithLatePhotos(null, default);

    protected override bool HasDamagedNames(string file, string copy) =>
        DamagedNames.AreIn<UserCreationDataStore>(file, copy, PersistedFields.Settings);

    protected override void Write(UserCreationDataStore content)
    {
        content.PrepareForSave();
        serializer.Save(content, filename, Folders.Data);
        logger.Debug("Saved user creation data.");
    }

    /// <summary>
    /// Adds creations for photos that are newer than the file: the program may have ended after a photo was written and
    /// before the file was. Photos of deleted creations are older than the file.
    /// </summary>
    private UserCreationDataStore? WithLatePhotos(UserCreationDataStore? store, DateTime savedAt)
    {
        foreach (var uid in CreationPhotos.TakenSince(savedAt))
        {
            store ??= new();
            if (store.GetUserCreations().ContainsKey(uid)) continue;
            store.AddUserCreation(new(uid, owners.SignedIn));
            HasUnsaved = true;
        }
        return store;
    }
}
