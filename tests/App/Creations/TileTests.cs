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
        Assert.True(tiles.All(static tile => tile.LoadingGhost.ActiveInScene), "The place of a new tile is never empty.");
        for (var i = 0; i < tiles.Length; i++) tiles[i].SetImage(picture, i);
        HandClock.Advance(0.1);
        Assert.True(Sizes(static tile => tile.Animator) is [> 0, 0]);
        HandClock.Advance(0.45);
        Assert.True(Sizes(static tile => tile.Face) is [1, 1] && Sizes(static tile => tile.Animator) is [1, not 1]);
        Assert.DoesNotContain(tiles, static tile => tile.LoadingGhost.Active);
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

    /// <summary>Creations are shared as whole cards, from tablets and phones, and the service makes small pictures of them.</summary>
    [Theory]
    [InlineData(480, 389, 9, 60, 260)] // saved on a tablet
    [InlineData(480, 329, 9, 60, 260)] // without coins
    [InlineData(480, 381, 9, 9, 260)] // shared later
    [InlineData(480, 429, 15, 92, 253)] // saved on a phone
    [InlineData(480, 270, 0, 0, 270)] // a photo alone
    public void The_tile_of_a_shared_card_shows_its_photo(int width, int height, int inset, int above, int photoHeight)
    {
        var card = new Texture(width, height);
        card.Edit(pixels =>
        {
            Array.Fill(pixels, new(255, 255, 255));
            Fill(pixels, inset, above - 9 - 40, 40, new(245, 245, 245)); // the title
            Fill(pixels, inset, above, photoHeight, new(120, 180, 230));
            Fill(pixels, inset, above + photoHeight + 9, 40, new(245, 245, 245)); // the coins
        });
        var photo = SharedCard.PhotoIn(new(card));
        Assert.Equal(width - 2 * inset, photo.Size.X, 2.1);
        Assert.Equal(photoHeight, photo.Size.Y, 2.1);
        Assert.Equal(height - above - photoHeight, photo.Low.Y, 2.1);

        void Fill(Pixel[] pixels, int left, int top, int high, Pixel color)
        {
            for (var y = Math.Max(0, top); y < Math.Min(height, top + high); y++)
                pixels.AsSpan((height - 1 - y) * width + left, width - 2 * left).Fill(color);
        }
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
