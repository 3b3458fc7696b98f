using App.Data;
using App.Sets;
using App.Toys.Levels;
using Engine.Time;

namespace App.Tests.Data;

public sealed class CreationTests : DataTestBase
{
    [Fact]
    public void A_creation_is_saved_with_its_events_and_photo()
    {
        var data = Start();
        data.SaveNewUserCreationCoinsOnly(12);
        LevelPlayGameEvent shared = new(GameEvent.ColorBlue, 5, 1.5f, CustomBlockSetting.NotSet),
            last = new((GameEvent)167, 7, 2, CustomBlockSetting.StarBonus);
        data.SetUserCreationGameEventCollection(0,
            new(3, [new(null, [shared], [CustomBlockSetting.StarBonus]), new(null, [shared, last], null)]));
        data.SetUserCreationTitle(0, "Tower");
        data.UpdateUserCreationPhoto(0, new([1, 2, 3]), new([4]));
        data.SaveUserCreationDataStore();

        var next = Start();
        var creation = next.GetUserCreation(0)!;
        Assert.Equal(("Tower", 12, 12), (creation.Title, creation.CoinCount, creation.GetGameEventsCoinCount()));
        Assert.Equal([$"{shared}", $"{last}"], creation.GameEventList!.Select(each => $"{each}"));
        Assert.Equal([CustomBlockSetting.StarBonus, CustomBlockSetting.NotSet, CustomBlockSetting.NotSet],
            creation.GetLevelPlayGameEventCollection().FigureLevelPlayEvents[0].CustomBlockSettings);
        Assert.Equal(("", 0L), (creation.ShareData!.Id, creation.ShareData.UploadBeginTime.Ticks));
        Assert.True(next.UserCreationHasPhoto(0) && next.LoadUserCreationPhoto("0", out var photo) && photo.Bytes is [1, 2, 3]);
        Assert.True(next.LoadUserCreationThumbnail("0", out var thumbnail) && thumbnail.Bytes is [4]);
        File.Delete(FileOf("usercreations/0_thumb.png"));
        Assert.True(next.LoadUserCreationThumbnail("0", out var instead) && instead.Bytes.Length == 3);

        File.WriteAllText(FileOf("x.png"), "not a creation's");
        foreach (var uid in (string[])["", "1", "../x", "0_thumb"]) Assert.False(next.LoadUserCreationPhoto(uid, out _));
    }

    [Fact]
    public void A_creation_remembers_who_was_signed_in_when_it_was_made()
    {
        var rooms = StartRooms();
        rooms.Data.SaveNewUserCreationCoinsOnly(1);
        rooms.Owners.SignIn("mika");
        rooms.Data.SaveNewUserCreationCoinsOnly(2);
        rooms.Owners.SignOut();
        rooms.Data.SaveUserCreationDataStore();
        var made = Start().GetUserCreations().Values;
        Assert.Equal([true, true], made.Select(static creation => creation.BelongsTo("mika")));
        Assert.Equal([true, false], made.Select(static creation => creation.BelongsTo("")));
    }

    [Fact]
    public void A_photo_that_waits_to_be_shared_goes_with_its_account()
    {
        var rooms = StartRooms();
        rooms.Data.SaveNewUserCreationCoinsOnly(1);
        rooms.Data.GetUserCreation(0)!.ShareData = new("attempt", "mika", "Mika");
        rooms.Creations.KeepCard("attempt", new([1]));
        rooms.Creations.Release("kim");
        Assert.NotNull(rooms.Creations.FindCard("attempt"));
        rooms.Creations.Release("mika");
        Assert.Null(rooms.Creations.FindCard("attempt"));
    }

    [Fact]
    public void A_childs_reset_leaves_what_may_be_a_siblings()
    {
        var rooms = StartRooms();
        rooms.Data.SaveNewUserCreationCoinsOnly(1); // as in files of older apps
        foreach (var child in (string[])["mika", "kim"])
        {
            rooms.Owners.SignIn(child);
            rooms.Owners.SetName(child, child + "!");
            rooms.Data.SaveNewUserCreationCoinsOnly(2);
        }
        rooms.Data.DeleteUserCreationDataStore();
        Assert.Equal(["", "mika"], rooms.Data.GetUserCreations().Values.Select(static creation => creation.Owner));
        var others = rooms.Data.GetUserCreations().Keys.Select(uid => (rooms.Data.IsOthersCreation(uid, out var maker), maker));
        Assert.Equal([(false, null), (true, "mika!")], others);
    }

    [Fact]
    public void Uids_are_reused_but_never_with_the_old_photo()
    {
        var data = Start();
        Assert.Equal(-1, data.GetMostRecentUserCreationUid());
        for (var i = 0; i < 3; i++)
        {
            data.SaveNewUserCreationWithPhoto(new([1]), new([1]));
            HandClock.Advance(1);
        }
        List<string> told = [];
        using var subscription = NavigationEventBus.OnCreationDeleted.Subscribe(told.Add);
        data.DeleteUserCreation(0);
        Assert.Equal(["0", "0_thumb"], told);
        Assert.False(File.Exists(FileOf("usercreations/0.png")));
        File.WriteAllBytes(FileOf("usercreations/0.png"), [1]); // as if another program had prevented the deletion
        File.SetLastWriteTimeUtc(FileOf("usercreations/0.png"), File.GetLastWriteTimeUtc(FileOf("usercreationdata")).AddSeconds(-1));

        var next = Start();
        Assert.Equal([1, 2], next.GetUserCreations().Keys);
        next.SaveNewUserCreationCoinsOnly(1);
        Assert.Equal((0, false, true), (next.GetMostRecentUserCreationUid(), next.UserCreationHasPhoto(0), next.UserCreationHasPhoto(1)));
    }

