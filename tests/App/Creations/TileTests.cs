using App.Creations.SocialContent;
using App.Creations.Tiles;
using Engine;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Creations;

public sealed class TileTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");

    public void Dispose() => run.Dispose();

    [Fact]
    public void New_tiles_grow_one_after_the_other_and_keep_their_pictures_until_the_next_ones_come()
    {
        var picture = new Sprite(new Texture(16, 9));
        var tiles = new[] { "a", "b" }.Select(id =>
        {
            var tile = Templates.Find(nameof(PostTemplate))!.Copy<RemoteUserCreationButton>(canvas.Object);
            Initialize(tile, id);
            tile.IsSeen = true;
            return tile;
        }).ToArray();
        Assert.Equal([0, 0], Sizes(static tile => tile.Face));
        for (var i = 0; i < tiles.Length; i++) tiles[i].SetImage(picture, i);
        HandClock.Advance(0.1);
        Assert.True(Sizes(static tile => tile.Animator) is [> 0, 0]);
        HandClock.Advance(0.45);
        Assert.True(Sizes(static tile => tile.Face) is [1, 1] && Sizes(static tile => tile.Animator) is [1, not 1]);
        HandClock.Advance(0.1);
        Assert.Equal([1, 1], Sizes(static tile => tile.Animator));

        tiles[0].IsSeen = false;
        tiles[0].IsSeen = true;
        tiles[0].SetImage(picture, 0);
        Assert.True(Sizes(static tile => tile.Face) is [1, 1] && Sizes(static tile => tile.Animator) is [1, 1]);

        Initialize(tiles[0], "a"); // at the next visit its author may have another avatar
        Assert.True(tiles[0] is { WantsImage: true, Animator.Active: true, ContentImage.Sprite: not null });

        static void Initialize(RemoteUserCreationButton tile, string id) =>
            tile.Initialize(new(new SharedPost(id, id, null, null)), static () => { });

        float[] Sizes(Func<RemoteUserCreationButton, SceneObject> part) => [.. tiles.Select(tile => part(tile).Place.LocalScale.X)];
    }

    [Fact]
    public void Tiles_are_tilted_by_turns_as_a_whole_or_in_the_marked_part()
    {
        var wall = new SceneObject("wall", canvas.Object);
        var rotater = wall.Add<ChildTransformRotater>();
        var (whole, marked) = (new SceneObject("whole", wall), new SceneObject("marked", wall));
        var part = new SceneObject("part", marked);
        part.Add<RotationTarget>();
        rotater.ApplyRotations();
        Assert.Equal([-1, 0, 1], new[] { whole, marked, part }.Select(static one => Math.Sign(one.Place.LocalRotation.Z)));
    }
}
