using App.AccountService;
using App.Counts;
using App.Data;
using App.Settings.Account;
using App.Tests.AccountService;
using App.Tests.Data;
using App.Utility;
using Engine.Time;
using ServiceSdk.Http;

namespace App.Tests.Settings;

public sealed class LoginTests : DataTestBase
{
    private readonly AccountStub account = new();
    private readonly DataManager data;
    private readonly UserOnboardingManager onboarding;
    private readonly ProfileServiceFacade profile;
    private readonly LoginUtility login;

    public LoginTests()
    {
        var rooms = StartRooms();
        data = rooms.Data;
        onboarding = new(rooms.Onboarding);
        profile = new(account, account);
        profile.Initialize();
        var session = new SessionFacade();
        session.InjectDependencies(account);
        login = new(new AppFocusUtility(), onboarding, rooms.Coins, rooms.Accounts, session, profile, new IdServiceFacade(account),
            new ConnectionTestUtility());
        login.Initialize();
        NetworkReachabilityOverride.HasConnectionOverride = true;
    }

    [Theory]
    [InlineData(200, null, "login child 100, consent, refresh", "attempt, succeeded")]
    [InlineData(202, true, "login child 100", "attempt, succeeded")]
    [InlineData(200, false, "login child 100", "attempt, succeeded")]
    [InlineData(204, null, "login child 100", "attempt, failed")]
    [InlineData(0, null, "login child 100", "attempt, failed")]
    public async Task A_login_asks_for_consent_unless_a_grown_up_has_answered(int status, bool? mayShare, string calls, string counted)
    {
        var heard = new List<string>();
        void Attempt() => heard.Add("attempt");
        void Succeed() => heard.Add("succeeded");
        void Fail() => heard.Add("failed");
        AnalyticsEventBus.ZekoAccountLoginAttemptEvent.Subscribe(Attempt);
        AnalyticsEventBus.ZekoAccountLoginSucceededEvent.Subscribe(Succeed);
        AnalyticsEventBus.ZekoAccountLoginFailedEvent.Subscribe(Fail);
        account.LoginAnswer = new HttpResponse(status);
        account.RefreshAnswer.SetResult(new(200));
        string[] consent = ["consent://global/share-photos"];
        (account.Consents, account.Refusals) = (mayShare == true ? consent : [], mayShare == false ? consent : []);
        account.Become("mika");
        await login.AttemptLogin();
        AnalyticsEventBus.ZekoAccountLoginAttemptEvent.Unsubscribe(Attempt);
        AnalyticsEventBus.ZekoAccountLoginSucceededEvent.Unsubscribe(Succeed);
        AnalyticsEventBus.ZekoAccountLoginFailedEvent.Unsubscribe(Fail);
        Assert.Equal((calls, counted), (string.Join(", ", account.Calls), string.Join(", ", heard)));
        Assert.True(data.UserOnboardingProgressData.HasUserBeenLoggedIn); // also if the account was there only after the attempt
    }

