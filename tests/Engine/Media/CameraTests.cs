using Engine.Maths;
using Engine.Media;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;

namespace Engine.Tests.Media;

public sealed class CameraTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose()
    {
        CameraFeed.PictureFile = null;
        run.Dispose();
    }

    [Fact]
    public void A_picture_file_can_play_the_camera()
    {
        using (var none = new CameraFeed()) Assert.False(none.Start());

        var picture = new Texture(30, 20);
        picture[0, 0] = new Color(1, 0, 0);
        CameraFeed.PictureFile = Path.Combine(Folders.Cache, "card.png");
        File.WriteAllBytes(CameraFeed.PictureFile, picture.ToPng());

        using var feed = new CameraFeed(Assert.Single(CameraFeed.Devices));
        Assert.True(feed.Start());
        HandClock.Advance(0.1);
        Assert.True(feed.HasNewPicture);
        Assert.Equal((30, 20, new Pixel(255, 0, 0)), (feed.Width, feed.Height, feed.Pixels[0]));
        feed.Pause();
        HandClock.Advance(0.1);
        Assert.False(feed.HasNewPicture);

        feed.Start();
        CameraFeed.PictureFile = Path.Combine(Folders.Cache, "table.svg");
        File.WriteAllText(CameraFeed.PictureFile, """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2 2">
              <rect width="2" height="2"/><rect y="1" width="2" height="1" fill="#00F"/>
            </svg>
            """);
        HandClock.Advance(0.1);
        Assert.Equal((1280, 720, new Pixel(0, 0, 255), new Pixel(0, 0, 0)), (feed.Width, feed.Height, feed.Pixels[0], feed.Pixels[^1]));

        CameraFeed.PictureFile = null; // as if the camera had been unplugged
        HandClock.Advance(0.1);
        Assert.Equal((false, false), (feed.IsPlaying, feed.Start()));
    }
}
