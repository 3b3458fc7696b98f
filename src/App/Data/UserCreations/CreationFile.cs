using App.Data.Serialization;
using Engine.Storage;
using Foundation.Logging;

namespace App.Data.UserCreations;

/// <summary>Loads and saves the creations. Their photos are stored beside the file.</summary>
public sealed class CreationFile(string filename, ISerializer<UserCreationDataStore> serializer) : KeptFile<UserCreationDataStore>
{
    private readonly IMoskLogger logger = new MoskLogger<DataManager>();

    protected override string Place => Path.Combine(Folders.Data, filename);

    public void Delete() => Replace(new(), () => serializer.Delete(filename, Folders.Data));

    protected override UserCreationDataStore? Read()
    {
        var (savedAt, store) = (File.GetLastWriteTimeUtc(Place), default(UserCreationDataStore));
        try
        {
            store = serializer.Load(filename, Folders.Data);
            store?.ProcessPostLoad(store.UserCreationDataVersion, DataManager.UserCreationDataVersion);
        }
        catch (Exception error) when (!IsKnown && !SafeFile.IsOutOfReach(error))
        {
            // A damaged file is set aside; the creations are restored from their photos, which are still intact.
            SafeFile.SetAside(Place, error);
            (savedAt, store) = (default, null);
        }
        return IsKnown ? store : WithLatePhotos(store, savedAt);
    }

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
            store.AddUserCreation(new(uid));
            HasUnsaved = true;
        }
        return store;
    }
}
