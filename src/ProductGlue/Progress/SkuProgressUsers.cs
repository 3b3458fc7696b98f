using Engine.Storage;
using InstructionsPlatform.Settings;
using ModelToolkit.Utilities;
using Newtonsoft.Json;

namespace ProductGlue.Progress;

/// <summary>
/// Hands progress from one user to another. Callers flush the preferences, so that all changes reach the disk together and nothing gets
/// lost or counts twice if the program ends meanwhile.
/// </summary>
public static class SkuProgressUsers
{
    /// <summary>Stands for nobody: the user of programs without accounts, and of those in which no user is signed in.</summary>
    public static readonly string Nobody = $"{Guid.Empty}";

    /// <summary>Replaces the progress of one user by a copy of another one's.</summary>
    public static void Copy(string from, string to) => Copy(from, to, static _ => true);

    /// <inheritdoc cref="Copy(string, string)"/>
    /// <param name="isWanted">Whether the progress in a set is copied, too.</param>
    public static void Copy(string from, string to, Predicate<string> isWanted)
    {
        Delete(to);
        var sets = SetsOf(from).FindAll(isWanted);
        foreach (var set in sets) SavedValues.Set(RecordOf(to, set), SavedValues.Text(RecordOf(from, set)));
        KeepList(to, sets);
    }

    /// <summary>Moves what was built while nobody was signed in to a user, who keeps any place that is further on.</summary>
    /// <param name="withAll">Whether all progress counts as built then, also that of older programs, which did not mark it.</param>
    public static void Give(string to, bool withAll)
    {
        var own = SetsOf(to);
        foreach (var set in SetsOf(Nobody))
        {
            if (PrefsSerializer.Load<SkuProgressSettings>(RecordOf(Nobody, set)) is not { } built) continue;
            var record = own.Contains(set) ? PrefsSerializer.Load<SkuProgressSettings>(RecordOf(to, set)) : null;
            record ??= new() { skuId = set };
            if (!record.Receive(built, path => withAll ? path.started : path.isBuiltByNobody)) continue;
            SavedValues.Set(RecordOf(to, set), JsonConvert.SerializeObject(record));
            if (!own.Contains(set)) own.Add(set);
        }
        KeepList(to, own);
        Delete(Nobody);
    }

    public static bool HasAny(string user) => RecordsOf(user).Any();

    public static void Delete(string user)
    {
        foreach (var key in RecordsOf(user)) SavedValues.Delete(key);
        SavedValues.Delete(ListOf(user));
    }

    /// <summary>Deletes all progress of a user. What a visit that goes on meanwhile still saves of it is not valid any more.</summary>
    public static void Reset(string user)
    {
        Delete(user);
        KeepList(user, []);
    }

    private static string Environment => PersistenceFactory.CreatePrefsPersistence().GetEnvironment();
    private static string RecordOf(string user, string set) => $"{Environment}_{SkuProgressController.Prefix}_{user}_{set}";
    private static string ListOf(string user) => $"{Environment}_{SkuProgressCatalog.SettingsKey}_{user}";

    private static IEnumerable<string> RecordsOf(string user)
    {
        var start = RecordOf(user, "");
        return SavedValues.Keys.Where(key => key.StartsWith(start, StringComparison.Ordinal));
    }

    private static void KeepList(string user, List<string> sets) =>
        SavedValues.Set(ListOf(user), JsonConvert.SerializeObject(new SkuProgressList { SkuProgressKeys = sets }));

    /// <summary>Returns the sets with valid progress.</summary>
    private static List<string> SetsOf(string user)
    {
        var catalog = new SkuProgressCatalog(user, PersistenceFactory.CreatePrefsPersistence());
        catalog.Load();
        return catalog.DataModel.SkuProgressKeys.FindAll(set => SavedValues.Has(RecordOf(user, set)));
    }
}
