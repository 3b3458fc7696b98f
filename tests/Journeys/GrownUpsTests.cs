using App;
using App.AccountService;
using App.Data;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using ServiceSdk.Windows;

namespace Journeys;

/// <summary>A parent uses the settings for grown-ups.</summary>
public sealed class GrownUpsTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    private void Open()
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);
        journey.WaitFor(UiScreenType.SettingsForGrownUps);
    }

    private void WaitForBanner(string kind) => journey.Find($"Notification{kind}(Clone)");

    /// <summary>Presses the popup's button with this term, by which it is named.</summary>
    private void Answer(string term)
    {
        SceneObject? button = null;
        journey.WaitFor($"\"{term}\" can be answered",
            () => !Journey.IsChangingScreen && Pointers.On && (button = Scenes.FindObject("Btn" + term.Replace(" ", ""))) is not null);
        Hand.Tap(button!.Rect);
    }

    /// <summary>Everything can be deleted behind this door.</summary>
    [Fact]
    public void Only_a_grown_up_gets_into_the_settings_for_grown_ups()
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.PeltoAndSettings);
        journey.WaitFor(UiScreenType.PeltoAndSettings);
        journey.Tap("PeltoAndSettings/ForGrownUps");
        journey.Tap("ParentalGate/Back");
        HandClock.Advance(3); // second taps are ignored for that long
        Assert.Equal(UiScreenType.PeltoAndSettings, Screen);

        journey.Tap("PeltoAndSettings/ForGrownUps");
        journey.PassParentalGate();
        journey.WaitFor(UiScreenType.SettingsForGrownUps);
        journey.Tap("SettingsForGrownUps/Back");
        journey.WaitFor(UiScreenType.PeltoAndSettings);
        HandClock.Advance(3);

        // A level that begins while the question is open closes both it and the menu.
        journey.Tap("PeltoAndSettings/ForGrownUps");
        journey.Find("ParentalGate");
        journey.Toys.Pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected, seconds: 60);
        journey.Toys.Pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        Assert.Null(Scenes.FindObject("ParentalGate"));
    }

    [Fact]
    public void A_link_leads_a_child_out_of_the_settings_for_grown_ups_for_good()
    {
        Open();
        journey.Tap("Reset");
        journey.WaitFor(UiScreenType.Popup);
        Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.FieldUi);

        // Whoever cancels the question for Bluetooth goes back as well.
        Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);
        journey.Toys.IsBluetoothOn = false;
        journey.Tap("AccountCard/Help");
        journey.Find("ParentalGate");
        Get<INavigationController>().GoToDeviceRoster();
        journey.WaitFor(UiScreenType.Popup);
        Assert.Null(Scenes.FindObject("ParentalGate"));
        Answer("MOSK_UI/Cancel");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void Policies_can_be_read_and_only_a_grown_up_can_switch_on_analytics()
    {
        Open();
        journey.Tap("Policy0");
        journey.Tap("SettingsForGrownUps/Back");
        Assert.Equal(UiScreenType.SettingsForGrownUps, Screen);

        var gate = Get<IUIManagerFacade>();
        journey.Tap("ExperienceToggle");
        journey.Tap("AgeGate/Back"); // whoever has opened the question by mistake need not answer
        journey.WaitFor("the question is gone", static () => Scenes.FindObject("AgeGate") is not { ActiveInScene: true });
        journey.Tap("ExperienceToggle");
        journey.Find("AgeGate"); // asks for the age again, because the answers so far are a child's
        Assert.False(gate.HasTrackingConsent());
        for (var year = 0; year < 20; year++) journey.Tap("Earlier");
        journey.Tap("Confirm");
        journey.Tap("Accept");
        journey.Tap("AcceptSelected");
        var toggle = journey.Find("ExperienceToggle").Get<Toggle>()!;
        journey.WaitFor("the answer counts", () => toggle.IsOn && gate.HasTrackingConsent());
        journey.Tap("ExperienceToggle");
        Assert.Equal((false, false), (toggle.IsOn, gate.HasTrackingConsent()));
        journey.Keep("grown-ups");

        // An expired answer counts as none, so the switch alone must not change it.
        gate.OnClosedEvent(new()
        {
            AgeStatus = AgeGateStatus.Adult,
            AcceptedAnonymousAnalytics = true,
            ResponseTimestamp = Clock.UtcNow.AddDays(-15),
        });
        journey.Tap("ExperienceToggle");
        Assert.Equal((false, false), (toggle.IsOn, gate.HasTrackingConsent()));
        for (var year = 0; year < 8; year++) journey.Tap("Earlier");
        journey.Tap("Confirm");
        journey.Tap("SettingsForGrownUps/Back");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void Help_needs_a_network_and_a_grown_up_and_the_back_key_closes_only_the_gate()
    {
        Open();
        Device.HasNetwork = false;
        journey.Tap("AccountCard/Help");
        WaitForBanner("NoInternetContent");
        Assert.Null(Scenes.FindObject("ParentalGate"));

        Device.HasNetwork = true;
        HandClock.Advance(3);
        journey.Tap("AccountCard/Help");
        journey.Find("ParentalGate");
        HandClock.Advance(0.5);
        Hand.Strike((int)Key.Escape);
        journey.WaitFor("the gate is gone", () => Scenes.FindObject("ParentalGate") is not { ActiveInScene: true });
        HandClock.Advance(2);
        Assert.Equal(UiScreenType.SettingsForGrownUps, Screen);
    }

    [Fact]
    public void Blocked_accounts_are_loaded_once_there_is_a_network()
    {
        AccountTests.SignIn(journey);
        Open();
        Device.HasNetwork = false;
        journey.Tap("BlockedAccounts");
        WaitForBanner("NoInternetContent");
        Assert.Null(Scenes.FindObject("Nobody"));
        Device.HasNetwork = true;
        journey.Find("Nobody");
    }

    [Fact]
    public void The_consent_to_shared_photos_can_be_withdrawn()
    {
        journey.Find("Intro/Start");
        var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
        accounts.Save(accounts.All[0] with { MaySharePhotos = true });
        AccountTests.SignIn(journey);
        Assert.True(Get<ISessionFacade>().HasPhotoSharingConsentBeenGiven());
        Open();
        AccountTests.InBrowser(static async visitor =>
        {
            await visitor.Tap("Stop sharing photos");
            await visitor.Tap("Stop sharing photos");
        });
        journey.Tap("AccountCard/Account");
        journey.WaitFor("the app hears of it", static () => !Get<ISessionFacade>().HasPhotoSharingConsentBeenGiven());
        Assert.True(Get<ILoginUtility>().IsAuthenticated);
    }

    [Fact]
    public void A_grown_up_is_told_when_the_accounts_page_cannot_be_opened()
    {
        AccountTests.SignIn(journey);
        Open();
        journey.BackEnd.Faults.On("identity", "/api/v1/onetimetoken", new Fault.Status(500));
        journey.Tap("AccountCard/Account");
        WaitForBanner("ServiceUnavailable");
        Assert.False(Dialog.IsOpen);
    }

    [Fact]
    public void A_deleted_account_leaves_neither_progress_nor_a_way_to_its_page()
    {
        AccountTests.SignIn(journey);
        Open();
        var data = Get<IDataManager>();
        data.AddToTotalCoinCount(5);
        data.AddToDigitalCollection("81201");
        AccountTests.InBrowser(static async visitor =>
        {
            await visitor.Tap("Delete this account");
            await visitor.Tap("Delete for good");
        });
        journey.Tap("AccountCard/Account");
        journey.WaitFor("the user is signed out", static () => !Get<ILoginUtility>().IsAuthenticated);
        HandClock.Advance(0.5);
        Assert.Equal((0, false), (data.GetTotalCoinCount(), data.IsInDigitalCollection("81201")));
        Assert.False(journey.Find("AccountCard").Child("Account")!.ActiveInScene);
    }

    [Fact]
    public void The_software_of_a_figure_can_be_restored()
    {
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        var pelto = journey.Toys.Pelto;
        pelto.SwitchOn();
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.WaitFor("Pelto is connected",
            () => Get<IFigureModelManager>().IsFigureConnected && Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);
        journey.Tap("Restore");
        Answer("MOSK_UI/Cancel");
        journey.WaitFor(UiScreenType.SettingsForGrownUps);
        journey.Tap("Restore");
        journey.Keep("restore-question");
        Answer("MOSK_DEVICE_UPDATE/Restore");
        journey.WaitFor(UiScreenType.DeviceFlashBegin);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 300);
        journey.Tap("Done");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void Progress_is_deleted_once_the_app_reports_the_reset()
    {
        Open();
        var data = Get<IDataManager>();
        data.AddToTotalCoinCount(7);
        data.AddToDigitalCollection("81201");
        data.SaveUserState();
        journey.Tap("Reset");
        Answer("MOSK_SETTINGS/Reset popup button");
        journey.Find("NotificationResetSuccessful(Clone)");
        Assert.Equal((0, false), (data.GetTotalCoinCount(), data.IsInDigitalCollection("81201")));
        data.LoadUserState();
        Assert.Equal((0, false), (data.GetTotalCoinCount(), data.IsInDigitalCollection("81201")));
        journey.WaitFor("the banner has been read", () => Scenes.FindObject("NotificationResetSuccessful(Clone)") is null);
    }

    [Fact]
    public void Who_leaves_during_a_reset_is_told_that_it_has_failed()
    {
        AccountTests.SignIn(journey);
        Open();
        journey.Tap("Reset");
        Device.HasNetwork = false;
        Answer("MOSK_SETTINGS/Reset popup button");
        journey.WaitFor(UiScreenType.SettingsForGrownUps);
        Hand.Strike((int)Key.Escape);
        journey.WaitFor(UiScreenType.FieldUi);
        WaitForBanner("ServiceUnavailable");
    }

    [Fact]
    public void A_reset_deletes_what_was_there_when_it_was_confirmed()
    {
        AccountTests.SignIn(journey);
        Open();
        var data = Get<IDataManager>();
        data.SaveNewUserCreationCoinsOnly(7);
        data.SaveUserCreationDataStore();
        using (journey.BackEnd.Faults.On("states", "", new Fault.Slow(5)))
        {
            journey.Tap("Reset");
            Answer("MOSK_SETTINGS/Reset popup button");
            HandClock.Advance(3);
            data.SaveNewUserCreationCoinsOnly(8);
            data.SaveUserCreationDataStore();
            WaitForBanner("ResetSuccessful");
        }
        Assert.Equal([8], data.GetUserCreations().Values.Select(static one => one.CoinCount));
    }

    /// <summary>The next start would bring back what could not be deleted.</summary>
    [Theory]
    [InlineData("preferences.json")]
    [InlineData("data/userstate")]
    [InlineData("data/usercreationdata")]
    public void Nothing_is_reset_while_a_file_cannot_be_written(string file)
    {
        Open();
        var data = Get<IDataManager>();
        data.AddToTotalCoinCount(7);
        data.SaveNewUserCreationCoinsOnly(7);
        data.SaveAll();
        Directory.CreateDirectory(Path.Combine(Folders.User, file + ".new"));
        journey.Tap("Reset");
        Answer("MOSK_SETTINGS/Reset popup button");
        WaitForBanner("ResetFailed");
        Assert.Equal((7, 1), (data.GetTotalCoinCount(), data.GetUserCreationCount()));
    }
}
