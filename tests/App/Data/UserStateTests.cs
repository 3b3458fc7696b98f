using App.Data;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using App.Toys;
using DeviceSdk.Figures;
using DeviceSdk.Messages;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Data;

public sealed class UserStateTests : DataTestBase
{
    private const string Shared = """
        "_totalCoinCount": 321, "_introFlowCompleted": true, "_privacyPolicyAccepted": true, "_serializedTagsScanned": [40.0, 41.0],
        "_serializedReportedPostIds": ["rude"],
        "_serializedFavoriteStates": [{"_identifier": "castle", "_creationTime": "01/02/2025 03:04:05"}],
        "_launchCount": 17, "_launchTime": "05/04/2026 07:00:00", "_mostRecentlyScannedCatalogSet": 81201
        """;

    /// <summary>A file of each version so far, with the values that only some versions have.</summary>
    [Theory]
    [InlineData("\"PairedDeviceId\": \"a1\", \"_serializedExercisesCompleted\": [11, 12]", true, 0)]
    [InlineData("\"UserDataVersion\": 6, \"PairedDeviceId\": \"a1\", \"_serializedExercisesCompleted\": [11, 12]", true, 0)]
    [InlineData("\"UserStateVersion\": 7, \"PairedDeviceId\": \"\", \"_serializedExercisesCompleted\": [11, 12]", false, 0)]
    [InlineData("\"UserStateVersion\": 8, \"_haveUserBeenConnected\": true, \"_levelPlayCount\": 2, \"_userHasLoggedInEver\": true, "
        + "\"_serializedExercisesCompleted\": [11, 12]", true, 2)]
    [InlineData("\"UserStateVersion\": 9, \"_haveUserBeenConnected\": true, \"_levelPlayCount\": 2, "
        + "\"_serializedExercisesCompleted\": [{\"uid\": 11, \"completedTimestamp\": \"2026-05-04T09:00:00.0000000Z\"}, {\"uid\": 12, "
        + "\"completedTimestamp\": \"2026-05-04T09:00:00.0000000Z\"}]", true, 2)]
    public void Files_of_every_older_version_are_converted(string version, bool hadFigure, int levelPlays)
    {
        File.WriteAllText(FileOf("userstate"), $"{{{version}, {Shared}}}");
        var data = Start();
        data.LoadUserState();

        Assert.Equal((321, 0, hadFigure),
            (data.GetTotalCoinCount(), data.GetTotalCoinCountSinceLastSync(), data.HasUserBeenConnectedToFigure()));
        Assert.Equal([11, 12], data.GetCompletedExercises().Select(exercise => exercise.UID));
        Assert.All(data.GetAllExercises(), exercise => Assert.Equal(Clock.UtcNow, exercise.CompletedTimestamp));
        Assert.Equal([40, 41], data.GetScannedTags());
        Assert.Equal(["rude"], data.GetReportedPosts());
        Assert.Equal(("castle", "01/02/2025 03:04:05"),
            (data.GetFavorites().Single().GetIdentifier(), data.GetFavorites()[0].GetCreationTime()));
        Assert.Equal(new RacingStats(), data.GetRacingStats());
        Assert.Equal(levelPlays + 1, data.IncrementAndGetLevelPlayCount());
        data.GetAppLaunchDetails(out var launches, out var isFirstOfDay);
        Assert.Equal((18, false), (launches, isFirstOfDay));
        Assert.Contains("\"UserStateVersion\": 10", File.ReadAllText(FileOf("userstate")), StringComparison.Ordinal);
    }

    [Fact]
    public void An_older_file_on_a_full_disk_is_read_and_left_unchanged()
    {
        var file = $$"""{"UserStateVersion": 6, "PairedDeviceId": "a1", {{Shared}}}""";
        File.WriteAllText(FileOf("userstate"), file);
        var noRoom = Directory.CreateDirectory(FileOf("userstate.new"));
        var data = Start();
        data.AddToTotalCoinCount(4);
        data.LoadUserState();
        Assert.Equal((325, true, file),
            (data.GetTotalCoinCount(), data.HasUserBeenConnectedToFigure(), File.ReadAllText(FileOf("userstate"))));

        noRoom.Delete();
        Assert.True(data.SaveUserState());
        Assert.Equal(325, Start().GetTotalCoinCount());
    }

