using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using App.Data.UserCreations;
using App.Game;
using App.UI.Navigation;
using App.Utility.Sharing;
using Engine.Storage;

namespace App.Data;

// The levels that the user keeps, and their photos.
public sealed partial class DataManager
{
    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => UserCreationData.GetUserCreations();
    public int GetUserCreationCount() => UserCreationData.GetUserCreationCount();
    public int GetMostRecentUserCreationUid() => UserCreationData.GetMostRecentUserCreationUid();
    public UserCreation GetUserCreation(int uid) => UserCreationData.GetUserCreation(uid);
    public void SetUserCreationTitle(int uid, string title) => GetUserCreation(uid).Title = title;

    public void SaveUserCreationDataStore()
    {
        UserCreationData.PrepareForSave();
        userCreationDataSerializer.Save(UserCreationData, persistentUserCreationDataFilename, Folders.Data);
        logger.Debug("Saved user creation data.");
    }

    [MemberNotNull(nameof(userCreationDataStore))]
    public void LoadUserCreationDataStore()
    {
        var hadFile = File.Exists(Path.Combine(Folders.Data, persistentUserCreationDataFilename));
        var loaded = Read(persistentUserCreationDataFilename, () =>
        {
            var store = userCreationDataSerializer.Load(persistentUserCreationDataFilename, Folders.Data);
            store?.ProcessPostLoad(store.UserCreationDataVersion, UserCreationDataVersion);
            return store;
        });
        // New creations would take the numbers of those in the bad file, and with them their photos.
        if (hadFile && loaded is null && userCreationDataStore is null) SetPhotosAside();
        userCreationDataStore = loaded ?? userCreationDataStore ?? new();
    }

    public void DeleteUserCreationDataStore()
    {
        userCreationDataSerializer.Delete(persistentUserCreationDataFilename, Folders.Data);
        userCreationDataStore = null;
        DeleteAllUserCreationPhotos();
    }

    public void SaveNewUserCreationCoinsOnly(int coinCount)
    {
        AddUserCreation().CoinCount = coinCount;
        logger.Debug("Saved user creation without photo.");
    }

    public void SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        var path = WritePhoto(AddUserCreation().GetUID(), photo, thumbnail);
        logger.Debug($"Saved user creation with photo. Path: {path}.");
    }

    public void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        var path = WritePhoto(uid, photo, thumbnail);
        logger.Debug($"Updated user creation. Path: {path}.");
    }

    public bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo) => LoadPicture(uid, thumbnail: false, out photo);

    public bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail) =>
        LoadPicture(uid, thumbnail: true, out thumbnail) || LoadUserCreationPhoto(uid, out thumbnail);

    public bool UserCreationHasPhoto(int uid) => File.Exists(PathOf(uid));

    public void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection)
    {
        var creation = GetUserCreation(uid);
        var figures = collection.FigureLevelPlayEvents;
        creation.GameEventList = figures is [var first, ..] ? [.. first.LevelPlayGameEvents.Union(figures[^1].LevelPlayGameEvents)] : [];
        creation.CustomBlockSettings = figures is [var owner, ..] ? owner.CustomBlockSettings : [];
    }

    public void DeleteUserCreation(int uid)
    {
        UserCreationData.DeleteUserCreation(uid);
        SaveUserCreationDataStore();
        DeleteFile(PathOf(uid));
        DeleteFile(PathOf(uid, thumbnail: true));
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}");
        NavigationEventBus.OnCreationDeleted.Publish($"{uid}_thumb");
    }

    /// <summary>Where a photo lies, or all of them for the empty text; none for what is no creation's number.</summary>
    public static string? GetUserCreationFilePath(string? uid, bool thumbnail)
    {
        var folder = Path.Combine(Folders.Data, "usercreations");
        if (string.IsNullOrEmpty(uid)) return folder;
        if (!int.TryParse(uid, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)) return null;
        return Path.Combine(folder, $"{number}{(thumbnail ? "_thumb" : "")}.png");
    }

    public static void DeleteAllUserCreationPhotos()
    {
        var folder = GetUserCreationFilePath(null, thumbnail: false)!;
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
    }

    private void DeleteFile(string path)
    {
        if (!File.Exists(path))
        {
            logger.Error("Trying to delete non-existing file " + path);
            return;
        }
        File.Delete(path);
        logger.Debug("Deleted " + path);
    }

    private static string PathOf(int uid, bool thumbnail = false) => GetUserCreationFilePath($"{uid}", thumbnail)!;

    private UserCreation AddUserCreation()
    {
        var uid = UserCreationData.AddUserCreation();
        // A creation that was never saved may have had the same number and left its photo.
        foreach (var left in (string[])[PathOf(uid), PathOf(uid, thumbnail: true)])
            if (File.Exists(left)) File.Delete(left);
        return GetUserCreation(uid);
    }

    /// <summary>Answers where the thumbnail lies.</summary>
    private static string WritePhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        SafeFile.Write(PathOf(uid), photo.Bytes);
        var path = PathOf(uid, thumbnail: true);
        SafeFile.Write(path, thumbnail.Bytes);
        return path;
    }

    private static bool LoadPicture(string uid, bool thumbnail, [NotNullWhen(true)] out UserGeneratedPhoto? picture)
    {
        picture = uid.Length > 0 && GetUserCreationFilePath(uid, thumbnail) is { } path && File.Exists(path) ? new(File.ReadAllBytes(path)) : null;
        return picture is not null;
    }

    private static void SetPhotosAside()
    {
        var folder = GetUserCreationFilePath(null, thumbnail: false)!;
        if (!Directory.Exists(folder)) return;
        var place = Enumerable.Range(1, int.MaxValue).Select(number => $"{folder}.unreadable{number}").First(path => !Directory.Exists(path));
        Directory.Move(folder, place);
    }
}
