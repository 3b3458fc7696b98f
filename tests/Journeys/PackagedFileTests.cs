using System.Collections.Concurrent;
using Engine;
using Engine.Storage;

namespace Journeys;

/// <summary>
/// Damages the files that come with the program. Which ones a start reads is asked of the system at each run, so no list can fall behind.
/// </summary>
public sealed class PackagedFileTests : IDisposable
{
    [OutlivesRun("the copy is for this class only")] private static readonly string original = Folders.Packaged;

    private readonly string copy = Directory.CreateTempSubdirectory("companion-packaged-").FullName;

    public PackagedFileTests()
    {
        foreach (var file in Files(original)) Restore(file);
        Folders.Packaged = copy;
    }

    public void Dispose()
    {
        Folders.Packaged = original;
        Directory.Delete(copy, recursive: true);
    }

    /// <summary>Damages every other file at a time, as some are only read with the help of others.</summary>
    [Theory]
    [InlineData("emptied")]
    [InlineData("cut in half")]
    [InlineData("missing")]
    public void The_program_names_each_damaged_file_and_starts_without_it_or_ends(string damage)
    {
        Start(out _); // some drawings are made only once in a process
        var read = FindRead();
        Assert.True(read.Count > 200, $"Only {read.Count} files were read.");
        var silent = new List<string>();
        for (var half = 0; half < 2; half++)
        {
            var damaged = read.Where((_, number) => number % 2 == half).ToList();
            foreach (var file in damaged) Damage(file, damage);
            while (Start(out var log) is var sentence)
            {
                if (sentence is null)
                {
                    silent.AddRange(damaged.Where(file => !log.Any(line => Names(line, file))));
                    break;
                }
                // Without some files the program ends. Each time it has to name a further one.
                var named = Assert.Single(damaged, file => Names(sentence, file));
                Restore(named);
                damaged.Remove(named);
            }
            foreach (var file in damaged) Restore(file);
        }
        Assert.Equal([], silent.Where(file => damage switch
        {
            "missing" => !IsMissedLater(file),
            "cut in half" => file != "Versioning/Version.txt", // half of a version is one, too
            _ => true,
        }));
    }

    /// <summary>
    /// Nothing shows at the start that these should be there: pictures that a screen will ask for by name, the last of several sounds, and
    /// texts that only one language has.
    /// </summary>
    private static bool IsMissedLater(string file) => file.StartsWith("atlases/", StringComparison.Ordinal)
        || file is "sounds/RecapElementAppear-8.ogg" or "DefaultLocalizedTexts/en-GB/languages.json"
            or "DefaultLocalizedTexts/zh-CN/start-policy.json";

    /// <summary>Starts the program, and asks the system which of its files are read.</summary>
    private List<string> FindRead()
    {
        var read = new HashSet<string>();
        using var watcher = new FileSystemWatcher(copy)
        {
            IncludeSubdirectories = true,
            InternalBufferSize = 65536,
            NotifyFilter = NotifyFilters.LastAccess,
        };
        Exception? missed = null;
        watcher.Changed += (_, change) => { lock (read) read.Add(Path.GetRelativePath(copy, change.FullPath)); };
        watcher.Error += (_, error) => missed = error.GetException();
        watcher.EnableRaisingEvents = true;
        Assert.Null(Start(out var log));
        Assert.Empty(log);
        Assert.Null(missed);
        lock (read) return [.. read.Where(file => File.Exists(Path.Combine(copy, file))).Order(StringComparer.Ordinal)];
    }

    /// <summary>Returns the sentence with which the program ends; null if it starts.</summary>
    private static string? Start(out ConcurrentQueue<string> log)
    {
        var said = log = [];
        EngineLog.Reported += Listen;
        try
        {
            using var journey = new Journey();
            journey.Tap("Intro/Start");
            BuildTests.WaitForField(journey);
            return null;
        }
        catch (DamagedProgramException error) { return error.Message; }
        finally
        {
            EngineLog.Reported -= Listen;
            LoggedErrors.Take(); // the caller judges them
        }

        void Listen(LogEntry entry)
        {
            if (entry.Kind != LogKind.Info) said.Enqueue(entry.Text);
        }
    }

    private void Damage(string file, string damage)
    {
        var path = Path.Combine(copy, file);
        if (damage == "missing") File.Delete(path);
        else File.WriteAllBytes(path, damage == "emptied" ? [] : File.ReadAllBytes(path)[..(int)(new FileInfo(path).Length / 2)]);
    }

    private void Restore(string file)
    {
        var path = Path.Combine(copy, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.Copy(Path.Combine(original, file), path, overwrite: true);
    }

    private static bool Names(string sentence, string file) =>
        sentence.Contains(Path.ChangeExtension(file, null), StringComparison.OrdinalIgnoreCase)
            || sentence.Contains($" {Path.GetFileNameWithoutExtension(file)} ", StringComparison.OrdinalIgnoreCase);

    private static IEnumerable<string> Files(string folder) =>
        Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(folder, file));
}
