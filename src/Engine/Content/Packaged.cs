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
/// ignoring case; a missing one is null, not an error. A name without a folder also finds a file of that name in any folder.
/// </summary>
public static class Packaged
{
    private const double SecondsUntilMemoryIsGivenBack = 30;

    private static readonly ConcurrentDictionary<(string File, Type Type), WeakReference<object>> loaded = new();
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

    public static T? Load<T>(string name) where T : class => FileOf<T>(name) is { } file ? Read<T>(file) : Templates.Find(name) switch
    {
        T template => template,
        { } template => template.Data as T,
        null => null,
    };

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
    }

    private static Index Files => index is { } known && known.Root == Folders.Packaged ? known : index = new(Folders.Packaged);

    private static string? FileOf<T>(string name) =>
        Files.ByName[Clean(name)].Concat(Files.ByFileName[name]).FirstOrDefault(path => AssetReaders.Fits(typeof(T), path));

    private static string Clean(string path) => path.Replace('\\', '/').Trim('/');

    private static T? Read<T>(string path) where T : class
    {
        if (loaded.TryGetValue((path, typeof(T)), out var reference) && reference.TryGetTarget(out var known)
            && known is not IMortal { IsGone: true }) return (T)known;
        try
        {
            var read = AssetReaders.Read<T>(System.IO.File.ReadAllBytes(path), path);
            if (read is not null) loaded[(path, typeof(T))] = new(read);
            return read;
        }
        catch (Exception error)
        {
            EngineLog.Error(error, path);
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
