using System.Text;
using System.Text.RegularExpressions;
using App.Data.Serialization;
using App.Data.UserData;
using Engine.Storage;
using Newtonsoft.Json.Linq;

namespace App.Tests.Data;

/// <summary>Damages the user's file in every place and loads it as a new start does.</summary>
public sealed class DamageTests : DataTestBase
{
    private readonly byte[] whole;

    public DamageTests()
    {
        var data = Start();
        data.AddToTotalCoinCount(321);
        data.SetExerciseCompleted(11);
        data.AddFavoriteContent("castle", "");
        data.AddToDigitalCollection("81201");
        whole = File.ReadAllBytes(FileOf("userstate"));
    }

    [Fact]
    public void A_file_cut_at_any_byte_is_replaced_by_its_copy()
    {
        for (var end = 0; end < whole.Length; end++) Assert.Equal((end, Complete), (end, Load(whole[..end], whole)));
    }

    [Fact]
    public void A_file_cut_at_any_byte_loses_without_a_copy_only_what_comes_after_the_cut()
    {
        var sets = EndOf("serializedDigitalCollection");
        var exercises = EndOf("_serializedExercisesCompleted");
        var favourites = EndOf("_serializedFavoriteStates");
        var coins = EndOf("_totalCoinCount");
        for (var end = 0; end < whole.Length; end++)
            Assert.Equal((end, new Progress(end > coins ? 321 : 0, end > sets, end > exercises, end > favourites)),
                (end, Load(whole[..end], copy: null)));
    }

    /// <summary>Damages the first and the second character of each line: a quote or bracket, and a letter of a name.</summary>
    [Fact]
    public void A_damaged_name_or_bracket_costs_nothing()
    {
        var start = 0;
        foreach (var line in Encoding.UTF8.GetString(whole).Split('\n'))
        {
            var first = start + line.Length - line.TrimStart().Length;
            for (var at = first; at < Math.Min(first + 2, start + line.Length); at++)
            {
                var damaged = whole.ToArray();
                damaged[at] ^= 1;
                Assert.Equal((at, Complete), (at, Load(damaged, whole)));
            }
            start += line.Length + 1;
        }
    }

    /// <summary>Damages a letter in each name that the file of the creations has.</summary>
    [Fact]
    public void A_damaged_letter_costs_no_creation()
    {
        var data = Start();
        var uid = data.SaveNewUserCreationCoinsOnly(7);
        data.SetUserCreationTitle(uid, "Castle");
        data.SaveUserCreationDataStore();
        var file = Directory.GetFiles(Folders.Data).Single(static path =>
            File.ReadAllText(path).Contains("Castle") && !path.EndsWith(".copy"));
        var (saved, copy) = (File.ReadAllText(file), File.ReadAllBytes(SafeFile.CopyOf(file)));
        foreach (Match name in Regex.Matches(saved, "\"(\\w+)\":"))
        {
            File.WriteAllText(file, saved.Remove(name.Index + 2, 1).Insert(name.Index + 2, "x"));
            File.WriteAllBytes(SafeFile.CopyOf(file), copy);
            Assert.Equal((name.Value, (7, "Castle")),
                (name.Value, Start().GetUserCreations().Values.Select(static one => (one.CoinCount, one.Title)).Single()));
        }
    }

    [Fact]
    public void A_damaged_letter_in_an_older_apps_file_costs_nothing_and_what_nobody_reads_any_more_goes()
    {
        const string old = """
            {"UserStateVersion": 9, "_totalCoinCount": 321, "_launchCount": 17, "_mostRecentlyScannedCatalogSet": 81201}
            """;
        foreach (var name in (string[])["_totalCoin", "UserState"])
        {
            File.WriteAllText(FileOf("userstate"), old.Replace(name, name[..^1] + "x"));
            File.WriteAllText(FileOf("userstate.copy"), old);
            Assert.Equal(321, Start().GetTotalCoinCount());
            Assert.DoesNotContain("CatalogSet", File.ReadAllText(FileOf("userstate")));
        }
    }

    /// <summary>The record of the coins that the cloud has stands at the file's end, after the coins themselves.</summary>
    [Fact]
    public void A_cut_file_does_not_double_the_coins_that_the_cloud_has()
    {
        var cloud = new Cloud();
        var device = new Tablet(cloud, Folders.Data);
        device.Sync.SyncAll(false, null);
        cloud.Serve();
        device.Data.UpdateUserProgression(device.Data.UserOnboardingProgressData with { HasUserBeenLoggedIn = true });
        device.Earn(3);
        var saved = File.ReadAllText(FileOf("userstate"));
        File.Delete(FileOf("userstate.copy"));
        File.WriteAllText(FileOf("userstate"), saved[..(saved.IndexOf("_cloudLedger", StringComparison.Ordinal) + 80)]);

        device.Restart();
        device.Sync.SyncAll(false, null);
        cloud.Serve();
        Assert.Equal(324, device.Data.GetTotalCoinCount());
    }

    /// <summary>A newer program may have further values, and other forms for those of today.</summary>
    [Theory]
    [InlineData("\"_racingStats\": {", "userstate.version11")]
    [InlineData("\"_racingStats\": \"none\", \"old\": {", "userstate.unreadable1")]
    public void A_file_of_a_newer_program_is_kept_whole_and_loses_nothing(string races, string kept)
    {
        var newer = Encoding.UTF8.GetString(whole).Replace("\"_racingStats\": {", races)
            .Replace("\"UserStateVersion\": 10,", "\"UserStateVersion\": 11,\n  \"badges\": [{\"name\": \"star\"}],");
        Assert.Equal(Complete, Load(Encoding.UTF8.GetBytes(newer), copy: null));
        Assert.True(Start().SaveUserState());
        Assert.Equal(newer, File.ReadAllText(FileOf(kept)));
        Assert.Equal("star", (string?)JObject.Parse(File.ReadAllText(FileOf("userstate")))["badges"]![0]!["name"]);
    }

    private static Progress Complete => new(321, HasSet: true, HasExercise: true, HasFavourite: true);

    /// <summary>The position after the entry's last character, from which on the file shows that it is complete.</summary>
    private int EndOf(string entry)
    {
        var text = Encoding.UTF8.GetString(whole);
        return text.IndexOf(",\n  \"", text.IndexOf($"  \"{entry}\"", StringComparison.Ordinal), StringComparison.Ordinal) + 4;
    }

    private static Progress Load(byte[] file, byte[]? copy)
    {
        foreach (var old in Directory.GetFiles(Folders.Data, "userstate*")) File.Delete(old);
        File.WriteAllBytes(FileOf("userstate"), file);
        if (copy is not null) File.WriteAllBytes(FileOf("userstate.copy"), copy);
        return Load();
    }

    private static Progress Load()
    {
        var file = new UserStateFile("userstate", new JSONSerializer<UserStateStore>());
        var accounts = new AccountRoom(file);
        return new(new CoinRoom(file, accounts).GetTotalCoinCount(),
            new CollectionRoom(file, null!, null!).IsInDigitalCollection("81201"),
            new TrainingRoom(file).GetCompletedExercises().Any(),
            new FavoriteRoom(file, null!).IsContentFavorite("castle"));
    }

    private sealed record Progress(int Coins, bool HasSet, bool HasExercise, bool HasFavourite);
}
