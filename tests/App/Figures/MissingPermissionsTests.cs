using App.Configuration;
using App.Figures.Access;
using App.Figures.Connecting;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Bridges.Permissions;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using static App.UiScreenType;

namespace App.Tests.Figures;

public sealed class MissingPermissionsTests : IDisposable
{
    private readonly Frame frame = new(Popup);
    private readonly Phone phone = new();
    private readonly int version = AndroidVersion.SDK_INT;

    public void Dispose()
    {
        AndroidVersion.SDK_INT = version;
        frame.Dispose();
    }

    [Theory]
    [InlineData(30, "Location Services, Bluetooth Permission, Location On Off, Bluetooth On Off")]
    [InlineData(31, "Bluetooth Permission, Bluetooth On Off")]
    public void Missing_permissions_and_features_are_asked_for_one_after_the_other(int version, string expected)
    {
        Open(version);
        var pages = new List<string>();
        for (phone.Tell(); ; Press("Ok"))
        {
            frame.Settle();
            if (!frame.Model.IsPopupActive()) break;
            pages.Add(Page);
            phone.Tell(); // nothing has changed, so the page stays
            frame.Settle();
            Assert.Equal(pages[^1], Page);
        }
        Assert.Equal(expected, string.Join(", ", pages));
        Assert.Equal("FieldUi DeviceRoster", frame.History);
    }

    [Fact]
    public void Other_popups_stay_open_and_a_running_screen_change_is_waited_for()
    {
        Open(31);
        var other = new ScreenParameterPopup(DeviceRoster, PopupIcon.PopupIconType.Star, [], []);
        frame.Go(Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, other);
        phone.Tell();
        HandClock.Advance(3);
        Assert.Same(other, frame.Model.CurrentParameters);

        Assert.True(frame.Controller.RequestChangeScreen(DeviceRoster, TransitionConfigType.PopupOut, TransitionConfigType.None));
        phone.Tell();
        frame.Settle();
        frame.Settle();
        Assert.Equal("Bluetooth Permission", Page);

        // Once everything is granted elsewhere, only this popup closes.
        phone.GiveAll();
        frame.Settle();
        Assert.Equal(DeviceRoster, frame.Controller.CurrentScreenType);
        frame.Go(Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, other);
        phone.Tell();
        HandClock.Advance(3);
        Assert.Same(other, frame.Model.CurrentParameters);

        phone.TakeAll();
        phone.CurrentState = State.Idling; // the search for figures has ended
        frame.Go(FieldUi, TransitionConfigType.PopupOut, TransitionConfigType.None);
        HandClock.Advance(3);
        Assert.Equal(FieldUi, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void Permissions_are_asked_for_after_building_not_during_it()
    {
        Open(31);
        frame.Go(Zorv);
        phone.Tell();
        HandClock.Advance(3);
        Assert.Equal(Zorv, frame.Controller.CurrentScreenType);
        Assert.True(frame.Controller.RequestChangeScreen(DeviceRoster));
        frame.Settle();
        frame.Settle();
        Assert.Equal("Bluetooth Permission", Page);
    }

    [Theory]
    [InlineData(FieldUi, FieldUi)]
    [InlineData(ConnectAgain, DeviceRoster)]
    [InlineData(Zorv, TrainingGroup)]
    [InlineData(ScanQrCode, FieldUi)]
    [InlineData(DeepLinkIntro, FieldUi)]
    public void Cancel_leads_to_where_the_user_came_from(UiScreenType origin, UiScreenType expected)
    {
        Open(31);
        frame.Go(origin);
        frame.Go(DeviceRoster);
        phone.Tell();
        frame.Settle();
        Press("Cancel");
        Assert.Equal(expected, frame.Controller.CurrentScreenType);

        if (expected != DeviceRoster) frame.Go(DeviceRoster);
        phone.Tell();
        frame.Settle();
        Hand.Strike((int)Key.Escape);
        frame.Settle();
        Assert.Equal(FieldUi, frame.Controller.CurrentScreenType);
    }

    private string Page => frame.Model.CurrentParameters is ScreenParameterPopup { PopupContentData: [_, _, PopupBodyData about, ..] }
        ? about.LocalizationTerm!["MOSK_UI/".Length..]
        : "";

    private void Press(string button)
    {
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/" + button)!.Rect);
        frame.Settle();
    }

    /// <summary>Opens the figures' roster over the home field.</summary>
    private void Open(int version)
    {
        AndroidVersion.SDK_INT = version;
        frame.PutUsual();
        foreach (var type in new[] { ConnectAgain, Zorv, ScanQrCode }) frame.Put(type, UiScreenDisplayLayer.Overlay);
        frame.Open(AppStoreType.NoStore, new PhoneInstaller(phone), new PopupMissingPermissionsOrFeaturesInstaller());
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
        frame.Go(DeviceRoster);
    }

    private sealed class PhoneInstaller(Phone phone) : Installer
    {
        public override void InstallBindings()
        {
            Bind<Phone>().ToInterfaces().From(phone);
            Bind<AppFocusUtility>().ToInterfaces().FromNewObject();
            Bind<AccessHandler>().ToInterfaces();
        }
    }

    /// <summary>Grants every request at once and reports each change, as the connection's state machine does.</summary>
    private sealed class Phone : SampleConnections, INativeRequester, INativeReporter
    {
        public event Action<PermissionType, bool>? OnPermissionChanged;
        public event Action<FeatureType, bool>? OnFeatureChanged;

        public void Tell() => RequirePermissions();
        public void GiveAll() => SetAll(true);
        public void TakeAll() => SetAll(false);

        public void RequestPermission(PermissionType type)
        {
            OnPermissionChanged?.Invoke(type, true);
            Tell();
        }

        public void RequestFeature(FeatureType type)
        {
            OnFeatureChanged?.Invoke(type, true);
            Tell();
        }

        public void RequestPermissionStatus(PermissionType type) { }
        public void RequestFeatureStatus(FeatureType type) { }

        private void SetAll(bool has)
        {
            foreach (var type in Enum.GetValues<PermissionType>()) OnPermissionChanged?.Invoke(type, has);
            foreach (var type in Enum.GetValues<FeatureType>()) OnFeatureChanged?.Invoke(type, has);
            Tell();
        }
    }
}
