using Engine.Storage;
using Engine.Time;

namespace Engine.Tests.Storage;

public sealed class StorageTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Values_survive_a_restart_and_a_bad_file_is_replaced_by_its_copy()
    {
        SavedValues.Set("name", "Ünï");
        SavedValues.Set("number", -5);
        SavedValues.Set("gone", "x");
        SavedValues.Delete("gone");
        SavedValues.Flush();

        SavedValues.Forget();
        Assert.Equal(("Ünï", -5, 7, false),
            (SavedValues.Text("name"), SavedValues.Number("number"), SavedValues.Number("name", 7), SavedValues.Has("gone")));

        var file = Path.Combine(Folders.User, "preferences.json");
        File.WriteAllText(file, "{ broken");
        SavedValues.Forget();
        Assert.Equal("Ünï", SavedValues.Text("name"));
        Assert.Equal("{ broken", File.ReadAllText(file + ".unreadable1"));

        File.WriteAllText(file, "[ broken");
        File.WriteAllText(file + ".copy", "[ broken too");
        SavedValues.Forget();
        Assert.False(SavedValues.Has("name"));
        Assert.Equal(("[ broken", "[ broken too"), (File.ReadAllText(file + ".unreadable2"), File.ReadAllText(file + ".unreadable3")));
    }

    /// <summary>The file as a whole can still be read then. Plain texts and later changes are not touched.</summary>
    [Theory]
    [InlineData("step\\u0022:240", "step\\u0022:2x0")]
    [InlineData("\"set\": \"{", "\"set\": \"z")]
    [InlineData("\"set\": \"{", "\"sxt\": \"{")]
    public void A_damaged_record_is_taken_from_the_copy(string part, string damaged)
    {
        SavedValues.Set("name", "{Mika");
        SavedValues.Set("set", "{\"step\":240}");
        SavedValues.Set("other", "{\"step\":7}");
        SavedValues.Flush();
        var file = Path.Combine(Folders.User, "preferences.json");
        var text = File.ReadAllText(file);
        Assert.Contains(part, text);
        File.WriteAllText(file, text.Replace(part, damaged).Replace(":7", ":8").Replace("Mika", "Noor"));
        SavedValues.Forget();
        Assert.Equal(("{Noor", "{\"step\":240}", "{\"step\":8}"),
            (SavedValues.Text("name"), SavedValues.Text("set"), SavedValues.Text("other")));
    }

    [Fact]
    public void Preferences_outlive_a_killed_program_but_are_not_written_for_each_change()
    {
        SavedValues.Set("sign", "Fox");
        SavedValues.Set("volume", 1);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((true, true), (IsKept("sign", "Fox"), IsKept("volume", "1")));
        for (var volume = 2; volume <= 20; volume++)
        {
            SavedValues.Set("volume", volume);
            HandClock.Advance(HandClock.FrameTime);
            Assert.True(IsKept("volume", "1"));
        }
        HandClock.Advance(1);
        Assert.True(IsKept("volume", "20"));

        static bool IsKept(string key, string text) =>
            File.ReadAllText(Path.Combine(Folders.User, "preferences.json")).Contains($"\"{key}\": \"{text}\"");
    }

    [Fact]
    public void A_folder_in_the_place_of_a_file_makes_room_for_the_copy()
    {
        SavedValues.Set("set", "{\"step\":240}");
        SavedValues.Flush();
        var file = Path.Combine(Folders.User, "preferences.json");
        File.Delete(file);
        Directory.CreateDirectory(file);
        SavedValues.Forget();
        Assert.Equal("{\"step\":240}", SavedValues.Text("set"));
        SavedValues.Set("set", "{\"step\":241}");
        SavedValues.Flush();
        Assert.Contains("241", File.ReadAllText(file));
    }

    /// <summary>Its files would be taken for missing, and replaced by empty ones as soon as the disk is back.</summary>
    [Fact]
    public void The_program_does_not_begin_while_the_disk_with_the_users_files_is_away()
    {
        Directory.CreateSymbolicLink(Path.Combine(Folders.User, "data"), Path.Combine(Folders.User, "away"));
        Assert.ThrowsAny<IOException>(UserFiles.Await);
    }

    /// <summary>The system's own folder takes no files or folders, as a full disk does.</summary>
    [Fact]
    public void The_program_begins_on_a_full_disk_without_a_folder_for_the_users_files()
    {
        if (!OperatingSystem.IsLinux()) return;
        Folders.User = "/proc/self";
        UserFiles.Await();
        Assert.False(Path.Exists(Folders.Data));
    }

    /// <summary>It may be whole, on a disk that is out of reach for a while, and a new one would replace it then.</summary>
    [Fact]
    public void An_unreadable_file_that_cannot_be_set_aside_is_not_taken_for_missing()
    {
        var file = Path.Combine(Folders.User, new string('x', 245)); // the disk takes no longer names
        File.WriteAllText(file, "kept");
        Assert.ThrowsAny<IOException>(() => SafeFile.Read<string>(file, static _ => throw new InvalidDataException()));
        LoggedErrors.Take();
    }

    [Fact]
    public async Task A_file_is_awaited_and_the_program_ends_rather_than_replace_it_by_an_empty_one()
    {
        SavedValues.Set("kept", "old");
        SavedValues.Flush();
        SavedValues.Forget();
        var held = Hold(Path.Combine(Folders.User, "preferences.json"));
        Assert.Throws<HeldFileException>(UserFiles.Await);
        Assert.Throws<HeldFileException>(static () => SavedValues.Set("changed", "new"));
        Assert.Throws<HeldFileException>(static () => HandClock.Advance(1));
        var release = Task.Delay(100).ContinueWith(_ => held.Dispose(), TaskScheduler.Default);
        UserFiles.Await();
        Assert.Equal("old", SavedValues.Text("kept"));
        await release;
    }

    [Theory]
    [InlineData("credentials")]
    [InlineData("credentials.key")]
    public void Secrets_are_read_once_and_written_again_until_that_has_worked(string file)
    {
        Credentials.Set("token", "open sesame");
        using (Hold(Path.Combine(Folders.User, file)))
        {
            Credentials.Set("other", "x");
            Assert.Equal(("open sesame", "x"), (Credentials.Get("token"), Credentials.Get("other")));
        }
        HandClock.Advance(11);
        Credentials.Forget();
        Assert.Equal(("open sesame", "x"), (Credentials.Get("token"), Credentials.Get("other")));
    }

    [Theory]
    [InlineData("preferences.json")]
    [InlineData("credentials")]
    [InlineData("credentials.key")]
    public void A_file_on_a_bad_place_of_the_disk_is_replaced_by_its_copy(string name)
    {
        if (!BadPlace.Exists) return;
        SavedValues.Set("kept", "old");
        SavedValues.Flush();
        SavedValues.Forget();
        Credentials.Set("token", "open sesame");
        Credentials.Forget();
        BadPlace.Put(Path.Combine(Folders.User, name));
        UserFiles.Await();
        Assert.Equal(("old", "open sesame"), (SavedValues.Text("kept"), Credentials.Get("token")));
    }

    /// <summary>Locks a file as a program does that copies it.</summary>
    private static FileStream Hold(string file) => new(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None);

    [Fact]
    public void Damage_without_a_copy_costs_only_the_entries_that_it_touches()
    {
        foreach (var key in new[] { "a", "b", "c", "d" }) SavedValues.Set(key, "{\"of\": \"" + key + "\"}\n");
        SavedValues.Flush();
        var file = Path.Combine(Folders.User, "preferences.json");
        var text = File.ReadAllText(file);
        File.WriteAllText(file, text[..text.IndexOf("\"d\"")].Replace("\"b\"", "\0\0\0"));
        File.Delete(file + ".copy");
        SavedValues.Forget();
        Assert.Equal(("{\"of\": \"a\"}\n", "", "{\"of\": \"c\"}\n", ""),
            (SavedValues.Text("a"), SavedValues.Text("b"), SavedValues.Text("c"), SavedValues.Text("d")));
        SavedValues.Flush();
        SavedValues.Forget();
        Assert.True(SavedValues.Has("a"));
    }

    [Fact]
    public void Values_that_found_no_space_on_the_disk_are_saved_as_soon_as_there_is_some()
    {
        var noRoom = Directory.CreateDirectory(Path.Combine(Folders.User, "preferences.json.new"));
        SavedValues.Set("step", 7);
        SavedValues.Flush();
        HandClock.Advance(11);
        noRoom.Delete();
        HandClock.Advance(11);
        SavedValues.Forget();
        Assert.Equal(7, SavedValues.Number("step"));
    }

    [Theory]
    [InlineData("a/b.txt", true)]
    [InlineData("a/../b", true)]
    [InlineData("..data", true)]
    [InlineData("../root2/x", false)]
    [InlineData("../rooted", false)]
    [InlineData("a/../..", false)]
    [InlineData(".", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("a\0b", false)]
    public void Only_paths_below_the_root_are_inside(string path, bool inside) =>
        Assert.Equal(inside, Folders.Inside("/some/root", path) is not null);

    [Fact]
    public void Secrets_without_a_system_store_are_sealed_for_their_owner()
    {
        Credentials.Set("token", "open sesame");
        Credentials.Set("other", "x");
        Credentials.Delete("other");
        Assert.Equal(("open sesame", null), (Credentials.Get("token"), Credentials.Get("other")));
        foreach (var file in Directory.GetFiles(Folders.User, "credentials*"))
        {
            Assert.DoesNotContain("sesame", File.ReadAllText(file));
            if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        }
    }

    [Fact]
    public void Secrets_can_be_deleted_when_the_disk_is_full()
    {
        Credentials.Set("token", "open sesame");
        Credentials.Set("other", "x");
        // No new file can be written any more.
        var full = Directory.CreateDirectory(Path.Combine(Folders.User, "credentials.new"));
        Credentials.Delete("token");
        Assert.Equal((null, "x"), (Credentials.Get("token"), Credentials.Get("other")));
        Assert.Empty(Directory.GetFiles(Folders.User, "credentials"));
        full.Delete();
        HandClock.Advance(11);
        Credentials.Forget();
        Assert.Equal((null, "x"), (Credentials.Get("token"), Credentials.Get("other")));
    }

    [Fact]
    public void A_damaged_key_is_replaced_by_its_copy_and_a_lost_one_costs_the_old_secrets_but_not_the_next()
    {
        var file = Path.Combine(Folders.User, "credentials.key");
        Credentials.Set("token", "old");
        for (var time = 0; time < 2; time++)
        {
            Damage(file);
            Assert.Equal("old", Credentials.Get("token"));
        }
        Damage(file, file + ".copy");
        Assert.Null(Credentials.Get("token"));
        Credentials.Set("token", "new");
        Credentials.Forget();
        Assert.Equal("new", Credentials.Get("token"));

        static void Damage(params string[] files)
        {
            foreach (var one in files) File.WriteAllBytes(one, []);
            Credentials.Forget();
        }
    }

    /// <summary>
    /// A script that behaves like the system's secret store and keeps its secrets in files. While there is a pipe called "password", it
    /// waits for somebody to type there; a store called "helped" leaves that to a process that outlives it. While there is a file called
    /// "busy", it stores nothing to the end.
    /// </summary>
    private const string Store = """
        #!/bin/sh
        cd "$(dirname "$0")"
        operation=$1; shift
        case $1 in --label=*) shift;; esac
        name=$(printf '%s' "$*" | tr -c 'a-zA-Z0-9' _)
        case $operation in
          store) cat > "$name"; while [ -e busy ]; do sleep 0.01; done;;
          lookup)
            case $0 in *helped) read typed < password & exit;; esac
            [ -p password ] && read typed < password; cat "$name";;
          clear) rm "$name";;
        esac
        """;

    [Fact]
    public void The_systems_store_takes_over_secrets_from_the_file_and_nobody_waits_for_it()
    {
        if (OperatingSystem.IsWindows()) return;
        Credentials.Set("token", "old");
        Credentials.Set("gone", "x");
        var store = Directory.CreateDirectory(Path.Combine(Folders.User, "store")).FullName;
        var (program, password) = (Path.Combine(store, "store"), Path.Combine(store, "password"));
        File.WriteAllText(program, Store);
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        Credentials.StoreProgram = program;
        var busy = Path.Combine(store, "busy");
        File.WriteAllText(busy, "");
        Credentials.Set("token", "older");
        Wait(Task.Run(() => SpinWait.SpinUntil(() => Directory.GetFiles(store).Length == 3)));
        Credentials.Set("token", "new ü\n\"$x\""); // while the store still takes the last one
        File.Delete(busy);
        Credentials.Delete("gone");
        Wait(Credentials.Moving);
        Assert.Equal(("new ü\n\"$x\"", 2), (Credentials.Get("token"), Directory.GetFiles(store).Length));

        // The next start: the store asks for its password.
        Credentials.Forget();
        using (var pipe = System.Diagnostics.Process.Start("mkfifo", [password])) pipe.WaitForExit();
        var opening = Credentials.Open("token");
        Credentials.Set("other", "y");
        Assert.Equal(("y", false), (Credentials.Get("other"), opening.IsCompleted));
        File.WriteAllText(password, "\n");
        Wait(opening);
        Assert.Equal("new ü\n\"$x\"", Credentials.Get("token"));
        Wait(Credentials.Moving);

        // Nobody types it, or there is no store. What is stored then counts as the newest afterwards.
        Credentials.Patience = TimeSpan.FromSeconds(0.1);
        var helped = Path.Combine(store, "helped");
        File.Copy(program, helped);
        foreach (var other in (string[])[program, helped, "/nowhere"])
        {
            Credentials.Forget();
            Credentials.StoreProgram = other;
            Wait(Credentials.Open("token"));
            Assert.Null(Credentials.Get("token"));
        }
        Credentials.Set("token", "newest");
        // The helper ends. A slow one may never have come to read, and a pipe that is only written to would wait for that.
        using (var pipe = new FileStream(password, FileMode.Open, FileAccess.ReadWrite)) pipe.WriteByte((byte)'\n');
        File.Delete(password);
        Credentials.Forget();
        (Credentials.StoreProgram, Credentials.Patience) = (program, null);
        Wait(Credentials.Open("token"));
        Assert.Equal(("newest", "y"), (Credentials.Get("token"), Credentials.Get("other")));
        Wait(Credentials.Moving);

        static void Wait(Task task) => Assert.True(SpinWait.SpinUntil(() =>
        {
            HandClock.Advance(HandClock.FrameTime);
            return task.IsCompleted;
        }, TimeSpan.FromSeconds(30)));
    }
}
