using App.Data.UserData;
using Engine.Storage;
using Foundation.Logging;

namespace App.Data.UserCreations;

/// <summary>The levels that the user has saved, and their photos. Callers save their changes with <see cref="Save"/>.</summary>
public sealed class CreationRoom : IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<DataManager>();
    private readonly CreationPhotos photos = new();
    private readonly CreationFile file;
    private readonly OwnerRoom owners;
    private readonly LaterSave later;

    public CreationRoom(CreationFile file, OwnerRoom owners) =>
        (this.file, this.owners, later) = (file, owners, new(() => photos.Save() & file.SaveWaiting()));

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => file.Content.GetUserCreations();

    /// <summary>Returns -1 if there are no creations.</summary>
    public int GetMostRecentUserCreationUid() => file.Content.GetMostRecentUserCreationUid();

    public UserCreation? GetUserCreation(int uid) => GetUserCreations().GetValueOrDefault(uid);

    /// <summary>Returns the number of the new creation, which is only kept in memory.</summary>
    public int SaveNewUserCreationCoinsOnly(int coinCount)
    {
        var uid = Add();
        GetUserCreations()[uid].CoinCount = coinCount;
        logger.Debug("Saved user creation without photo.");
        return uid;
    }

    /// <summary>Writes the photo immediately; the creation itself is written by <see cref="Save"/>.</summary>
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

    /// <summary>Returns the photo if there is no thumbnail.</summary>
    public UserGeneratedPhoto? FindThumbnail(string uid) => photos.Find(uid, thumbnail: true) ?? FindPhoto(uid);
    public bool UserCreationHasPhoto(int uid) => photos.Has(uid);

    /// <summary>Keeps the picture that is to be shared until it has arrived.</summary>
    /// <param name="attempt">See <see cref="UserCreationShareData.AttemptId"/>.</param>
    public void KeepCard(string attempt, UserGeneratedPhoto card) => photos.KeepCard(attempt, card);
    public UserGeneratedPhoto? FindCard(string attempt) => photos.FindCard(attempt);
    public void DeleteCard(string attempt) => photos.DeleteCard(attempt);

    /// <summary>Returns false if something could not be written; it is then kept in memory and saving is retried later.</summary>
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
        if (GetUserCreation(uid)?.ShareData is { AttemptId: { Length: > 0 } attempt }) photos.DeleteCard(attempt);
        file.Change(store => store.DeleteUserCreation(uid));
        var isSaved = file.Save();
        photos.Delete(uid);
        // On a full disk, deleting the photos may have freed the space for saving.
        if (!isSaved) isSaved = Save();
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}");
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}_thumb");
        return isSaved;
    }

    /// <summary>Whether another account than the one that is signed in has made the creation.</summary>
    /// <param name="maker">The nickname of its maker, if this device knows it.</param>
    public bool IsOthers(int uid, out string? maker)
    {
        maker = null;
        if (GetUserCreation(uid) is not { } creation || creation.BelongsTo(owners.SignedIn)) return false;
        maker = owners.GetName(creation.Owner);
        return true;
    }

    /// <summary>
    /// Deletes all creations except those of other accounts. If there are several, a creation without a maker may be anybody's, and stays.
    /// Saves.
    /// </summary>
    /// <param name="among">The creations from which to choose; null for all.</param>
    public void DeleteOwn(IReadOnlySet<int>? among)
    {
        var (account, isShared) = (owners.SignedIn, owners.Known.Count > 1);
        int[] own = [.. GetUserCreations().Values.Where(one => one.BelongsTo(account) && !(isShared && one.Owner.Length == 0))
            .Select(static one => one.GetUID()).Where(uid => among?.Contains(uid) != false)];
        if (own.Length == GetUserCreations().Count) DeleteAll();
        else foreach (var uid in own) DeleteUserCreation(uid);
    }

    /// <summary>Called when an account was deleted: its creations stay on the device and belong to nobody. Saves.</summary>
    public void Release(string account)
    {
        file.Change(store =>
        {
            foreach (var creation in store.GetUserCreations().Values)
            {
                if (creation.ShareData is { } share && share.UserId == account) photos.DeleteCard(share.AttemptId); // it may still wait
                creation.Release(account);
            }
        });
        Save();
    }

    private void DeleteAll()
    {
        photos.Forget();
        try { CreationPhotos.DeleteAllUserCreationPhotos(); }
        finally { file.Delete(); } // last: photos without the file would be taken for new creations
    }

    private int Add()
    {
        var creation = new UserCreation(DataUtility.GetUniqueID(GetUserCreations()), owners.SignedIn);
        photos.Delete(creation.GetUID()); // an unsaved creation with the same number may have left one
        file.Change(store => store.AddUserCreation(creation));
        return creation.GetUID();
    }
}
