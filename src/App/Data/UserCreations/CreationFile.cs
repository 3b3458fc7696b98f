using App.Data.Serialization;
using Engine.Storage;
using Foundation.Logging;

namespace App.Data.UserCreations;

/// <summary>Loads and saves the creations. Their photos lie beside the file.</summary>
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
            // The photos are still whole, and what a child would miss most.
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

    /// <summary>The program may have ended between a photo and the file that tells of it. What was deleted is older than the file.</summary>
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
