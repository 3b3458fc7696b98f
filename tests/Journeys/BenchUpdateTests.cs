using App;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Messages;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>Toys get new software on the bench while the app searches for figures, plays with them or updates them itself.</summary>
public sealed class BenchUpdateTests : IDisposable
{
    private static readonly ZEKORevision oldFirmware = new(5, 1, 0, 0), newFirmware = new(5, 1, 7, 0);

    private readonly Journey journey = new();
    private readonly SceneObject panel;

    public BenchUpdateTests()
    {
        Hand.Tap(journey.Find("Updates tab").Rect);
        panel = journey.Find("Trouble").Parent!; // the tab has the same name as its content
    }

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    private void Choose(string list, string option)
    {
        var choice = panel.Child(list)!.Get<DropDown>()!;
        choice.Value = choice.Options.ToList().IndexOf(option);
        HandClock.Advance(0.1);
    }

    private void Press(string button)
    {
        HandClock.Advance(0.1);
        Assert.True(panel.Child(button)!.Get<Button>()!.Usable, $"\"{button}\" cannot be pressed.");
        Hand.Tap(panel.Child(button)!.Rect);
    }

    private bool Says(string words) => panel.AllBelow<Label>().Any(label => label.Text == words);

    private void WaitForApp(Figure figure)
    {
        var connections = Get<IConnectionStateManager>();
        connections.ConnectToDevice(figure.Id, this, timeoutDuration: 20);
        journey.WaitFor("the app has the figure", () => Get<IFigureModelManager>().IsDeviceConnected(figure.Id));
    }

    [Theory]
    [InlineData("Asset pack", "All goes well", "Updated")]
    [InlineData("Asset pack", "Refuses", "It refuses the image")]
    [InlineData("Firmware", "Falls silent", "It does not answer")]
    [InlineData("Firmware", "All goes well", "Stopped")]
    public void However_an_update_ends_the_app_can_connect_the_figure_afterwards(string image, string trouble, string end)
    {
        journey.Toys.Pelto.SwitchOn();
        Choose("Trouble", trouble);
        Press(image);
        if (end == "Stopped")
        {
            journey.WaitFor("it is half done", () => panel.AllBelow<Label>().Any(label => label.Text == "50%"));
            Press("Stop");
        }
        journey.WaitFor(end, () => Says(end), seconds: 90);
        journey.Toys.Pelto.Trouble = new();
        WaitForApp(journey.Toys.Pelto);
    }

    [Fact]
    public void A_hub_is_updated_over_a_weak_radio()
    {
        journey.Toys.Hub.SwitchOn();
        Choose("Toy", "Hub");
        Assert.DoesNotContain("Falls silent", panel.Child("Trouble")!.Get<DropDown>()!.Options); // only figures do
        Choose("Trouble", "Weak signal");
        Press("Firmware");
        journey.WaitFor("it is updated", () => Says("Updated"), seconds: 200);
        Assert.Equal("1.1.00.0000", journey.Toys.Hub.Firmware.RevisionString);
    }

    [Theory]
    [InlineData("Varno")]
    [InlineData("Pelto")]
    public void An_update_by_the_app_stops_that_of_the_bench_and_keeps_it_from_starting_another(string toy)
    {
        var (pelto, varno) = (journey.Toys.Pelto, journey.Toys.Varno);
        pelto.Firmware = varno.Firmware = oldFirmware;
        pelto.SwitchOn();
        varno.SwitchOn();
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.Find("StartUpdate");

        Choose("Toy", toy);
        Press("Firmware");
        journey.WaitFor("the bench is at it", () => panel.AllBelow<Label>().Any(label => label.Text == "20%"));
        journey.Tap("StartUpdate");
        journey.WaitFor("the bench has stopped", () => Says("Stopped"));
        HandClock.Advance(0.1);
        Assert.False(panel.Child("Firmware")!.Get<Button>()!.Usable);
        journey.WaitFor("the app has updated its figure",
            () => Get<INavigationController>().CurrentScreenType == UiScreenType.DeviceFlashFinish, seconds: 200);
        Assert.Equal((newFirmware, oldFirmware), (pelto.Firmware, varno.Firmware));
        Assert.True(Says("Stopped"));
        Assert.False(Says("100%"));
        Choose("Toy", "Varno");
        Press("Firmware");
        journey.WaitFor("the bench can update again", () => varno.Firmware.Equals(newFirmware), seconds: 60);
    }
}
