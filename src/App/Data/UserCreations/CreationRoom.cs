using App.Creations;
using App.Data.Serialization;
using App.UI.Navigation;
using Foundation.Logging;

namespace App.Data.UserCreations;

/// <summary>
/// The levels that the user keeps, and their photos. Whoever changes one saves with <see cref="Save"/>: screens read
/// everything anew, and what nobody wanted saved is gone then.
/// </summary>
public sealed class CreationRoom : IDisposable
{
    /// <summary>While the file cannot be opened, nobody knows which numbers, and which photos, are taken.</summary>
    private const int FirstNumberBesideTheFile = 1_000_000;

    private readonly IMoskLogger logger = new MoskLogger<DataManager>();
    private readonly CreationPhotos photos = new();
    private readonly CreationFile file;
    private readonly LaterSave later;

    public CreationRoom(CreationFile file) => (this.file, later) = (file, new(() => photos.Save() & file.SaveWaiting()));

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => file.Content.GetUserCreations();

    /// <summary>-1 when there is none.</summary>
    public int GetMostRecentUserCreationUid() => file.Content.GetMostRecentUserCreationUid();

    public UserCreation? GetUserCreation(int uid) => GetUserCreations().GetValueOrDefault(uid);

    /// <summary>Answers the new creation's number. It is in memory only.</summary>
    public int SaveNewUserCreationCoinsOnly(int coinCount)
    {
        var uid = Add();
        GetUserCreations()[uid].CoinCount = coinCount;
        logger.Debug("Saved user creation without photo.");
        return uid;
    }

    /// <summary>Writes the photo at once; the creation itself waits for <see cref="Save"/>.</summary>
    public int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        var uid = Add();
        var path = photos.Keep(uid, photo, thumbnail);
        logger.Debug($"Saved user creation with photo. Path: {path}.");
        return uid;
    }

    public void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        var path = photos.Keep(uid, photo, thumbnail);
        logger.Debug($"Updated user creation. Path: {path}.");
    }

    public UserGeneratedPhoto? FindPhoto(string uid) => photos.Find(uid, thumbnail: false);

    /// <summary>The photo where there is no thumbnail.</summary>
    public UserGeneratedPhoto? FindThumbnail(string uid) => photos.Find(uid, thumbnail: true) ?? FindPhoto(uid);
    public bool UserCreationHasPhoto(int uid) => photos.Has(uid);

    /// <summary>False if something could not be written; it is all still there then, and tried again by and by.</summary>
    public bool Save()
    {
        var isSaved = photos.Save() & file.Save();
        if (!isSaved) later.Ask();
        return isSaved;
    }

    public void Dispose() => later.Dispose();
    public void Load() => file.Load();

    /// <summary>Saves.</summary>
    public bool DeleteUserCreation(int uid)
    {
        file.Change(store => store.DeleteUserCreation(uid));
        var isSaved = file.Save();
        photos.Delete(uid, thumbnail: false);
        photos.Delete(uid, thumbnail: true);
        // On a full disk there is room only now.
        if (!isSaved) isSaved = Save();
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}");
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}_thumb");
        return isSaved;
    }

    public void DeleteAll()
    {
        photos.Forget();
        try { CreationPhotos.DeleteAllUserCreationPhotos(); }
        finally { file.Delete(); } // last: photos without it would be taken for new ones
    }

    private int Add()
    {
        var creation = new UserCreation(DataUtility.GetUniqueID(GetUserCreations(), file.TryReach() ? 0 : FirstNumberBesideTheFile));
        photos.DeleteLeft(creation.GetUID());
        file.Change(store => store.AddUserCreation(creation));
        return creation.GetUID();
    }
}
