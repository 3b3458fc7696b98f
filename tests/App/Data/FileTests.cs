using System.Diagnostics;
using System.Runtime.CompilerServices;
using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using Engine.Storage;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace App.Tests.Data;

public sealed class FileTests : DataTestBase
{
    private const string SaveForEver = "COMPANION_TEST_SAVES_FOR_EVER_IN";

    [Fact]
    public void A_new_state_is_written_with_every_stored_key_in_order()
    {
        Start().SaveUserState();
        var file = JObject.Parse(File.ReadAllText(FileOf("userstate")));
        // Files in use have these keys. A value that is added later may have its own anywhere.
        string[] stored =
        [
            "UserStateVersion", "_introFlowCompleted", "_privacyPolicyAccepted", "_haveUserBeenConnected", "_userHasLoggedInEver",
            "_hasShownStoreRatingPopUp",
            "_resolvedTutorialSteps", "hasPeltoBeenOnboarded", "hasVarnoBeenOnboarded", "hasLirraBeenOnboarded",
            "hasUserBeenPreparedForNewBiomeScroller",
            "serializedFigureModelVersionsList", "serializedDigitalCollection", "serializedBiomeState", "_serializedExercisesCompleted",
            "_serializedTagsScanned",
            "_serializedReportedPostIds", "_serializedFavoriteStates", "_removedFavoritesSinceLastSync", "_launchCount", "_levelPlayCount",
            "_racingStats",
            "_totalCoinCount", "_totalCoinCountSinceLastSync", "_launchTime", "_parentalConsentRequestStates", "lastWeeklyChallengeViewed",
        ];
        Assert.Equal(stored, file.Properties().Select(property => property.Name).Intersect(stored));
        Assert.Equal((10, "", 0), ((int)file["UserStateVersion"]!, (string?)file["_launchTime"], file["_resolvedTutorialSteps"]!.Count()));
        Assert.Equal("""{"lastRaceCoins":0,"bestRaceCoins":0,"lastRaceTimeStamp":""}""", file["_racingStats"]!.ToString(Formatting.None));
    }

    [Fact]
    public void Reading_over_an_object_changes_only_the_values_in_the_file()
    {
        var files = new JSONSerializer<UserCreationDataStore>();
        Assert.Null(files.Load("none", Folders.Data));
        Assert.False(files.HasSave("none", Folders.Data));
        files.Delete("none", Folders.Data);

        File.WriteAllText(FileOf("races"),
            """{"lastRaceCoins": 3, "unknown": {}, "lastRaceTimeStamp": "2026-05-04T09:00:00.0000000Z", "bestRaceCoins": null}""");
        var stats = files.LoadOverwrite("races", Folders.Data, new RacingStats(1, "", 8))!;
        Assert.Equal((3, 8, "2026-05-04T09:00:00.0000000Z"), (stats.LastRaceCoins, stats.BestRaceCoins, stats.LastRaceTimeStamp));
        Assert.Equal(3, files.LoadOverwrite<RacingStats>("file://" + FileOf("races"), "", null)!.LastRaceCoins);
        Assert.True(files.HasSave("races", Folders.Data));

        foreach (var bad in (string[])["", "{", """{"userCreationDataVersion": """, "[]",
            """{"userCreationDataVersion": "many"}""", "{} {"])
            Assert.ThrowsAny<JsonException>(() => files.Deserialize(bad));
    }

    /// <summary>Kills a process that keeps saving a state of changing size, then loads its files as a new start does.</summary>
    [Fact]
    public void A_kill_in_the_middle_of_a_save_leaves_the_old_file_or_the_new_one()
    {
        for (var round = 0; round < 8; round++)
        {
            var start = new ProcessStartInfo(Environment.ProcessPath!)
            {
                RedirectStandardOutput = true,
                Environment = { [SaveForEver] = Folders.User },
            };
            using var child = Process.Start(start)!;
            for (var saves = 0; saves < 20 + round; saves++) Assert.True(child.StandardOutput.Read() > 0, "The child has ended by itself.");
            child.Kill();
            child.WaitForExit();

            var data = Start();
            Assert.True(data.GetTotalCoinCount() > 0);
            Assert.Equal(data.GetTotalCoinCount() % 7 * 2000, data.GetReportedPosts().Count);
            Assert.Empty(Directory.GetFiles(Folders.Data, "*.unreadable*"));
        }
    }

    /// <summary>The child process of the test above, which saves until it is killed.</summary>
    [ModuleInitializer]
    internal static void SaveUntilKilled()
    {
        if (Environment.GetEnvironmentVariable(SaveForEver) is not { } folder) return;
        Folders.User = folder;
        var file = new UserStateFile("userstate", new JSONSerializer<UserStateStore>());
        var (coins, posts) = (new CoinRoom(file, new(file)), new CommunityRoom(file).GetReportedPosts());
        while (true)
        {
            coins.AddToTotalCoinCount(1);
            posts.Clear();
            posts.AddRange(Enumerable.Range(0, coins.GetTotalCoinCount() % 7 * 2000).Select(post => $"post {post}"));
            file.Save();
            Console.Write('.');
            Console.Out.Flush();
        }
    }
}
