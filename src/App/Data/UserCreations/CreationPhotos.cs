using System.Globalization;
using Engine.Storage;
using Foundation.Logging;

namespace App.Data.UserCreations;

/// <summary>Stores the photos and thumbnails of creations. A picture that cannot be written stays in memory until it can.</summary>
internal sealed class CreationPhotos
{
    private readonly IMoskLogger logger = new MoskLogger<DataManager>();
    private readonly Dictionary<string, UserGeneratedPhoto> waiting = [];

    private static string Folder => Path.Combine(Folders.Data, "usercreations");

    /// <summary>
    /// Returns the path of a photo, the folder of all photos if <paramref name="uid"/> is empty, or null if it is not a
    /// number.
    /// </summary>
    public static string? PathOf(string? uid, bool thumbnail)
    {
        if (string.IsNullOrEmpty(uid)) return Folder;
        return int.TryParse(uid, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)
            ? PathOf(number, thumbnail)
            : null;
    }

    public static string PathOf(int uid, bool thumbnail) => Path.Combine(Folder, $"{uid}{(thumbnail ? "_thumb" : "")}.png");

    /// <summary>Returns the numbers of all photos on the disk that were written since <paramref name="time"/>, the oldest first.</summary>
    public static IEnumerable<int> TakenSince(DateTime time) => !Directory.Exists(Folder) ? [] :
        from file in new DirectoryInfo(Folder).GetFiles("*.png")
        where file.LastWriteTimeUtc >= time
            && int.TryParse(Path.GetFileNameWithoutExtension(file.Name), NumberStyles.None, CultureInfo.InvariantCulture, out _)
        orderby file.LastWriteTimeUtc
        select int.Parse(Path.GetFileNameWithoutExtension(file.Name), CultureInfo.InvariantCulture);

    public static void DeleteAllUserCreationPhotos()
    {
        if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
        Directory.CreateDirectory(Folder);
    }

    public UserGeneratedPhoto? Find(string uid, bool thumbnail) =>
        uid.Length > 0 && PathOf(uid, thumbnail) is { } path ? Find(path) : null;

    public bool Has(int uid) => PathOf(uid, thumbnail: false) is var path && (waiting.ContainsKey(path) || File.Exists(path));

    /// <summary>Writes both pictures and returns the path of the thumbnail.</summary>
    public string Keep(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail)
    {
        var path = PathOf(uid, thumbnail: true);
        (waiting[PathOf(uid, thumbnail: false)], waiting[path]) = (photo, thumbnail);
        Save();
        return path;
    }

    /// <summary>Writes the picture that is to be shared in an attempt.</summary>
    public void KeepCard(string attempt, UserGeneratedPhoto card)
    {
        waiting[CardOf(attempt)] = card;
        Save();
    }

    public UserGeneratedPhoto? FindCard(string attempt) => Find(CardOf(attempt));
    public void DeleteCard(string attempt) => DeleteFile(CardOf(attempt));

    /// <summary>Writes all waiting pictures. Returns false if some could not be written.</summary>
    public bool Save()
    {
        foreach (var (path, photo) in waiting.ToList())
            if (SafeFile.TryWrite(path, photo.Bytes)) waiting.Remove(path);
        return waiting.Count == 0;
    }

    public void Forget() => waiting.Clear();

    /// <summary>Deletes the creation's photo, if there is one.</summary>
    public void Delete(int uid)
    {
        DeleteFile(PathOf(uid, thumbnail: false));
        DeleteFile(PathOf(uid, thumbnail: true));
    }

    private static string CardOf(string attempt) => Path.Combine(Folder, $"{Path.GetFileName(attempt)}_card.png");

    private UserGeneratedPhoto? Find(string path) =>
        waiting.GetValueOrDefault(path) ?? SafeFile.TryRead(path, static bytes => new UserGeneratedPhoto(bytes));

    private void DeleteFile(string path)
    {
        if (!waiting.Remove(path) && !File.Exists(path))
        {
            logger.Info("Trying to delete non-existing file " + path);
            return;
        }
        try
        {
            File.Delete(path);
            logger.Debug("Deleted " + path);
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { logger.Error($"{path} cannot be deleted.", error); }
    }
}
