using App.Creations.SocialContent;
using Engine;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Creations;

public sealed class SeenContentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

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