    [Fact]
    public void A_failed_save_is_repeated_without_a_further_call()
    {
        var rooms = StartRooms();
        var noRoom = Directory.CreateDirectory(FileOf("userstate.new"));
        rooms.Data.AddToTotalCoinCount(5);
        Assert.False(rooms.Data.SaveUserState());
        HandClock.Advance(11);
        noRoom.Delete();
        HandClock.Advance(11);
        Assert.Equal(5, Start().GetTotalCoinCount());

        // The program ends before the next retry.
        noRoom.Create();
        rooms.Data.AddToTotalCoinCount(2);
        Assert.False(rooms.Data.SaveUserState());
        noRoom.Delete();
        rooms.File.Dispose();
        Assert.Equal(7, Start().GetTotalCoinCount());
    }

    [Fact]
    public void Progress_is_saved_even_if_a_listener_throws()
    {
        var rooms = StartRooms();
        var data = rooms.Data;
        data.OnCoinCountChanged += static _ => throw new InvalidOperationException();
        data.OnRacingStatsChanged += static _ => throw new InvalidOperationException();
        data.OnExerciseCompleted += static () => throw new InvalidOperationException();
        data.OnSkuAddedToDigitalCollection += static _ => throw new InvalidOperationException();
        var model = rooms.MakeGame(new NoAccount());
        model.AddToTotalCoinCount(5);
        model.SaveRace(30);
        model.SetExerciseCompleted(11);
        data.UnboxSet("81201");
        Assert.Equal(4, LoggedErrors.Take().Length);
        var next = Start();
        Assert.Equal((5, 30, 1, true),
            (next.GetTotalCoinCount(), next.GetRacingStats().BestRaceCoins, next.GetCompletedExercises().Count(), next.IsUnboxed("81201")));
    }

    [Fact]
    public void Everything_that_was_saved_is_there_after_a_restart()
    {
        var data = Start();
        data.AddToTotalCoinCount(5);
        data.SaveRace(30);
        data.SaveRace(20);
        data.SetExerciseCompleted(11);
        data.AddBiomeType(BiomeType.Lava);
        data.AddBiomeType(BiomeType.Ice);
        data.AddBiomeType(BiomeType.Ice);
        data.RemoveBiomeType(BiomeType.Lava);
        data.SetParentalConsentRequestTime("mika");
        data.SetLastWeeklyChallengeViewed("towers");
        data.SaveFigureInfo(new() { DeviceId = "a1", FirmwareRevision = "1" });
        data.SaveFigureInfo(new() { DeviceId = "b2" });
        data.SaveFigureInfo(new() { DeviceId = "a1", FirmwareRevision = "2" });
        data.AddFavoriteContent("castle", "");
        data.AddToDigitalCollection("81201");
        data.SaveUserState();

        var next = Start();
        Assert.Equal((5, 5), (next.GetTotalCoinCount(), next.GetTotalCoinCountSinceLastSync()));
        Assert.Equal((20, 30, "2026-05-04T09:00:00.0000000Z"),
            (next.GetRacingStats().LastRaceCoins, next.GetRacingStats().BestRaceCoins, next.GetRacingStats().LastRaceTimeStamp));
        Assert.Equal([BiomeType.Ice], next.GetActiveBiomeStates().Select(state => state.BiomeType));
        Assert.Equal(Clock.LocalNow, next.GetParentalConsentRequestTime("mika"));
        Assert.Equal(DateTime.MinValue, next.GetParentalConsentRequestTime("Mika"));
        Assert.Equal("towers", next.GetLastWeeklyChallengeViewed());
        Assert.True(next.IsContentFavorite("castle") && next.IsInDigitalCollection("81201") && next.GetCompletedExercises().Any());
        Assert.Equal(Clock.LocalNow, next.GetAddedToDigitalCollectionTime("81201"));
        var file = File.ReadAllText(FileOf("userstate"));
        Assert.True(file.IndexOf("\"b2\"", StringComparison.Ordinal) < file.IndexOf("\"a1\"", StringComparison.Ordinal));
        Assert.Contains("\"firmwareRevision\": \"2\"", file, StringComparison.Ordinal);
    }

