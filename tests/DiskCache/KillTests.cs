using System.Diagnostics;
using System.Runtime.CompilerServices;
using DiskCache.Policies;
using DiskCache.Store;

namespace DiskCache.Tests;

/// <summary>Kills a real process while it stores, reads and removes values; all changes that it had reported must be on disk.</summary>
public sealed class KillTests
{
    private const string FolderVariable = "CACHE_TEST_FOLDER", StartVariable = "CACHE_TEST_START";
    private const int Keys = 40;

    [Fact]
    public void Everything_stored_before_a_kill_is_there_afterwards()
    {
        using var folder = new CacheFolder();
        var step = 0;
        foreach (var reports in (int[])[1, 2, 7, 40, 90, 150, 400, 700, 1100, 1600])
        {
            step = RunUntilKilled(folder.Path, step, reports);
            using var cache = new DiskCache<string>(folder.Path, new LruCachePolicy<string>(), 100_000_000);
            cache.LoadAndRepair(report => Assert.Fail(report));
            // The step that was running when the process was killed may have taken effect or not.
            for (var key = 0; key < Keys; key++)
                Assert.True(Holds(cache, key, step) || Holds(cache, key, step + 1), $"key {key} after step {step}");
            Assert.Equal(cache.EntryLookup.Count, folder.Files.Length);
            cache.Save();
            step++; // the next process continues from the state on disk
            Do(cache, step);
        }
    }

    private static bool Holds(DiskCache<string> cache, int key, int step)
    {
        // The last step that changed this key: it stored a value or removed it.
        var last = step - (step % Keys - key + Keys) % Keys;
        if (last <= 0 || IsRemoval(last)) return !cache.ContainsKey(Key(last));
        if (!cache.ContainsKey(Key(last))) return false;
        using var stream = cache.GetValue(Key(last));
        using var copy = new MemoryStream();
        stream.CopyTo(copy);
        return copy.ToArray().AsSpan().SequenceEqual(Value(last));
    }

    private static int RunUntilKilled(string folder, int start, int reports)
    {
        var options = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        options.Environment[FolderVariable] = folder;
        options.Environment[StartVariable] = start.ToString();
        using var program = Process.Start(options)!;
        var last = start;
        for (var i = 0; i < reports; i++) last = int.Parse(program.StandardOutput.ReadLine()!);
        program.Kill();
        // Only whole lines count: the last one may have been cut off.
        var rest = program.StandardOutput.ReadToEnd();
        if (rest.LastIndexOf('\n') is > 0 and var end) last = int.Parse(rest[..end].Split('\n')[^1]);
        program.WaitForExit();
        return last;
    }

    /// <summary>Runs in a second process of this test program: the one that is killed.</summary>
    [ModuleInitializer]
    internal static void RunAsVictim()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder) return;
        var cache = new DiskCache<string>(folder, new LruCachePolicy<string>(), 100_000_000);
        cache.LoadAndRepair(_ => { });
        using var output = new StreamWriter(Console.OpenStandardOutput()) { AutoFlush = true };
        for (var step = int.Parse(Environment.GetEnvironmentVariable(StartVariable)!) + 1; ; step++)
        {
            Do(cache, step);
            output.Write($"{step}\n");
        }
    }

    private static void Do(DiskCache<string> cache, int step)
    {
        if (IsRemoval(step))
        {
            cache.Remove(Key(step));
            cache.Save();
            return;
        }
        cache.SetValue(Key(step), new MemoryStream(Value(step)));
        cache.GetValue(Key(step)).Dispose();
        cache.Save();
    }

    private static bool IsRemoval(int step) => step % 7 == 3;

    private static string Key(int step) => $"key {step % Keys}";

    private static byte[] Value(int step)
    {
        // Every fifth step stores equal bytes, so that files with numbered names are covered.
        var random = new Random(step % 5 == 0 ? 0 : step);
        var value = new byte[random.Next(1, 30_000)];
        random.NextBytes(value);
        return value;
    }
}
