using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;
using Engine.Storage;

namespace Analytics.Tests;

public sealed class StoreTests : IDisposable
{
    private readonly string home = Directory.CreateTempSubdirectory().FullName;

    public StoreTests()
    {
        Folders.User = home;
        JsonSerializer.SetBridge(new JsonSerializerBridge());
    }

    public void Dispose() => Directory.Delete(home, recursive: true);

    private static TrackerPayload Numbered(int number)
    {
        var payload = new TrackerPayload();
        payload.Add("n", $"{number}");
        return payload;
    }

    private static IEnumerable<string> Numbers(IEnumerable<EventRow> rows) =>
        rows.Select(row => (string)row.GetPayload().GetDictionary()["n"]!);

    [Theory]
    [InlineData("files")]
    [InlineData("encrypted")]
    [InlineData("database")]
    [InlineData("memory")]
    public void Every_store_gives_the_oldest_first_and_forgets_what_was_sent(string kind)
    {
        IStore store = kind switch
        {
            "files" => new FileStore(new("events", false)),
            "encrypted" => new FileStore(FileStoreConfig.ForThisInstallation("events")),
            "database" => new EventStore("events.db", true),
            _ => new InMemoryEventStore(25),
        };
        for (var i = 0; i < 25; i++) Assert.True(store.AddEvent(Numbered(i)));
        Assert.Empty(store.GetEvents(0));
        var rows = store.GetEvents(20);
        Assert.Equal(Enumerable.Range(0, 20).Select(i => $"{i}"), Numbers(rows));

        store.DeleteEvents([.. rows.Select(row => row.GetRowId())]);
        Assert.Equal(["20", "21", "22", "23", "24"], Numbers(store.GetEvents(20)));
        store.ClearAllEvents();
        Assert.Equal(0, store.GetEventCount());
        Assert.True(store.AddEvent(Numbered(1)));
        (store as IDisposable)?.Dispose();
    }

    [Fact]
    public void A_full_memory_store_keeps_what_it_has()
    {
        var store = new InMemoryEventStore(1);
        Assert.True(store.AddEvent(Numbered(1)));
        Assert.False(store.AddEvent(Numbered(2)));
        Assert.Equal(["1"], Numbers(store.GetEvents(9)));
    }

    [Fact]
    public void Files_outlast_the_program_and_damaged_ones_block_nothing()
    {
        var config = FileStoreConfig.ForThisInstallation("events");
        new FileStore(config).AddEvent(Numbered(1));
        var folder = Path.Combine(Folders.Data, "events");
        var file = Assert.Single(Directory.GetFiles(folder));
        Assert.Equal(0, new FileInfo(file).Length % 16);
        File.WriteAllText(Path.Combine(folder, $"{Guid.NewGuid()}.dat"), "no cipher text");
        File.WriteAllText(Path.Combine(folder, "notes.dat"), "{}");
        File.WriteAllText(Path.Combine(folder, $"{Guid.NewGuid()}.dat.new"), "half");
        if (BadPlace.Exists) BadPlace.Put(Path.Combine(folder, $"{Guid.NewGuid()}.dat"));

        var store = new FileStore(FileStoreConfig.ForThisInstallation("events"));
        Assert.Equal(["1"], Numbers(store.GetEvents(20)));
        Assert.Equal(1, store.GetEventCount());
        Assert.Collection(LoggedErrors.Take(), static error => Assert.Contains("CryptographicException", error.Text),
            static error => Assert.Contains("Error deserializing", error.Text));
    }

    [Fact]
    public void Events_are_stored_although_the_key_cannot_be_kept()
    {
        Directory.CreateDirectory(Path.Combine(Folders.User, "credentials.key.new")); // makes every write fail, as on a full disk
        var store = new FileStore(FileStoreConfig.ForThisInstallation("events"));
        store.AddEvent(Numbered(1));
        Assert.Equal(["1"], Numbers(store.GetEvents(20)));
    }

    [Fact]
    public void An_interrupted_save_is_brought_to_its_end()
    {
        var data = new PersistentAppData("texts");
        File.WriteAllText(data.GetNewPath(data.GetFilePath("a")), "old");
        Assert.Equal("old", data.Load("a").data);
        data.Save("a", "new");
        Assert.Equal("new", data.Load("a").data);
        Assert.Equal(["a"], data.GetFileNames(FileSort.Date));
        Assert.True(data.Delete("a"));
        Assert.False(data.Delete("a"));
        Assert.Equal(FileData.Empty, data.Load("a"));
        Assert.Throws<ArgumentException>(() => new PersistentAppData("../elsewhere"));
    }
}