    [Fact]
    public void A_file_that_cannot_be_read_is_set_aside_and_the_app_starts()
    {
        File.WriteAllText(FileOf("userstate"), "{\"UserStateVersion\": 10, \"_totalCoin");
        File.WriteAllText(FileOf("usercreationdata"), "");
        var data = Start();
        data.ReloadUserData();
        Assert.Equal((0, 0), (data.GetTotalCoinCount(), data.GetUserCreationCount()));
        Assert.Equal("{\"UserStateVersion\": 10, \"_totalCoin", File.ReadAllText(FileOf("userstate.unreadable1")));
        Assert.True(File.Exists(FileOf("usercreationdata.unreadable1")));

        data.AddToTotalCoinCount(7);
        File.WriteAllText(FileOf("userstate"), "oh");
        data.LoadUserState();
        Assert.Equal(7, data.GetTotalCoinCount()); // the coins in memory are kept
        Assert.Equal(7, Start().GetTotalCoinCount()); // and saved again at once, in case the program is killed
        Assert.Equal("oh", File.ReadAllText(FileOf("userstate.unreadable2")));
    }

    /// <summary>Everything has been read by then: only a start needs the files.</summary>
    [Fact]
    public void Files_that_another_program_holds_while_this_one_runs_lose_nothing()
    {
        var data = Start();
        data.AddToTotalCoinCount(9);
        data.SaveNewUserCreationCoinsOnly(1);
        Assert.True(data.SaveUserState() && data.SaveUserCreationDataStore());
        using (Hold("userstate"))
        using (Hold("usercreationdata"))
        {
            data.ReloadUserData();
            data.AddToTotalCoinCount(4);
            data.SaveNewUserCreationCoinsOnly(2);
            data.SaveUserState();
            data.SaveUserCreationDataStore();
        }
        foreach (var found in (DataManager[])[data, Start()])
            Assert.Equal((13, 2), (found.GetTotalCoinCount(), found.GetUserCreationCount()));

        static FileStream Hold(string name) => new(FileOf(name), FileMode.Open, FileAccess.ReadWrite, FileShare.None);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_copy_that_cannot_be_read_costs_nothing(bool isOnBadPlace)
    {
        if (!BadPlace.Exists) return;
        var data = Start();
        data.SetUserCreationTitle(data.SaveNewUserCreationCoinsOnly(1), "Castle");
        data.SaveUserCreationDataStore();
        var copy = FileOf("usercreationdata.copy");
        if (isOnBadPlace) BadPlace.Put(copy);
        using var held = isOnBadPlace ? null : new FileStream(copy, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        Assert.Equal("Castle", Start().GetUserCreations().Values.Single().Title);
    }

    /// <summary>A later try may read it: disks find some places again, and a network's folder may only be away for a moment.</summary>
    [Fact]
    public void A_photo_that_cannot_be_read_stays_in_its_place()
    {
        if (!BadPlace.Exists) return;
        var data = Start();
        var uid = data.SaveNewUserCreationWithPhoto(new([1]), new([2]));
        var file = CreationPhotos.PathOf(uid, thumbnail: false);
        File.Move(file, file + ".found");
        BadPlace.Put(file);
        Assert.False(data.LoadUserCreationPhoto($"{uid}", out _));
        File.Move(file + ".found", file, overwrite: true);
        Assert.True(data.LoadUserCreationPhoto($"{uid}", out _));
    }

    [Fact]
    public void Null_values_in_files_are_ignored()
    {
        File.WriteAllText(FileOf("userstate"), """
            {"UserStateVersion": 10, "_totalCoinCount": 5, "_launchTime": null, "_racingStats": null,
             "_serializedTagsScanned": [40.5, null, 41],
             "_serializedExercisesCompleted": [null,
               {"uid": 11, "completedTimestamp": "2026-05-04T09:00:00.0000000Z", "removedTimestamp": null}, null],
             "_serializedReportedPostIds": [null],
             "_cloudLedger": {"accounts": {"mika": null, "kim": {"earned": {"tablet": null, "phone": 3}}}}}
            """);
        File.WriteAllText(FileOf("usercreationdata"),
            """{"userCreationDataVersion": 7, "_serializedUserCreations": [null, {"_uid": 2, "_gameEventList": [null]}]}""");
        var data = Start();
        Assert.Equal((5, 0, 11), (data.GetTotalCoinCount(), data.GetRacingStats().BestRaceCoins,
            data.GetCompletedExercises().Single().UID));
        Assert.Equal([40.5f, 41], data.GetScannedTags());
        Assert.Empty(data.GetReportedPosts());
        Assert.Equal((1, 0), (data.GetUserCreationCount(), data.GetUserCreation(2)!.GetGameEventsCoinCount()));
        Assert.True(data.SaveUserState());
    }

    [Fact]
    public void A_save_before_anything_was_read_does_not_overwrite_the_users_file()
    {
        var before = Start();
        before.AddToTotalCoinCount(9);
        before.SaveUserState();
        before.SaveNewUserCreationCoinsOnly(4);
        before.SaveUserCreationDataStore();

        Start().SaveUserState();
        Start().SaveUserCreationDataStore();
        Start().GetAppLaunchDetails(out _, out _);
        Assert.Equal((9, 1), (Start().GetTotalCoinCount(), Start().GetUserCreationCount()));
    }

    [Fact]
    public void The_first_of_duplicate_favourites_is_kept_and_removals_are_remembered_for_the_cloud()
    {
        File.WriteAllText(FileOf("userstate"), """
            {"UserStateVersion": 10, "_serializedFavoriteStates": [
              {"_identifier": "a", "_creationTime": "1"}, {"_identifier": "a", "_creationTime": "2"}]}
            """);
        var data = Start();
        Assert.Equal("1", data.GetFavorites().Single().GetCreationTime());

        Assert.True(data.RemoveFavoriteContent("a"));
        Assert.False(data.RemoveFavoriteContent("a"));
        Assert.Empty(data.GetRemovedFavorites()); // nobody has ever signed in

        data.UpdateUserProgression(data.UserOnboardingProgressData with { HasUserBeenLoggedIn = true });
        Assert.True(data.AddFavoriteContent("a", ""));
        Assert.False(data.AddFavoriteContent("a", ""));
        data.RemoveFavoriteContent("a");
        Assert.Equal(["a"], data.GetRemovedFavorites());
        data.AddFavoriteContent("a", "");
        Assert.Empty(data.GetRemovedFavorites());

        data.DeleteUserStateDataStore(); // the user stays signed in
        data.AddFavoriteContent("a", "");
        data.RemoveFavoriteContent("a");
        Assert.Equal(["a"], data.GetRemovedFavorites());
    }

    [Fact]
    public void A_reset_deletes_all_progress_but_does_not_repeat_the_introduction_to_the_field()
    {
        var data = Start();
        data.AddToTotalCoinCount(9);
        data.SaveUserState();
        data.SaveNewUserCreationWithPhoto(new([1]), new([2]));
        data.SaveUserCreationDataStore();
        int? told = null;
        data.OnCoinCountChanged += coins => told = coins;

        data.DeleteUserStateDataStore();
        data.DeleteUserCreationDataStore();
        data.ReloadUserData();
        data.ResetTotalCoinCount();
        data.ResetRacingStats();
        Assert.Equal((0, 0, 0), (data.GetTotalCoinCount(), data.GetUserCreationCount(), told));
        Assert.True(data.UserOnboardingProgressData.HasUserBeenPreparedForNewBiomeScroller);
        Assert.Empty(Directory.GetFileSystemEntries(FileOf("usercreations")));
        Assert.Equal(["usercreations"], Directory.GetFileSystemEntries(Folders.Data).Select(Path.GetFileName));
    }

    [Fact]
    public void A_reset_does_not_mend_a_figure()
    {
        var (rooms, firmware) = (StartRooms(), new ZEKORevision(5, 1, 7, 0));
        var figures = new FigureRoom(rooms.File, Figures);
        figures.NoteUpdateInVain("pelto", firmware);
        figures.BeginRestoration("pelto");
        rooms.Data.DeleteUserStateDataStore();
        figures = new(StartRooms().File, Figures);
        Assert.True(figures.IsUpdatedInVain("pelto", firmware) && figures.IsRestorationUnfinished("pelto"));
    }

    [Fact]
    public void The_first_launch_of_a_day_is_detected_and_level_plays_count_to_three()
    {
        var data = Start();
        data.GetAppLaunchDetails(out _, out var isFirst);
        data.GetAppLaunchDetails(out var launches, out var isStillFirst);
        Assert.Equal((true, 2, false), (isFirst, launches, isStillFirst));

        File.WriteAllText(FileOf("userstate"),
            File.ReadAllText(FileOf("userstate")).Replace("05/04/2026", "05/03/2026", StringComparison.Ordinal));
        Start().GetAppLaunchDetails(out _, out var isFirstOfDay);
        Assert.True(isFirstOfDay); // the previous launch was yesterday

        Assert.Equal([1, 2, 3, 3], Enumerable.Range(0, 4).Select(_ => data.IncrementAndGetLevelPlayCount()));
    }

    [Fact]
    public void Yes_no_settings_default_to_yes()
    {
        var data = Start();
        Assert.True(data.GetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically));
        data.SetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically, false);
        Assert.False(data.GetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically));
        Assert.Equal(0, SavedValues.Number("ShowQrHelpAutomatically", 5));
    }

    [Fact]
    public void Onboarding_progress_is_saved_but_only_when_it_changes()
    {
        var rooms = StartRooms();
        var onboarding = new UserOnboardingManager(rooms.Onboarding);
        Assert.False(onboarding.IsTutorialStepResolved("wave"));
        onboarding.UpdatePrivacyPolicyAccepted(false);
        Assert.False(File.Exists(FileOf("userstate")));

        onboarding.UpdatePrivacyPolicyAccepted(true);
        onboarding.UpdateFirstTimeUserFlowToCompleted();
        onboarding.ResolveTutorialStep("wave");
        onboarding.ResolveTutorialStep("wave");
        var next = new UserOnboardingManager(StartRooms().Onboarding);
        Assert.True(next.HasUserAcceptedPrivacyPolicy && next.HasSeenIntroVideo && next.HasUserBeenPreparedForNewBiomeScroller
            && next.IsTutorialStepResolved("wave"));
        Assert.False(next.HasAnyFigureBeenOnboarded || next.HasUserSeenStoreRatingPopUp);
        next.ResetTutorialSteps();
        Assert.False(next.IsTutorialStepResolved("wave"));

        Figures.ConnectedSubscription.Invoke("a1", new(true, FigureType.Pelto));
        Assert.True(rooms.Data.HasUserBeenConnectedToFigure());
    }

    [Fact]
    public void Friends_that_are_connected_during_a_reset_stay_known()
    {
        var data = Start();
        foreach (var name in (string[])["Pelto", "Nuri"]) Figures.Add(new SampleFigure(FigureType.Pelto, name));
        data.DeleteUserStateDataStore();
        foreach (var figure in Figures.FigureModels.ToArray()) Figures.Remove(figure.DeviceID);
        Assert.True(data.HasUserBeenConnectedToFigure(atOnce: 2));
    }

    [Fact]
    public void A_sibling_has_not_had_the_figures_of_another_child()
    {
        var rooms = StartRooms();
        rooms.Owners.SignIn("mika");
        rooms.Onboarding.SetUserHasBeenConnectedToFigure(2);
        Assert.Equal(2, ShowNext("mika"));
        Assert.Equal(0, ShowNext("kim"));
        rooms.Data.SetUserHasBeenConnectedToFigure();
        Assert.Equal(2, ShowNext("mika"));
        Assert.Equal(1, ShowNext("kim"));

        int ShowNext(string account)
        {
            rooms = StartRooms();
            rooms.Owners.SignOut();
            rooms.Owners.SignIn(account);
            return Enumerable.Range(1, 2).Count(rooms.Data.HasUserBeenConnectedToFigure);
        }
    }

    [Fact]
    public void A_scanned_tag_is_saved_once_and_immediately()
    {
        Start();
        Figures.TagIdSubscription.Invoke("a1", TagId.StartPortalPelto);
        Figures.TagIdSubscription.Invoke("a1", TagId.StartPortalPelto);
        Assert.Equal([184], Start().GetScannedTags());
    }
}
