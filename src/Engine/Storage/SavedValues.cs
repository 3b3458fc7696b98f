using System.Globalization;
using System.Text;
using System.Text.Json;
using Engine.Time;

namespace Engine.Storage;

/// <summary>
/// The user's preferences: short texts and whole numbers by key. A change is saved at once, but what changes within a second after that is
/// saved together at its end; <see cref="Flush"/> does not wait for that.
/// </summary>
public static class SavedValues
{
    private const double SecondsBetweenSaves = 1;

    private static readonly Lock gate = new();
    private static Preferences file = new();
    private static LaterSave later = new(SaveWaiting);
    private static bool isSaving;

    static SavedValues() => StaticState.Cleared += Forget;

    public static IReadOnlyList<string> Keys
    {
        get { lock (gate) return [.. file.Content.Keys]; }
    }

    public static bool Has(string key)
    {
        lock (gate) return file.Content.ContainsKey(key);
    }

    public static string Text(string key, string missing = "")
    {
        lock (gate) return file.Content.GetValueOrDefault(key) ?? missing;
    }

    public static int Number(string key, int missing = 0) =>
        int.TryParse(Text(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : missing;

    /// <summary>
    /// Returns what the file's copy had at the start of the run, if it differed. If the text of a record turns out to be damaged, this one
    /// may not be.
    /// </summary>
    public static string? TextOfCopy(string key)
    {
        lock (gate)
        {
            _ = file.Content;
            return file.Differing.GetValueOrDefault(key);
        }
    }

    public static void Set(string key, int number) => Set(key, number.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, string text)
    {
        lock (gate)
            if (!file.Content.TryGetValue(key, out var old) || old != text) Change(values => values[key] = text);
    }

    public static void Delete(string key)
    {
        lock (gate) Change(values => values.Remove(key));
    }

    public static void DeleteAll()
    {
        lock (gate) Change(static values => values.Clear());
    }

    /// <summary>Saves everything, whether or not it has changed; false if the file cannot be written.</summary>
    public static bool Save()
    {
        lock (gate) return file.Save();
    }

    public static void Flush()
    {
        lock (gate) file.SaveChanges();
    }

    /// <summary>Discards the values; the next access reads them from the user's folder, which may have changed.</summary>
    internal static void Forget()
    {
        lock (gate) (file, isSaving) = (new(), false);
        later = new(SaveWaiting);
    }

    private static void Change(Action<Values> change)
    {
        file.Change(change);
        if (isSaving) return;
        isSaving = true;
        Loop.Post(static () => SaveSoon().Unawaited()); // values are also changed on other threads, and often several at once
    }

    private static async Task SaveSoon()
    {
        Flush();
        await Frames.RealDelay(SecondsBetweenSaves);
        lock (gate) isSaving = false;
        Flush();
    }

    private static bool SaveWaiting()
    {
        lock (gate) return file.SaveWaiting();
    }

    private sealed class Values() : SortedDictionary<string, string>(StringComparer.Ordinal);

    private sealed class Preferences : KeptFile<Values>
    {
        private static readonly JsonSerializerOptions oneLineEach = new() { WriteIndented = true };

        /// <summary>The texts of the copy that are others in the file.</summary>
        public Values Differing { get; } = [];

        protected override string Place => Path.Combine(Folders.User, "preferences.json");

        protected override Values? Read()
        {
            var file = File.ReadAllBytes(Place);
            var values = JsonSerializer.Deserialize<Values>(file);
            if (values is not null && !IsKnown) MendRecords(values, file);
            return values;
        }

        protected override void Write(Values content) => SafeFile.Write(Place, JsonSerializer.SerializeToUtf8Bytes(content, oneLineEach));

        protected override void HasMissed() => Loop.Post(later.Ask); // values are also saved on other threads

        /// <summary>
        /// Takes values from the copy that are damaged in the file, or whose name is, while the file can be read as a whole nevertheless: a
        /// single byte would otherwise cost, for example, all the steps that were built of a set.
        /// </summary>
        private void MendRecords(Values values, byte[] file)
        {
            try
            {
                var copy = File.ReadAllBytes(SafeFile.CopyOf(Place));
                if (copy.AsSpan().SequenceEqual(file)) return;
                var old = JsonSerializer.Deserialize<Values>(copy) ?? [];
                var added = values.Keys.Except(old.Keys).ToList();
                foreach (var (key, text) in old)
                {
                    if (values.TryGetValue(key, out var found))
                    {
                        if (found == text) continue;
                        Differing[key] = text;
                        if (!IsRecord(text) || IsRecord(found)) continue;
                    }
                    else if (!added.Exists(name => IsOneLetterApart(name, key))) continue;
                    values[key] = text;
                    HasUnsaved = true;
                }
            }
            catch (Exception error) when (error is JsonException || SafeFile.IsOutOfReach(error)) { } // there is no copy that could help
        }

        private static bool IsOneLetterApart(string name, string other) =>
            name.Length == other.Length && name.Zip(other).Count(static pair => pair.First != pair.Second) == 1;

        private static bool IsRecord(string text)
        {
            if (text is not ['{' or '[', ..]) return false;
            try
            {
                using var record = JsonDocument.Parse(text);
                return true;
            }
            catch (JsonException) { return false; }
        }

        /// <summary>Each entry is on a line of its own, so that a damaged file loses only the affected entries.</summary>
        protected override Values Salvage(byte[] damaged)
        {
            var found = new Values();
            foreach (var line in Encoding.UTF8.GetString(damaged).Split('\n'))
            {
                try
                {
                    foreach (var (key, value) in JsonSerializer.Deserialize<Values>(
                        $"{{{line.TrimEnd().TrimEnd(',')}}}")!) found[key] = value;
                }
                catch (JsonException) { } // a line with a brace, or a damaged one
            }
            return found;
        }
    }
}
