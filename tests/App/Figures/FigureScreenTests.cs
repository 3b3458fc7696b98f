using App.Figures.Connecting;
using App.Figures.Connecting.Screens;
using App.Figures.Updating.Screens;
using App.Settings;
using App.Settings.ChangeIcon;
using App.Tests.UI.Navigation;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using static App.UiScreenType;

namespace App.Tests.Figures;

/// <summary>How the figures' screens react when figures connect, change or disappear.</summary>
public sealed class FigureScreenTests : IDisposable
{
    private readonly Frame frame = new(PeltoAndSettings, ChangeDeviceIcon, DevicePairing);
    private readonly Connections connections = new();

    public FigureScreenTests()
    {
        frame.PutUsual();
        foreach (var type in new[] { ConnectAgain, DeviceFlashBegin, DeviceFlashError })
            frame.Put(type, UiScreenDisplayLayer.Overlay, screen => screen.ScreenOverlayLayerPriority = 4);
        frame.Open(more: new ConnectionsInstaller(connections));
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
    }

    private FigureModelManager Figures => Services.Current!.Get<FigureModelManager>();

    public void Dispose() => frame.Dispose();

    [Fact]
    public void Seats_are_filled_in_order_and_show_the_state_of_their_figure()
    {
        SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b", OutfitValue.FoxOutfit), lirra = new(FigureType.Lirra, "Lirra Cd4y"),
            varno = new(FigureType.Varno, "Varno Ef5z");
        var panels = frame.View.Object.AllBelow<PeltoPanel>(Inactive.Include).ToArray();
        foreach (var figure in (SampleFigure[])[pelto, lirra, varno]) Figures.Add(figure);
        Assert.Equal([pelto.Device.DeviceID, lirra.Device.DeviceID], panels.Select(panel => panel.GetDeviceId));

        frame.Go(PeltoAndSettings);
        Assert.Equal("Pelto", panels[0].figureName.Text);
        Assert.Same(panels[0].figureImageSelector.outfitViewsContainer.FindOutfitViewBasedOnFigure(OutfitValue.FoxOutfit,
            FigureType.Pelto).sprite, panels[0].figureImageSelector.Get<Picture>()!.Sprite);
        foreach (var (percentage, color) in ((int, Engine.Maths.Color)[])[(80, ColorLibrary.Green), (40, ColorLibrary.Progress),
            (15, ColorLibrary.Red)])
        {
            pelto.ChangeBattery(percentage);
            Assert.Equal(color, panels[0]._batteryIndicator.Tint);
        }
        foreach (var (volume, step) in ((int, int)[])[(60, 2), (75, 2), (0, 0), (100, 4), (1, 1), (90, 3)])
        {
            pelto.SetSpeakerVolume(volume);
            Assert.Equal(step, panels[0]._volumeSlider.Value);
        }
        Assert.Equal(1, panels[1]._volumeSlider.Value);

        Figures.Remove(pelto.Device.DeviceID);
        Assert.False(panels[0].HasConnectedDevice);
        Assert.True(panels[0]._connectedState.Active); // until it has faded
        HandClock.Advance(0.5);
        Assert.Equal((false, true, 1), (panels[0]._connectedState.Active, panels[0]._disconnectedState.Active,
            panels[0]._disconnectedState.Get<UiGroup>()!.Opacity));
        Assert.Same(ButtonLook.Main, panels[0].connectButton.Look);
        Figures.Remove(lirra.Device.DeviceID);
        Assert.Same(ButtonLook.Second, panels[1].connectButton.Look);
        panels[0].OnVolumeSliderReleased(); // no figure is connected any more
    }