    [Fact]
    public async Task Without_a_network_a_notification_is_shown_and_no_browser_opens()
    {
        var (told, failed) = (0, 0);
        using var notes = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => told++);
        using var failures = AnalyticsEventBus.ZekoAccountLoginFailedEvent.Subscribe(() => failed++);
        NetworkReachabilityOverride.HasConnectionOverride = false;
        await login.AttemptLogin();
        login.AttemptEditProfile();
        Assert.Equal((2, 1, 0), (told, failed, account.Calls.Count));
    }

    [Fact]
    public async Task Consent_is_asked_for_once_a_day_for_each_user()
    {
        account.Become("mika");
        Assert.Equal((Consent.Unasked, true), (login.PhotoConsent, login.HasRequestedConsentRecently())); // as if its name said "not"
        foreach (var status in (int[])[417, 0]) // no page was opened, or the child cancelled
        {
            account.ConsentAnswer = new(status);
            await login.InitiateVpcFlowAsync(() => Assert.Fail("It has not been asked for."));
            Assert.Equal(Consent.Unasked, login.PhotoConsent);
        }

        var isAsked = false;
        account.ConsentAnswer = new(200);
        account.RefreshAnswer.SetResult(new(200));
        await login.InitiateVpcFlowAsync(() => isAsked = account.Calls[^1] == "refresh"); // with the parent's answer, if there is one
        Assert.True(isAsked);
        Assert.Equal((Consent.Asked, false), (login.PhotoConsent, login.HasRequestedConsentRecently()));
        account.Become("nuri");
        Assert.Equal(Consent.Unasked, login.PhotoConsent);

        data.LoadUserState(); // the time of the request was saved
        account.Become("mika");
        Assert.Equal(Consent.Asked, login.PhotoConsent);
        HandClock.Advance(TimeSpan.FromHours(25).TotalSeconds);
        Assert.Equal(Consent.Unasked, login.PhotoConsent);

        account.Refusals = ["consent://global/share-photos"];
        Assert.Equal(Consent.Refused, login.PhotoConsent);
    }

    [Fact]
    public async Task The_app_offers_to_ask_a_grown_up_once_a_day_for_each_user()
    {
        await SignIn("mika"); // opens its page, and the child closes it
        await SignIn("mika");
        await SignIn("nuri");
        Assert.Equal(2, account.Calls.Count(static call => call == "consent"));
        login.NoteConsentOffer(); // on another page
        data.LoadUserState(); // the time was saved
        Assert.Equal((false, Consent.Unasked), (login.MayOfferConsent, login.PhotoConsent));
        HandClock.Advance(TimeSpan.FromHours(25).TotalSeconds);
        await SignIn("nuri");
        Assert.Equal(3, account.Calls.Count(static call => call == "consent"));

        Task SignIn(string child)
        {
            account.ConsentAnswer = new(0);
            account.Become(child);
            return login.AttemptLogin();
        }
    }

    [Fact]
    public void Repeated_taps_open_one_page()
    {
        account.LoginStep = new TaskCompletionSource().Task;
        login.AttemptLogin().Unawaited();
        login.AttemptLogin().Unawaited();
        Assert.Single(account.Calls);
    }

    [Fact]
    public void A_parent_who_is_asked_late_counts_but_not_for_an_app_that_is_no_longer_there()
    {
        account.Become("mika");
        login.Dispose();
        account.AskParentLate();
        Assert.Equal(Consent.Unasked, login.PhotoConsent);
        login.Initialize();
        account.AskParentLate();
        Assert.Equal(Consent.Asked, login.PhotoConsent);
    }

    [Fact]
    public async Task Signing_out_resets_the_total_coins_unless_it_fails()
    {
        account.Become("mika");
        data.AddToTotalCoinCount(12);
        data.SaveUserState();
        account.LogoutStep = static () => throw new IOException("No.");
        await login.AttemptLogout();
        Assert.Equal((12, true), (data.GetTotalCoinCount(), login.IsAuthenticated));

        account.LogoutStep = static () => Task.CompletedTask;
        var changes = new List<bool>();
        login.OnAuthenticationChanged += changes.Add;
        await login.AttemptLogout();
        data.LoadUserState();
        Assert.Equal((0, 12), (data.GetTotalCoinCount(), data.GetTotalCoinCountSinceLastSync()));
        Assert.Equal([false], changes);
    }

    [Fact]
    public async Task A_slow_sign_out_does_not_sign_out_whoever_has_signed_in_since()
    {
        account.Become("mika");
        login.SigningOut += () =>
        {
            account.Become("nuri");
            return Task.CompletedTask;
        };
        await login.AttemptLogout();
        Assert.Equal((true, "nuri"), (login.IsAuthenticated, profile.UserID));
    }

    [Fact]
    public async Task A_missing_profile_signs_the_user_out_once()
    {
        account.Become("mika");
        account.Clear();
        await profile.RefreshUserProfileAsync();
        Assert.Equal(["logout"], account.Calls);
    }
}