    [Fact]
    public void On_a_full_disk_creations_and_photos_wait_until_there_is_room()
    {
        var data = Start();
        var old = data.SaveNewUserCreationWithPhoto(new([1]), new([1]));
        Assert.True(data.SaveUserCreationDataStore());

        // Folders in place of the temporary files make every write fail.
        string[] full = ["usercreationdata.new", "usercreations/1.png.new", "usercreations/1_thumb.png.new"];
        foreach (var place in full) Directory.CreateDirectory(FileOf(place));
        var uid = data.SaveNewUserCreationWithPhoto(new([2]), new([3]));
        data.SetUserCreationTitle(uid, "Tower");
        Assert.False(data.SaveUserCreationDataStore() || data.DeleteUserCreation(old));
        data.ReloadUserData();
        Assert.Equal(("Tower", null), (data.GetUserCreation(uid)?.Title, data.GetUserCreation(old)));
        Assert.True(data.UserCreationHasPhoto(uid) && data.LoadUserCreationThumbnail($"{uid}", out var thumbnail)
            && thumbnail.Bytes is [3]);

        foreach (var place in full) Directory.Delete(FileOf(place));
        HandClock.Advance(11); // saved by the retry, without a further call
        var next = Start();
        Assert.Equal([uid], next.GetUserCreations().Keys);
        Assert.True(next.LoadUserCreationPhoto($"{uid}", out var photo) && photo.Bytes is [2]);
    }

    [Fact]
    public void Older_files_are_converted_and_creations_with_the_same_uid_are_both_kept()
    {
        File.WriteAllText(FileOf("usercreationdata"), """
            {"userCreationDataVersion": 4, "_serializedUserCreations": [
              {"_title": "a", "_uid": 1, "_gameEvents": [0, 0, 0, 5, 7]}, {"_title": "b", "_uid": 1, "_gameEvents": [1, 2, 3]},
              {"_title": "c", "_uid": 2}]}
            """);
        var creations = Start().GetUserCreations();
        Assert.Equal([(1, "a"), (3, "b"), (2, "c")], creations.Select(each => (each.Key, each.Value.Title!)));
        Assert.Equal([((GameEvent)3, 5, 3f), ((GameEvent)4, 7, 4f)],
            creations[1].GameEventList!.Select(each => (each.GameEvent, each.Coins, each.Timestamp)));
        Assert.Empty(creations[3].GameEventList!);
        Assert.Equal(4, creations[1].CustomBlockSettings!.Length);

        File.WriteAllText(FileOf("usercreationdata"), """
            {"userCreationDataVersion": 5, "_serializedUserCreations": [
              {"_uid": 1, "_gameEvents": [0, 0, 0, 5], "_customBlockSettings": [2]}]}
            """);
        var newer = Start().GetUserCreation(1)!;
        Assert.Equal((0, CustomBlockSetting.Rivovedo), (newer.GetGameEventsCoinCount(), newer.CustomBlockSettings!.Single()));
    }

    /// <summary>The program was killed before it saved the list of creations, or the file with the list is damaged.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Photos_missing_from_the_saved_list_still_become_creations(bool isFileDamaged)
    {
        var data = Start();
        data.SaveNewUserCreationWithPhoto(new([1]), new([1]));
        data.SaveUserCreationDataStore();
        data.SaveNewUserCreationWithPhoto(new([2]), new([2]));
        if (isFileDamaged) File.WriteAllText(FileOf("usercreationdata"), "{");

        var next = Start();
        Assert.Equal((2, 1), (next.GetUserCreationCount(), next.GetMostRecentUserCreationUid()));
        Assert.Equal(2, next.SaveNewUserCreationWithPhoto(new([3]), new([3])));
        next.DeleteUserCreation(0);
        next = Start();
        Assert.Equal([1, 2], next.GetUserCreations().Keys);
        Assert.True(next.LoadUserCreationPhoto("1", out var photo) && photo.Bytes is [2]);
    }

    [Fact]
    public void Free_uids_are_found_and_bytes_are_converted_to_megabytes()
    {
        var data = Start();
        var contents = data.GetMoskContentData().Values;
        Assert.Equal(7, DataUtility.GetUniqueID(contents));
        Assert.True(DataUtility.CheckIDUniqueness(contents.First(), contents));
        Assert.False(DataUtility.CheckIDUniqueness(contents.First(), [.. contents, new MoskExerciseData(1)]));
        Assert.Equal([1.12, 1.14], [DataUtility.ConvertBytesToMegaBytes(1_125_000), DataUtility.ConvertBytesToMegaBytes(1_135_000)]);
    }
}
