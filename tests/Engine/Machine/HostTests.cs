using System.Diagnostics;
using Engine.Controls;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Engine.Tests.Machine;

public sealed class HostTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void A_second_start_passes_its_link_to_the_running_program()
    {
        string? came = null;
        var waiting = RealWork.Begin();
        Host.LinkArrived += link =>
        {
            came = link;
            waiting.Dispose();
        };
        Assert.True(Host.Claim());
        var folder = Folders.User;
        Assert.Null(SingleStart.TryClaim(folder, _ => { }));

        // The second start may have been given the same folder by way of a link.
        var links = Directory.CreateTempSubdirectory("links").FullName;
        if (!OperatingSystem.IsWindows())
        {
            Directory.CreateSymbolicLink(Path.Combine(links, "temporary"), Path.GetDirectoryName(folder)!);
            folder = Path.Combine(links, "temporary", Path.GetFileName(folder));
        }
        _ = Task.Run(() => SingleStart.HandOver(folder, "companion://set/81201"), TestContext.Current.CancellationToken);
        HandClock.AdvanceUntil(() => came is not null);
        Assert.Equal(("companion://set/81201", came), (Host.Link, came));
        Directory.Delete(links, recursive: true);
    }

    [Fact]
    public void A_folder_that_cannot_be_written_is_not_taken_for_a_running_program()
    {
        if (OperatingSystem.IsWindows()) return;
        File.CreateSymbolicLink(Path.Combine(Folders.User, "running"), Path.Combine(Folders.User, "missing", "file"));
        Assert.ThrowsAny<IOException>(() => SingleStart.TryClaim(Folders.User, _ => { }));
    }

    [Theory]
    [InlineData("https://example.com/a?b=c d", true)]
    [InlineData("http://localhost:1/", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("--help", false)]
    public void Only_web_addresses_reach_the_browser(string address, bool opens)
    {
        Uri? shown = null;
        Host.Browser = uri => shown = uri;
        Assert.Equal(opens, Host.Browse(address));
        Assert.Equal(opens, shown is not null);
        Host.Browser = static _ => throw new IOException("There is no browser.");
        Assert.False(Host.Browse(address));
        Assert.Equal(opens, LoggedErrors.Take() is [_]);
    }

    [Fact]
    public void It_is_told_when_the_system_finds_no_browser()
    {
        if (OperatingSystem.IsWindows()) return;
        var failed = new List<Uri>();
        Host.BrowserFailed += failed.Add;
        foreach (var opener in (string[])["true", "false"])
        {
            var watching = Host.Watch(Process.Start(opener), new($"https://example.com/{opener}"));
            Assert.True(HandClock.AdvanceUntil(() => watching.IsCompletedSuccessfully));
        }
        Assert.Equal([new("https://example.com/false")], failed);
    }

    [Fact]
    public void A_question_outlives_its_scene_and_gives_the_button_that_was_pressed()
    {
        Scenes.Add("Next.plovo", () => { });
        var answer = Dialog.Ask("Bluetooth is off", "Switch it on?", "No", "Yes");
        Scenes.Load("Next");
        HandClock.Advance(0.1);
        Assert.False(answer.IsCompleted);
        Scenes.FindObject("Yes")!.Get<Button>()!.Click();
        Assert.True(answer.IsCompletedSuccessfully);
        HandClock.Advance(0.1);
        Assert.Null(Scenes.FindObject("Dialog"));

        answer = Dialog.Ask("Bluetooth is off", "Switch it on?", "No", "Yes");
        Hand.Strike((int)Key.Escape); // on a phone, Escape is the back button
        Assert.True(answer is { IsCompletedSuccessfully: true, Result: 0 });
    }
}
