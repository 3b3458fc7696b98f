using System.Collections;
using System.Collections.Concurrent;
using Engine.Graphics;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;

namespace Engine.Content;

/// <summary>
/// Resources that come with the program: files, and data defined in code. They are found by their path without extension and by type,
/// ignoring case; a missing one is null, not an error. A name without a folder also finds a file of that name in any folder. A damaged one
/// is null too and is named in the log, so that it costs only itself.
/// </summary>
public static class Packaged
{
    private const double SecondsUntilMemoryIsGivenBack = 30;

    private static readonly ConcurrentDictionary<(string File, Type Type), WeakReference<object>> loaded = new();
    private static readonly ConcurrentDictionary<string, bool> reported = new(StringComparer.Ordinal);
    private static Index? index;

    static Packaged() => StaticState.Cleared += Forget;

    /// <summary>Returns the full path of a raw file, named with its extension; null if there is no such file.</summary>
    public static string? File(string path) => Files.ByPath.GetValueOrDefault(Clean(path)) ??
        Files.ByFileName[Path.GetFileNameWithoutExtension(path)]
            .FirstOrDefault(file => Path.GetFileName(file).Equals(path, StringComparison.OrdinalIgnoreCase));

    /// <summary>Returns the sorted paths, without extension, of all files of that name in any folder.</summary>
    public static IReadOnlyList<string> Named(string fileName) =>
        [.. Files.ByFileName[fileName]
            .Select(file => Path.ChangeExtension(Path.GetRelativePath(Files.Root, file), null).Replace('\\', '/'))];

    /// <summary>The sorted paths, without extension, of all files.</summary>
    public static IEnumerable<string> Names => Files.ByPath.Keys.Select(static path => Path.ChangeExtension(path, null));

    public static T? Load<T>(string name) where T : class => FileOf<T>(name) is { } file ? Read<T>(file) : Templates.Find(name) switch
    {
        T template => template,
        { } template => template.Data as T,
        null => Miss<T>(name),
    };

    /// <summary>Reads a document that belongs to the program; if it is missing or damaged, the log names it.</summary>
    /// <param name="parse">Throws, or returns null, for a damaged one.</param>
    public static T? Read<T>(string name, Func<string, T?> parse) where T : class
    {
        try { return Parse(name, parse); }
        catch (DamagedProgramException error)
        {
            Report(error.Message);
            return null;
        }
    }

    /// <summary>
    /// Reads a document without which the program is of no use. If it is missing or damaged, the program ends with a sentence about it.
    /// </summary>
    /// <inheritdoc cref="Read{T}(string, Func{string, T})"/>
    public static T Need<T>(string name, Func<string, T?> parse) where T : class
    {
        try { return Parse(name, parse); }
        catch (DamagedProgramException error)
        {
            var end = new DamagedProgramException($"{error.Message} The program cannot run without it; please install it again.", error);
            Loop.Fail(end);
            throw end;
        }
    }

    /// <summary>Names a packaged file in the log that cannot be used. Each is named once in a run.</summary>
    public static void Report(string sentence)
    {
        if (reported.TryAdd(sentence, true)) EngineLog.Error(sentence);
    }

    /// <summary>As <see cref="Load"/>, but reads files off the main thread.</summary>
    public static async Task<T?> LoadLater<T>(string name) where T : class
    {
        if (FileOf<T>(name) is not { } file)
        {
            await Frames.Next();
            return Load<T>(name);
        }
        using (RealWork.Begin()) return await PictureWork.Run(() => Read<T>(file));
    }

    /// <summary>Returns all resources of that type in the folder, ordered by name, without those in its subfolders.</summary>
    public static IReadOnlyList<T> LoadAll<T>(string folder) where T : class =>
        [.. Files.ByFolder[Clean(folder)].Where(path => AssetReaders.Fits(typeof(T), path)).Select(Read<T>).OfType<T>()];

    /// <summary>Frees loaded assets that are no longer used.</summary>
    public static async Task ReleaseUnused()
    {
        await Frames.End();
        using (RealWork.Begin())
        {
            await Task.Run(static () =>
            {
                GC.Collect();
                GC.WaitForPendingFinalizers();
            });
        }
        Routine.Start(GiveMemoryBack());
    }

    /// <summary>
    /// Returns the software driver's memory to the system, but not at once: a large model that is shown again soon would otherwise have to
    /// wait until it has been allocated anew.
    /// </summary>
    private static IEnumerator GiveMemoryBack()
    {
        yield return Wait.RealSeconds(SecondsUntilMemoryIsGivenBack);
        if (Pipeline.Current is null) Task.Run(SoftwareDriver.GiveMemoryBack).Unawaited();
    }

    internal static void Forget()
    {
        index = null;
        loaded.Clear();
        reported.Clear();
    }

    private static Index Files => index is { } known && known.Root == Folders.Packaged ? known : index = new(Folders.Packaged);

    private static string? FileOf<T>(string name) =>
        Files.ByName[Clean(name)].Concat(Files.ByFileName[name]).FirstOrDefault(path => AssetReaders.Fits(typeof(T), path));

    private static string Clean(string path) => path.Replace('\\', '/').Trim('/');

    private static T? Miss<T>(string name) where T : class
    {
        if (name.Length > 0 && reported.TryAdd(name, true)) EngineLog.Warning($"The program has no {name} ({typeof(T).Name}).");
        return null;
    }

    private static T Parse<T>(string name, Func<string, T?> parse) where T : class
    {
        if (FileOf<string>(name) is not { } file) throw new DamagedProgramException($"The program's file {name} is missing.");
        try
        {
            return parse(Read<string>(file) ?? "") ?? throw new InvalidDataException("It is empty.");
        }
        catch (Exception error) { throw Damage(file, error); }
    }

    private static DamagedProgramException Damage(string file, Exception reason) =>
        new($"The program's file {Path.GetRelativePath(Folders.Packaged, file)} is damaged: {reason.Message}", reason);

    private static T? Read<T>(string path) where T : class
    {
        if (loaded.TryGetValue((path, typeof(T)), out var reference) && reference.TryGetTarget(out var known)
            && known is not IMortal { IsGone: true }) return (T)known;
        try
        {
            var read = AssetReaders.Read<T>(System.IO.File.ReadAllBytes(path), path);
            if (read is null) throw new InvalidDataException($"It is no {typeof(T).Name.ToLowerInvariant()}.");
            loaded[(path, typeof(T))] = new(read);
            return read;
        }
        catch (Exception error)
        {
            Report(Damage(path, error).Message);
            return null;
        }
    }

    private sealed class Index
    {
        public readonly string Root;
        public readonly Dictionary<string, string> ByPath = new(StringComparer.OrdinalIgnoreCase);
        public readonly ILookup<string, string> ByName, ByFileName, ByFolder;

        public Index(string root)
        {
            Root = root;
            if (Directory.Exists(root))
                foreach (var file in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
                    ByPath[Path.GetRelativePath(root, file).Replace('\\', '/')] = file;
            ByName = ByPath.ToLookup(pair => Path.ChangeExtension(pair.Key, null), pair => pair.Value, StringComparer.OrdinalIgnoreCase);
            ByFileName = ByPath.Values.ToLookup(file => Path.GetFileNameWithoutExtension(file), StringComparer.OrdinalIgnoreCase);
            ByFolder = ByPath.ToLookup(pair => Path.GetDirectoryName(pair.Key)!.Replace('\\', '/'), pair => pair.Value,
                StringComparer.OrdinalIgnoreCase);
        }
    }
}
