using App.Data;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Data;

/// <summary>Two children who use the same devices, each with an account of their own.</summary>
public sealed class OwnerTests : DataTestBase
{
    private readonly Cloud cloud = new();
    private int tablets;

    private Tablet NewTablet(string account = "mika") => new(cloud, Path.Combine(Folders.User, $"tablet{++tablets}"), account);

    [Fact]
    public void Progress_made_without_a_network_waits_on_the_device_for_its_owner()
    {
        var tablet = NewTablet();
        Play(tablet, coins: 10, race: 7, exercise: 11, favourite: "tower", set: "81201");
        DropAll();
        tablet.SignOut();
        tablet.SignIn("kim");
        cloud.Serve();
        Assert.Equal("0 coins, best race 0, exercises: , favourites: , sets: ", Describe(tablet));

        tablet.Data.AddToDigitalCollection("81201");
        tablet.Data.RemoveFromDigitalCollection("81201");
        cloud.Serve();
        tablet.SignOut();
        tablet.SignIn("mika");
        cloud.Serve();
        Assert.Equal("10 coins, best race 7, exercises: 11, favourites: tower, sets: 81201", Describe(tablet));
        Assert.Equal(Describe(tablet), Describe(Synced(NewTablet())));
    }

    private void DropAll()
    {
        while (cloud.Requests.Count > 0)
        {
            cloud.Requests[0].Drop();
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    private Tablet Synced(Tablet tablet)
    {
        tablet.Sync.SyncAll(isLoginSync: true, null);
        cloud.Serve();
        return tablet;
    }

    private static void Play(Tablet tablet, int coins, int race, int exercise, string favourite, string set)
    {
        var data = tablet.Data;
        tablet.Earn(coins);
        data.SaveRace(race);
        data.AddToDigitalCollection(set);
        data.SetExerciseCompleted(exercise);
        data.AddFavoriteContent(favourite, "01/02/2026 03:04:05");
        data.SaveUserState();
        tablet.Sync.SyncAll(isLoginSync: false, null);
    }

    private static string Describe(Tablet tablet)
    {
        var data = tablet.Data;
        return $"{data.GetTotalCoinCount()} coins, best race {data.GetRacingStats().BestRaceCoins}, "
            + $"exercises: {string.Join(' ', data.GetCompletedExercises().Select(static exercise => exercise.UID).Order())}, "
            + $"favourites: {string.Join(' ', data.GetFavorites().Select(static favourite => favourite.GetIdentifier()).Order())}, "
            + $"sets: {string.Join(' ', data.GetDigitalCollection().Select(static set => set.Sku).Where(data.IsInDigitalCollection).Order())}";
    }
}
