using App.Figures.Connecting;
using App.Toys;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;
using SDL;
using static SDL.SDL3;

namespace Journeys;

/// <summary>What a user without a toy does with the simulated ones on the bench.</summary>
public sealed class BenchTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private SceneObject Of(Toy toy, string name) =>
        journey.Find(toy.Id).Child(name) ?? throw new InvalidOperationException($"{toy.Name} has no {name}.");

    /// <summary>The toy's entry in the list of devices that the app has found.</summary>
    private SceneObject Device(Toy toy) => journey.Find("Found").Get<ScrollView>()!.Content!.Child(toy.Id)!;

    private bool Says(Toy toy, string words) =>
        Device(toy).AllBelow<Label>().Any(label => label.Text.Contains(words, StringComparison.Ordinal));

    private static void Press(SceneObject thing, float across = 0.5f) => Hand.Tap(thing.Rect, across);

    /// <summary>Presses what connects Pelto on the bench, without waiting for it.</summary>
    private Figure ConnectPelto()
    {
        var pelto = journey.Toys.Pelto;
        Press(Of(pelto, "Power"));
        Press(journey.Find("Devices tab"));
        Press(journey.Find("Search"));
        journey.WaitFor("it is found", () => Device(pelto) is not null);
        Press(Device(pelto).Child("Top/Connect")!);
        return pelto;
    }

    /// <summary>Scrolls the list around the thing until it can be pressed.</summary>
    internal static SceneObject Reveal(SceneObject thing)
    {
        var list = thing.FindAbove<ScrollView>()!;
        var view = list.Viewport.Rect;
        float Height(UiRect rect, float part) => rect.PointToWorld(new(rect.Min + rect.Size * part, 0)).Y;
        for (var place = 1f; place > -0.05f; place -= 0.1f)
        {
            list.Position = new(0, place);
            HandClock.Advance(HandClock.FrameTime);
            if (Height(thing.Rect, 0) >= Height(view, 0) && Height(thing.Rect, 1) <= Height(view, 1)) break;
        }
        return thing;
    }

    [Fact]
    public void A_narrow_window_folds_the_bench_and_a_wide_one_shows_it_again()
    {
        Assert.Equal((true, 424), Bench(1600));
        Assert.Equal((false, 64), Bench(860));
        Press(journey.Find("Bench/Folded")); // all the same it can be unfolded there: what is left shows the figures
        Assert.Equal((true, 424), Bench(870));
        Assert.Equal((true, 424), Bench(1600));
        Press(journey.Find("Bench/Fold"));
        Bench(860);
        Assert.Equal((false, 64), Bench(1600)); // as the user has left it

        static unsafe (bool IsOpen, float Width) Bench(int windowWidth)
        {
            int count;
            var windows = SDL_GetWindows(&count);
            Assert.True(SDL_SetWindowSize(windows[0], windowWidth, 900));
            SDL_free(windows);
            var changed = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED };
            SDL_PushEvent(&changed);
            HandClock.Advance(3 * HandClock.FrameTime);
            return (Scenes.FindObject("Tools") is { ActiveInScene: true }, Window.BesideWidth);
        }
    }

    [Fact]
    public void Toys_are_found_connected_driven_renamed_and_lost()
    {
        var (pelto, varno, hub) = (journey.Toys.Pelto, journey.Toys.Varno, journey.Toys.Hub);
        Press(Of(pelto, "Power"));
        Press(Of(varno, "Power"));
        Press(journey.Find("Devices tab"));
        Press(journey.Find("Search"));
        journey.WaitFor("both are found", () => Device(pelto) is not null && Device(varno) is not null);

        Press(Of(varno, "Distance"), across: 0.6f);
        journey.WaitFor("the nearest comes first", () => Device(pelto).ChildIndex < Device(varno).ChildIndex);
        Press(Of(pelto, "Distance"), across: 0.8f);
        journey.WaitFor("the nearest comes first", () => Device(varno).ChildIndex < Device(pelto).ChildIndex);

        // The hub's card on the bench is below the others, so it is switched on by code.
        hub.SwitchOn();
        hub.Metres = 0.5f;
        journey.WaitFor("the hub is found", () => Device(hub) is { ChildIndex: 0 });
        Press(Device(hub).Child("Top/Connect")!);
        journey.WaitFor("it answers", () => Says(hub, "Answers questions: 1"));
        journey.WaitFor("it is connected", () => Says(hub, "Questions about modes"));
        Assert.False(Says(hub, "modes: 0"));

        Press(Device(hub).Child("Port 0/Drive")!, across: 0.9f);
        journey.WaitFor("the motor turns", () => hub.MotorA.Speed > 70);
        journey.WaitFor("its value is live", () => Says(hub, $"{hub.MotorA.Speed}"));
        Press(Device(hub).Child("Port 0/Mode")!);
        journey.WaitFor("another mode is shown", () => Says(hub, "SPEED"));
        var dark = hub.Light.Color;
        Press(Reveal(Device(hub).Child("Port 50/Colour 6")!));
        journey.WaitFor("the lamp shines", () => hub.Light.Color != dark);

        Press(Reveal(Device(hub).Child("Renaming/New name")!));
        Hand.Type("Red crane");
        Press(Device(hub).Child("Renaming/Rename")!);
        journey.WaitFor("it has its new name", () => hub.Name == "Red crane" && Says(hub, "Red crane"));
        journey.Keep("bench-devices");

        hub.Vanish();
        journey.WaitFor("the failure is told", () => Says(hub, "Connection lost"), seconds: 2);
        hub.SwitchOn();
        journey.WaitFor("it is back", () => Says(hub, "Connect"), seconds: 12);
        Press(Device(hub).Child("Top/Connect")!);
        journey.WaitFor("it knows its modes", () => Says(hub, "Questions about modes: 0"));
    }

    [Fact]
    public void Each_start_tag_begins_a_level_and_none_ends_one()
    {
        var pelto = journey.Toys.Pelto;
        Press(Of(pelto, "Power"));
        Press(Of(pelto, "Level"));
        Assert.Equal(pelto.Kind.StartPortal, pelto.LastTag);
        Press(Of(pelto, "Coin"));
        Press(Of(pelto, "Level"));
        Press(Of(pelto, "Tag"));
        Press(Of(pelto, "Race"));
        Assert.Equal((true, false, 1), (pelto.IsInLevel, pelto.IsInRace, pelto.Coins));
        Press(Of(pelto, "Finish"));
        Press(Of(pelto, "Tag"));
        Assert.Equal((true, TagId.SpecialPortalDash30), (pelto.IsInLevel, pelto.LastTag));
    }

    [Fact]
    public void A_connection_lost_while_the_device_is_queried_is_shown()
    {
        var pelto = ConnectPelto();
        journey.WaitFor("it answers", () => Says(pelto, "Answers questions"));
        Press(Of(pelto, "Distance"), across: 0.98f); // out of reach
        journey.WaitFor("the failure is told", () => Says(pelto, "Connection lost"), seconds: 3);
    }

    [Fact]
    public void The_app_finds_a_toy_that_was_connected_on_the_bench()
    {
        var pelto = ConnectPelto();
        journey.WaitFor("it is connected", () => Says(pelto, "Questions about modes"));
        Press(journey.Find("Devices tab"));
        Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("the app has it", () => Services.Current!.Get<IFigureModelManager>().IsDeviceConnected(pelto.Id));
    }

    [Fact]
    public void A_hub_whose_update_failed_is_repaired_with_its_own_button()
    {
        var hub = journey.Toys.BrokenHub;
        Press(Reveal(Of(hub, "Power")));
        HandClock.Advance(HandClock.FrameTime);
        Press(Of(hub, "Repair"));
        journey.WaitFor("it runs again", () => hub is { IsInFlashLoader: false, IsOn: true, IsConnected: false }, seconds: 60);
        Assert.True(Of(hub, "Press button").ActiveInScene);
    }

    [Fact]
    public void The_user_chooses_who_is_whose_friend()
    {
        var pelto = journey.Toys.Pelto;
        var nuri = journey.Toys.Nuri;
        var varno = journey.Toys.Varno;
        var lirra = journey.Toys.Lirra;
        Assert.False(pelto.HasFriend || nuri.HasFriend); // they can become friends by being connected one after the other
        Choose(pelto, "Nuri");
        Assert.Equal((true, pelto.FriendshipCode), (nuri.HasFriend, nuri.FriendshipCode));
        Choose(varno, "Pelto");
        Assert.Equal((varno.FriendshipCode, false, false), (pelto.FriendshipCode, nuri.HasFriend, lirra.HasFriend));
        Choose(varno, "A friend elsewhere");
        Assert.Equal((true, false), (varno.HasFriend, pelto.HasFriend));
        Choose(varno, "No friend");
        Assert.False(varno.HasFriend);

        void Choose(Toy toy, string friend)
        {
            Press(Reveal(journey.Find("Friend of " + toy.Id)));
            HandClock.Advance(0.1);
            Press(journey.Find("Options").AllBelow<Label>().First(label => label.Text == friend).Object);
            HandClock.Advance(0.1);
        }
    }

    [Fact]
    public void All_messages_between_app_and_Bluetooth_module_are_recorded_on_demand()
    {
        Press(journey.Find("Messages tab"));
        Press(journey.Find("Record"));
        Press(Of(journey.Toys.Pelto, "Power"));
        Press(journey.Find("Devices tab"));
        Press(journey.Find("Search"));
        journey.WaitFor("it is found", () => Device(journey.Toys.Pelto) is not null);
        Press(journey.Find("Messages tab"));
        Press(journey.Find("Record"));

        var lines = File.ReadAllLines(Path.Combine(Folders.User, "bluetooth.txt"));
        Assert.Contains(lines, line => line.EndsWith("> SetScanState|T", StringComparison.Ordinal));
        Assert.Contains(lines, line => line.Contains("< DeviceStateChanged|" + journey.Toys.Pelto.Id, StringComparison.Ordinal));
    }
}
