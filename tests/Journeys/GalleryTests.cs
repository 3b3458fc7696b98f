using Engine.Devices;
using Engine.Machine;
using Engine.Time;
using Gallery;
using SkiaSharp;

namespace Journeys;

public sealed class GalleryTests
{
    public static IEnumerable<TheoryDataRow<string, string>> PagesOnDevices() =>
        from page in GalleryPage.All
        from device in DeviceModel.All
        select new TheoryDataRow<string, string>(page.Name, device.Name);

    /// <summary>As when somebody clicks through the list of pages.</summary>
    [Fact]
    public void Pages_can_follow_each_other_in_one_window()
    {
        using var run = GalleryRun.Offscreen(DeviceModel.Tablet);
        foreach (var page in GalleryPage.All.Where(static one => one.Project == "App"))
        {
            run.Show(page);
            HandClock.Advance(page.BestAfter);
            Assert.All(LoggedErrors.Take(), error => Assert.Fail($"{page.Name}: {error.Text}\n{error.Stack}"));
        }
    }

    [Theory]
    [MemberData(nameof(PagesOnDevices))]
    public void Every_page_draws_something_and_fails_in_none_of_its_states(string name, string device)
    {
        var page = GalleryPage.ByName(name)!;
        using var run = GalleryRun.Offscreen(DeviceModel.ByName(device)!);
        using var picture = SKBitmap.Decode(run.Shoot(page, page.BestAfter));
        Assert.Equal(Device.Pixels, new(picture.Width, picture.Height));
        Assert.True(picture.Pixels.Distinct().Skip(2).Any(), "The picture is empty.");
        foreach (var state in page.States)
        {
            state.Show();
            HandClock.Advance(0.2);
        }
        Window.DevicePicture();
    }
}