    [Fact]
    public void A_swipe_snaps_to_a_symbol_and_only_confirming_writes_it_into_the_name()
    {
        var pelto = new SampleFigure(FigureType.Pelto, "Pelto Ab3x");
        Figures.Add(pelto);
        frame.Go(PeltoAndSettings);
        frame.Go(ChangeDeviceIcon, parameters: new ScreenParameterChangeDeviceIcon(pelto.Device.DeviceID));
        var strip = frame.View.Object.AllBelow<NameSymbolSelector>().Single();
        var middle = Hand.Middle(strip._viewport);
        Hand.Drag(middle, middle - new System.Numerics.Vector2(500, 0));
        HandClock.Advance(2);
        var gone = -strip.Rect.Position2.X / strip._iconSpacing;
        Assert.True(gone > 0.9f);
        Assert.Equal(MathF.Round(gone), gone, 0.01f);
        frame.View.GetScreenFromType(ChangeDeviceIcon).Return();
        frame.Settle();
        Assert.Equal("Pelto Ab3x", pelto.Device.DeviceName);

        frame.Go(ChangeDeviceIcon, parameters: new ScreenParameterChangeDeviceIcon(pelto.Device.DeviceID));
        strip.OnNameSymbolClicked("c");
        frame.View.Object.AllBelow<NameColorSelector>().Single().OnNameColorClicked("none");
        ((NavigationScreenChangeDeviceIcon)frame.View.GetScreenFromType(ChangeDeviceIcon)).ConfirmSelectedDeviceIcon();
        Assert.Equal("Pelto Ab3x_c_r", pelto.Device.DeviceName); // an unknown colour is replaced by the first one
        frame.Settle();

        frame.Go(ChangeDeviceIcon, parameters: new ScreenParameterChangeDeviceIcon(pelto.Device.DeviceID));
        Figures.Remove(pelto.Device.DeviceID);
        frame.Settle();
        Assert.Equal(PeltoAndSettings, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void The_pairing_screen_closes_after_every_kind_of_failure_or_update()
    {
        var device = new ZEKODeviceStub("1", "Pelto", 80) { SystemDeviceNumber = (int)FigureType.Pelto };
        ScreenParameterDevicePairing parameters = new() { Device = device, ReturnScreenType = FieldUi };

        // The attempt fails before the pairing screen has opened.
        connections.Connecting(FigureType.Pelto);
        Assert.True(frame.Controller.RequestChangeScreen(DevicePairing, parameters));
        HandClock.Advance(0.1);
        connections.Fail();
        frame.Settle();
        frame.Settle();
        Assert.Equal(ConnectAgain, frame.Controller.CurrentScreenType);

        // The figure has given up waiting for its friend as its card was tapped.
        (var there, device.State) = (device.State, DeviceState.DisconnectedAdvertising);
        Assert.True(frame.Controller.RequestChangeScreen(DevicePairing, parameters));
        frame.Settle();
        frame.Settle();
        Assert.Equal(ConnectAgain, frame.Controller.CurrentScreenType);
        device.State = there;

        // The figure does not answer: the time limit counts only while the app has the focus.
        connections.Connecting(FigureType.Pelto);
        frame.Go(DevicePairing, parameters: parameters);
        connections.AppHasFocus = false;
        HandClock.Advance(120);
        connections.AppHasFocus = true;
        HandClock.Advance(58);
        Assert.Equal(DevicePairing, frame.Controller.CurrentScreenType);
        HandClock.Advance(3);
        Assert.Equal(ConnectAgain, frame.Controller.CurrentScreenType);
        frame.Settle();

        // The figure is connected, but rejected.
        connections.Connecting(FigureType.Pelto);
        frame.Go(DevicePairing, parameters: parameters);
        var turnedAway = new SampleFigure(FigureType.Pelto, "Pelto");
        turnedAway.Stub.State = DeviceState.DisconnectedAdvertising;
        connections.Connected(turnedAway);
        frame.Settle();
        Assert.Equal(ConnectAgain, frame.Controller.CurrentScreenType);

        connections.Connecting(FigureType.Pelto);
        frame.Go(DevicePairing, parameters: parameters);
        connections.RequireFlashing(null!);
        frame.Settle();
        var update = Assert.IsType<ScreenParameterDeviceFlashBegin>(frame.Model.CurrentParameters);
        Assert.Equal((DeviceRoster, FieldUi, true),
            (update.ReturnScreenType, update.NextScreenType, update.ShouldDisconnectDeviceOnCancel));
    }

    [Theory]
    [InlineData(FigureType.Lirra, "Switch on Lirra")]
    [InlineData(FigureType.Varno, "Switch on the other figure")] // this Varno is switched on
    [InlineData(FigureType.Unknown, "Switch on the other figure")]
    public void The_missing_friend_of_a_Varno_is_named_unless_that_misleads(FigureType friend, string text) =>
        Assert.Equal(text, FriendshipTexts.SwitchOn(friend, FigureType.Varno));

    [Fact]
    public void Two_figures_that_are_not_friends_are_ready_only_after_they_have_met()
    {
        SampleFigure pelto = new(FigureType.Pelto, "Pelto"), lirra = new(FigureType.Lirra, "Lirra");
        foreach (var figure in (SampleFigure[])[pelto, lirra]) figure.Stub.SystemDeviceNumber = (int)figure.FigureType;
        Figures.Add(pelto);
        connections.Connecting(FigureType.Lirra);
        frame.Go(DevicePairing, parameters: new ScreenParameterDevicePairing { Device = lirra.Device, ReturnScreenType = FieldUi });
        connections.Connected(lirra);
        HandClock.Advance(15);
        Assert.Equal(DevicePairing, frame.Controller.CurrentScreenType);
        pelto.MeetAnother();
        lirra.MeetAnother();
        HandClock.Advance(5);
        Assert.Equal(FieldUi, frame.Controller.CurrentScreenType);
        Assert.Equal(2, Figures.FigureModels.Count);
    }

    [Fact]
    public void A_screen_that_needs_a_figure_searches_until_one_is_connected()
    {
        var auto = Lifecycle.Build(() => frame.View.Object.Put<AutoConnectManager>("AutoConnect"));
        auto.SetNotificationActiveOnScreen(FieldUi, null);
        Assert.Equal("search", connections.Log);
        auto.SetNotificationActiveOnScreen(FieldUi, null); // starts a new search
        Assert.Equal("search stop search", connections.Log);
        var pelto = new SampleFigure(FigureType.Pelto, "Pelto");
        Figures.Add(pelto);
        Assert.Equal("search stop search stop", connections.Log);
        Figures.Remove(pelto.Device.DeviceID);
        Assert.Equal("search stop search stop search", connections.Log);
        frame.Go(DeviceRoster);
        Figures.Add(pelto);
        Figures.Remove(pelto.Device.DeviceID); // the figures that are not updated make way
        Assert.Equal("search stop search stop search stop", connections.Log);
        frame.Go(FieldUi);
        Assert.Equal("search stop search stop search stop search", connections.Log);

        connections.Connecting(FigureType.Lirra);
        connections.Fail();
        frame.Settle();
        Assert.Equal(FigureType.Lirra, Assert.IsType<ScreenParameterDeviceFlashError>(frame.Model.CurrentParameters).FigureType);
        auto.SetNotificationInactive();
        Assert.EndsWith("search stop", connections.Log);
        connections.Fail(); // ignored once the notification is inactive
        frame.Go(FieldUi);
    }

    private sealed class Connections : SampleConnections, IAppFocusUtility
    {
        public string Log { get; private set; } = "";
        public bool AppHasFocus { get; set; } = true;

        public void AddFocusListener(Action<bool> listener) { }
        public void RemoveFocusListener(Action<bool> listener) { }
        public void SetWebViewState(bool state) { }

        public override Action ConnectToNearestDevice(object caller, double timeoutDuration = 0,
            Action<IZEKODevice>? onConnecting = null)
        {
            Log = (Log + " search").Trim();
            return () => Log += " stop";
        }
    }

    private sealed class ConnectionsInstaller(Connections connections) : Installer
    {
        public override void InstallBindings() => Bind<Connections>().ToInterfaces().From(connections);
    }
}
