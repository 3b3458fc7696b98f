using App.AccountService;
using App.Creations.SocialContent;
using App.Tests.AccountService;
using Engine;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Creations;

public sealed class SeenContentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void The_people_whom_a_child_has_blocked_are_kept_for_that_child_until_its_account_is_deleted()
    {
        var account = new AccountStub();
        using var profile = new ProfileServiceFacade(account, account);
        using var blocked = new BlockedPeople(profile, new IdServiceFacade(account));
        account.Become("mika");
        blocked.Add("nuri");
        HandClock.Advance(0.1);
        Assert.True(IsBlocked(next: "mika"));
        Assert.False(IsBlocked(next: "kim"));
        account.Become("mika");
        account.DeleteAccount();
        HandClock.Advance(0.1);
        Assert.False(IsBlocked(next: "mika"));

        // Mika's list is being read when the next child signs in.
        bool IsBlocked(string next)
        {
            account.Become("mika");
            blocked.Forget();
            var reading = blocked.Recall();
            account.Become(next);
            Assert.True(HandClock.AdvanceUntil(() => reading.IsCompleted));
            return blocked.Contains("nuri");
        }
    }

    [Fact]
    public void Pictures_and_posts_seen_before_are_read_from_disk()
    {
        SeenContent.Keep("https://community.example/pictures/1/small", new Texture(20, 10));
        SeenContent.Keep("posts", new List<SharedPost> { new("Boat", "1", [new(new(new("a"), new("b")))], new("2", "Noa")) });
        HandClock.Advance(0.1);

        (Sprite? Picture, List<SharedPost>? Posts, List<SharedPost>? Others) found = default;
        var reading = Read();
        Assert.True(HandClock.AdvanceUntil(() => reading.IsCompleted));
        Assert.Equal(new(20, 10), found.Picture!.Size);
        Assert.Equal("b", found.Posts!.Single().Images!.Single().ImageUrls!.Small!.Url);
        Assert.Null(found.Others);

        async Task Read() => found = (await SeenContent.RecallPicture("https://community.example/pictures/1/small"),
            await SeenContent.Recall<List<SharedPost>>("posts"), await SeenContent.Recall<List<SharedPost>>("others"));
    }
}
