using App;
using App.Figures.Connecting;
using App.Figures.Updating.Screens;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Messages;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>A child connects a figure with old firmware and updates it.</summary>
public sealed class UpdateTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-updates-").FullName;
    private Journey journey;

    public UpdateTests() => journey = new(data: folder);

    public void Dispose()
    {
        journey.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    private Figure MeetOldFigure(ZEKORevision firmware)
    {
        var pelto = journey.Toys.Pelto;
        pelto.Firmware = firmware;
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        Connect(pelto);
        return pelto;
    }

    private void Connect(Toy toy)
    {
        journey.Tap("DeviceRoster/Right/Cards/Content/" + toy.Id);
        journey.WaitFor(UiScreenType.DeviceFlashBegin, seconds: 20);
    }

    [Theory]
    [InlineData(5, 1, 0)]
    [InlineData(5, 0, 0)]
    public void An_old_figure_is_updated_and_ready_to_play(int major, int minor, int fix)
    {
        var pelto = MeetOldFigure(new(major, minor, fix, 0));
        journey.Keep("update-begin");
        pelto.Trouble = new() { BytesPerSecond = 600 };
        Device.BatteryLevel = 0.1f;
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.Popup);
        Hand.Strike((int)Key.Escape); // to look for a charger
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(Scenes.FindObject("BtnMOSK_BI/Continue")!.Rect);
        journey.WaitFor("the next page comes", static () => Scenes.FindAny<NavigationScreenDeviceFlashing>() is not null);
        var figures = Scenes.FindAny<NavigationScreenDeviceFlashing>()!.FigureCollection.Figures;
        Assert.NotNull(figures.Find(figure => figure.Object.Active)!.BellyScreenView.BellyScreen.Sprite);
        journey.WaitFor(UiScreenType.DeviceFlashing);
        var time = journey.Find("DeviceFlashing/Card/TimeLeft/Text").Get<Label>()!;
        journey.WaitFor("it says how long it takes", () => time.Text.StartsWith("Minutes left", StringComparison.Ordinal), seconds: 20);
        journey.Keep("update-running");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 400);
        HandClock.Advance(1);
        journey.Keep("update-done");
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
        journey.Tap("Done");
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Get<IFigureModelManager>().IsFigureConnected);
    }

    /// <summary>It needs two images, and connects again between them.</summary>
    [Fact]
    public void A_very_old_figure_that_was_found_for_a_level_gets_its_whole_update()
    {
        var pelto = journey.Toys.Pelto;
        pelto.Firmware = new(5, 0, 0, 0);
        pelto.SwitchOn();
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
        journey.Tap("play");
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 200);
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
    }

    /// <summary>A game's page behind the update still needs a figure.</summary>
    [Fact]
    public void Nobody_but_the_figure_that_was_asked_about_is_updated()
    {
        var (pelto, nuri) = (journey.Toys.Pelto, journey.Toys.Nuri);
        pelto.Firmware = nuri.Firmware = new(5, 1, 3, 0);
        journey.Tap("Intro/Start");
        journey.Tap("Card/Play");
        journey.Tap("GnarlokButton");
        journey.Tap("Buttons/Play");
        Get<INavigationController>().GoToDeviceRoster();
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        HandClock.Advance(5);
        Assert.False(pelto.IsConnected); // the child chooses
        Connect(pelto);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashing);
        nuri.SwitchOn();
        journey.WaitFor("Pelto restarts", () => !pelto.IsConnected, seconds: 120);
        pelto.Metres = Toy.Range + 1;
        journey.WaitFor(UiScreenType.DeviceFlashFigureDisconnected, seconds: 60);
        HandClock.Advance(10);
        Assert.Equal((false, "5.1.03.0000"), (nuri.IsConnected, nuri.Firmware.RevisionString));
        pelto.Metres = 1;
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 60);
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
    }

    /// <summary>A newer app has given the figure its games, or they are of this app's version. Nothing is sent for ever.</summary>
    [Theory]
    [InlineData(true, "The update is done.")]
    [InlineData(false, "You can play.")]
    public void A_figure_whose_games_expect_a_newer_engine_is_updated_once(bool isPackNewer, string end)
    {
        var pelto = journey.Toys.Pelto;
        var pack = pelto.Versions.AssetPack + (isPackNewer ? 1u : 0);
        pelto.Versions = new(pack, pack, pack, ExpectedEngine: 8, pelto.Versions.Engine);
        MeetOldFigure(pelto.Firmware);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 200);
        journey.Keep($"update-in-vain-{isPackNewer}");
        Assert.StartsWith(end, journey.Find("DeviceFlashFinish/Card/Information").Get<Label>()!.Text);
        journey.Tap("Done");
        journey.WaitFor(UiScreenType.FieldUi);

        pelto.SwitchOff();
        journey.WaitFor("it is off", () => !pelto.IsOn);
        pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("it is connected without another update", static () => Get<IFigureModelManager>().IsFigureConnected);
    }

    [Fact]
    public void Two_friends_are_updated_one_after_the_other()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        varno.Firmware = lirra.Firmware = new(5, 1, 0, 0);
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        varno.SwitchOn();
        lirra.SwitchOn();
        Connect(varno);
        Update("Varno is ready!");
        journey.WaitFor(UiScreenType.DeviceFlashBegin); // its friend has been found
        Update("Lirra is ready!");
        journey.WaitFor("both are there", () => Get<IFigureModelManager>().FigureModels.Count == 2, seconds: 40);
        Assert.Equal(varno.Firmware, lirra.Firmware);

        void Update(string end)
        {
            journey.Tap("StartUpdate");
            journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 100);
            Assert.Equal(end, journey.Find("DeviceFlashFinish/Card/Title").Get<Label>()!.Text);
            journey.Tap("Done");
        }
    }

    [Theory]
    [InlineData(1, UiScreenType.DeviceFlashFinish)]
    [InlineData(45, UiScreenType.ConnectAgain)]
    public void Switching_Bluetooth_off_while_the_figure_restarts_does_not_block_the_update(double secondsUntilAnswer, UiScreenType end)
    {
        var pelto = MeetOldFigure(new(5, 0, 0, 0));
        journey.Tap("StartUpdate");
        journey.WaitFor("the backup firmware is there", () => pelto.Firmware.RevisionString == "5.1.00.0000", seconds: 100);
        pelto.Vanish();
        journey.WaitFor("it is searched", () => Get<IConnectionStateManager>().CurrentState == State.Scanning);
        journey.Toys.IsBluetoothOn = false;
        journey.WaitFor(UiScreenType.Popup);
        HandClock.Advance(secondsUntilAnswer);
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Ok")!.Rect);
        pelto.SwitchOn();
        journey.WaitFor(end, seconds: 100);
    }

    [Theory]
    [InlineData("refuses", 1, UiScreenType.DeviceFlashError)]
    [InlineData("loses its link", 1, UiScreenType.DeviceFlashFigureDisconnected)]
    [InlineData("falls silent", 1, UiScreenType.DeviceFlashFigureDisconnected)]
    [InlineData("vanishes", 1, UiScreenType.DeviceFlashFigureDisconnected)]
    [InlineData("loses its link", 0, UiScreenType.ConnectAgain)]
    public void After_any_failure_a_second_try_updates_the_figure(string what, int minor, UiScreenType exit)
    {
        var pelto = MeetOldFigure(new(5, minor, 0, 0));
        if (minor > 0) pelto.Trouble = Make(what);
        journey.Tap("StartUpdate");
        if (minor == 0)
        {
            // A very old figure gets its backup firmware first, and fails with the image after it.
            journey.WaitFor("the backup firmware is there", () => pelto.Firmware.RevisionString == "5.1.00.0000", seconds: 100);
            pelto.Trouble = Make(what);
        }
        journey.WaitFor(exit, seconds: 120);
        HandClock.Advance(0.5);
        journey.Keep($"update-{what}-{minor}".Replace(' ', '-'));
        Assert.NotEqual("5.1.07.0000", pelto.Firmware.RevisionString);

        pelto.Trouble = new();
        pelto.SwitchOn();
        if (exit != UiScreenType.DeviceFlashFigureDisconnected) // this screen continues automatically
        {
            journey.Tap(exit == UiScreenType.ConnectAgain ? "ConnectAgainButton" : "TryAgain");
            journey.WaitFor(UiScreenType.DeviceRoster);
            Connect(pelto);
        }
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 200);
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
    }

    [Theory]
    [InlineData("falls silent", UiScreenType.DeviceFlashFigureDisconnected)]
    [InlineData("refuses", UiScreenType.DeviceFlashError)]
    public void An_interrupted_restoration_is_offered_again(string what, UiScreenType exit)
    {
        var pelto = BreakOffRestoration(what, exit);
        pelto.Trouble = new();
        if (exit == UiScreenType.DeviceFlashError) // the other screen searches for the figure by itself
        {
            journey.Tap("TryAgain");
            journey.WaitFor(UiScreenType.DeviceRoster);
            journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        }
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 200);
    }

    [Theory]
    [InlineData("falls silent", UiScreenType.DeviceFlashFigureDisconnected)]
    [InlineData("refuses", UiScreenType.DeviceFlashError)]
    public void An_interrupted_restoration_leads_no_child_to_the_settings_for_grown_ups(string what, UiScreenType exit)
    {
        BreakOffRestoration(what, exit);
        journey.Tap($"{exit}/Back");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    /// <summary>A link has led away, and the figure asks again while another page is open.</summary>
    [Fact]
    public void An_old_question_about_a_restoration_leads_no_child_back_to_the_settings_for_grown_ups()
    {
        var pelto = BreakOffRestoration("refuses", UiScreenType.DeviceFlashError);
        pelto.Trouble = new();
        Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("the figure asks", () => Get<IConnectionStateManager>().CurrentState == State.CheckingVersions);
        HandClock.Advance(1);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void The_roster_leads_home_when_the_figure_is_switched_off_before_the_second_try()
    {
        var pelto = BreakOffRestoration("refuses", UiScreenType.DeviceFlashError);
        journey.Tap("TryAgain");
        journey.WaitFor(UiScreenType.DeviceRoster);
        Connect(pelto);
        pelto.SwitchOff();
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void An_interrupted_restoration_can_be_declined()
    {
        var pelto = BreakOffRestoration("refuses", UiScreenType.DeviceFlashError);
        journey.Tap("TryAgain");
        journey.WaitFor(UiScreenType.DeviceRoster);
        Connect(pelto);
        journey.Tap("DeviceFlashBegin/Back");
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Get<IFigureModelManager>().IsFigureConnected);
    }

    [Fact]
    public void An_interrupted_restoration_is_offered_again_after_the_next_start()
    {
        BreakOffRestoration("refuses", UiScreenType.DeviceFlashError);
        journey.Dispose();
        journey = new(data: folder);
        MeetOldFigure(journey.Toys.Pelto.Firmware);
        Assert.StartsWith("The software is put on afresh.",
            Scenes.FindAny<NavigationScreenDeviceFlashBegin>()!.Information.Get<Label>()!.Text);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 200);
    }

    private Figure BreakOffRestoration(string what, UiScreenType exit)
    {
        var pelto = journey.Toys.Pelto;
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.WaitFor("Pelto is connected",
            () => Get<IFigureModelManager>().IsFigureConnected && Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);
        journey.Tap("Restore");
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(Scenes.FindObject("BtnMOSK_DEVICE_UPDATE/Restore")!.Rect);

        pelto.Trouble = Make(what);
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(exit, seconds: 120);
        return pelto;
    }

    private static Trouble Make(string what) => what switch
    {
        "refuses" => new() { Refuses = Refusal.Beforehand },
        "loses its link" => new() { LosesLinkAt = 100 },
        "falls silent" => new() { FallsSilentAt = 100 },
        _ => new() { LosesPowerAt = 100 },
    };
}
