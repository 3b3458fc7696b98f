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
        try
        {
            var store = serializer.Load(filename, Folders.Data);
            store?.ProcessPostLoad(store.UserCreationDataVersion, DataManager.UserCreationDataVersion);
            return store;
        }
        catch (Exception error) when (!IsKnown && !SafeFile.IsOutOfReach(error))
        {
            // New creations will take the numbers of those in the bad file, and must not get their photos.
            CreationPhotos.SetAside(error);
            throw;
        }
    }

    protected override void Write(UserCreationDataStore content)
    {
        content.PrepareForSave();
        serializer.Save(content, filename, Folders.Data);
        logger.Debug("Saved user creation data.");
    }
}
