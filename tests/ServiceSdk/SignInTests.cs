using System.Net;
using System.Text.RegularExpressions;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using ServiceSdk.Native;
using ServiceSdk.Profile;

namespace ServiceSdk.Tests;

public sealed class SignInTests : IDisposable
{
    private readonly ServiceRun run = new();
    private readonly List<bool> changes = [];

    public SignInTests()
    {
        run.Initialize();
        Service.OnAuthenticationChanged += () => changes.Add(Service.IsAuthenticated);
    }

    private static IZEKOIDService Service => ZEKORoot.ZEKOIDService!;

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_child_signs_in_and_still_is_after_a_restart_even_without_a_network()
    {
        Assert.Equal(200, SignIn("Mika"));
        Assert.Equal([true], changes);
        Check();
        foreach (var file in Directory.EnumerateFiles(Engine.Storage.Folders.User, "*", SearchOption.AllDirectories))
            Assert.DoesNotContain(ZEKORoot.Session.AccessToken!, File.ReadAllText(file));

        run.Restart();
        Check();
        Assert.Equal(200, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode);
        using (run.Host.Faults.Offline()) run.Restart();
        Check();
        run.Restart(fromSetup: true);
        Assert.True(ZEKORoot.Session.HasActiveSession());

        void Check()
        {
            Assert.True(Service.IsAuthenticated);
            var profile = ZEKORoot.ProfileService.UserProfile!;
            Assert.Equal((run.Account("Mika").Id, "Mika", AccountLevel.PlayAccount),
                (profile.UserID, profile.DisplayName, profile.AccountLevel));
        }
    }

    /// <summary>Answers that the browser may return in place of the requested code.</summary>
    public static TheoryData<string, int> Answers => new()
    {
        { "Cancel", 401 },
        { "?code=abc&state=guessed", 401 },
        { "?code=abc", 401 },
        { "?state={state}", 401 },
        { "?code={code}&state={state}", 400 },
    };

    [Theory]
    [MemberData(nameof(Answers))]
    public void Only_the_answer_to_the_own_request_signs_in(string answer, int status)
    {
        run.InBrowser = async visitor =>
        {
            if (answer is "Cancel")
            {
                await visitor.Tap(answer);
                return;
            }
            var request = Pairs.Decode(visitor.Address.Query[1..]);
            // The provider issued this code for another user's request.
            var (other, code) = (new Visitor(), "");
            using var way = BrowserReturn.Open(Enumerable.Range(50_950, 50), "/authresponse", query =>
            {
                code = Pairs.Decode(query)["code"];
                return Task.FromResult("");
            })!;
            await other.Open(new AuthorizationRequest().Address(visitor.Address.GetLeftPart(UriPartial.Path), "companion",
                way.Address, "en-GB", []));
            await other.Tap("Noor");
            await visitor.Open(request["redirect_uri"] + answer.Replace("{state}", request["state"]).Replace("{code}", code));
        };
        Assert.Equal(status, SignIn());
        Assert.False(Service.IsAuthenticated);
        Assert.Empty(changes);
        Assert.False(ZEKORoot.Session.HasActiveSession());
    }

    [Fact]
    public void A_user_who_cancels_or_never_returns_stays_signed_out()
    {
        var views = 0;
        ZEKORoot.AsyncProcessor!.OnViewClosedEvent += () => views++;
        run.InBrowser = static _ => Task.CompletedTask;
        var login = Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);
        HandClock.Advance(1);
        Scenes.FindObject("Cancel")!.Get<Button>()!.Click();
        Assert.Equal((0, null), ServiceRun.Wait(login) is var answer ? (answer.StatusCode, answer.Exception) : default);

        login = Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);
        HandClock.Advance(99);
        Assert.False(login.IsCompleted);
        var late = ServiceRun.Wait(login, atMost: 2);
        Assert.IsType<TimeoutException>(late.Exception);
        Assert.Equal(417, late.StatusCode);
        HandClock.Advance(0.1);
        Assert.Null(Scenes.FindObject("Cancel"));
        Assert.Equal((2, false), (views, Service.IsAuthenticated));
    }

    [Fact]
    public void Only_a_service_that_says_no_ends_the_session()
    {
        SignIn("Mika");
        // Proxies, filters and the networks of hotels say no with all kinds of numbers.
        foreach (var status in (int[])[400, 401, 403, 404, 407, 451, 503])
        {
            using (run.Host.Faults.On("identity", "/token", new Fault.Status(status)))
            {
                Assert.Equal(status, Refresh());
                using (run.Host.Faults.On("identity", "/userinfo", new Fault.Status(status))) Assert.False(IsDeleted());
            }
            using (run.Host.Faults.On("identity", "/userinfo", new Fault.Status(status))) Assert.False(IsDeleted());
        }
        using (run.Host.Faults.On("identity", "", new Fault.LogInPage())) Assert.Equal((502, false), (Refresh(), IsDeleted()));
        using (run.Host.Faults.On("identity", "/token", new Fault.Slow(70))) Assert.Equal(504, Refresh());
        Assert.True(Service.IsAuthenticated);
        var token = ZEKORoot.Session.AccessToken;
        // The client never received the answers with its new tokens. The old refresh token is still accepted.
        Assert.Equal(200, Refresh());
        Assert.NotEqual(token, ZEKORoot.Session.AccessToken);

        run.Accounts.Delete(run.Account("Mika"));
        Assert.Equal(400, Refresh());
        Assert.Equal([true, false], changes);
        Assert.Equal((null, null), (ZEKORoot.Session.AccessToken, ZEKORoot.ProfileService.UserProfile));
        Assert.Equal(403, Refresh());

        static int Refresh() => ServiceRun.Wait(ZEKORoot.Session.Refresh(), atMost: 100).StatusCode;
        static bool IsDeleted() => ServiceRun.Wait(Service.IsAccountDeleted());
    }

    [Fact]
    public void A_sign_in_lasts_90_days_from_its_last_use_even_if_the_clock_stood_back_meanwhile()
    {
        SignIn("Mika");
        foreach (var (days, status) in ((int, int)[])[(89, 200), (-100, 200), (100, 200), (91, 400)])
        {
            HandClock.Turn(TimeSpan.FromDays(days));
            Assert.Equal(status, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode);
        }
    }

    [Fact]
    public void The_next_request_tells_that_the_account_was_deleted_on_another_device()
    {
        SignIn("Mika");
        List<string> erased = [];
        Service.AccountErased += erased.Add;
        using (run.Host.Faults.On("states", "", new Fault.Status(401))) Assert.False(Send());
        Assert.True(Service.IsAuthenticated);
        Assert.True(Send());
        var account = run.Account("Mika");
        run.Accounts.Delete(account);
        Assert.False(Send());
        Assert.Equal((false, account.Id), (Service.IsAuthenticated, Assert.Single(erased)));

        static bool Send() => ServiceRun.Wait(ZEKORoot.AppStateService.UpdateState("state", [], 10));
    }

    [Fact]
    public void Who_listens_late_still_hears_that_the_account_was_deleted_while_the_program_did_not_run()
    {
        SignIn("Mika");
        var account = run.Account("Mika");
        run.Accounts.Delete(account);
        HandClock.Advance(3601);
        run.Restart();
        Assert.True(HandClock.AdvanceUntil(static () => !Service.IsAuthenticated));
        List<string> erased = [];
        Service.AccountErased += erased.Add;
        Assert.Equal([account.Id], erased);
    }

    [Fact]
    public void An_expired_token_is_renewed_once_for_all_who_need_it()
    {
        SignIn("Mika");
        HandClock.Advance(3601);
        var states = Enumerable.Range(0, 5)
            .Select(number => ZEKORoot.AppStateService.UpdateState($"State{number}", new() { ["at"] = "2026-05-04T09:00:00Z" }, 10))
            .ToArray();
        Assert.All(states, state => Assert.True(ServiceRun.Wait(state)));
        Assert.True(Service.IsAuthenticated);
        var model = ServiceRun.Wait(ZEKORoot.AppStateService.DownloadState("state3", 10))!;
        Assert.Equal("""{"at":"2026-05-04T09:00:00Z"}""", (string?)model.Content!["content"]);
        Assert.Null(ServiceRun.Wait(ZEKORoot.AppStateService.DownloadState("none", 10))!.Content);
        // If a network's log-in page counted as an answer, the app would forget what it still has to send.
        using (run.Host.Faults.On("states", "", new Fault.LogInPage()))
        {
            Assert.Null(ServiceRun.Wait(ZEKORoot.AppStateService.DownloadState("state3", 10)));
            Assert.False(ServiceRun.Wait(ZEKORoot.AppStateService.UpdateState("state3", [], 10)));
        }

        SignIn("Noor");
        var friend = ServiceRun.Wait(ZEKORoot.FriendsService.Download()).Single(friend => friend.DisplayName == "Mika");
        Assert.Single(ServiceRun.Wait(ZEKORoot.AppStateService.DownloadFriendsState("state1", friend.UserID, 10)));
    }

    [Fact]
    public void The_account_is_changed_and_deleted_on_its_pages()
    {
        SignIn("Mika");
        run.InBrowser = visitor =>
        {
            visitor.Fill("nickname", "Miko <3");
            return visitor.Tap("Save");
        };
        Assert.Equal(200, ServiceRun.Wait(Service.EditProfile(useTimeout: true, 300)).StatusCode);
        Assert.Equal("Miko <3", ZEKORoot.ProfileService.UserProfile!.DisplayName);
        Assert.NotNull(ZEKORoot.ProfileService.UserProfile.Avatar);

        run.Accounts.Save(run.Account("Miko <3") with { MaySharePhotos = true });
        run.InBrowser = static async visitor =>
        {
            await visitor.Tap("Stop sharing photos");
            await visitor.Tap("Stop sharing photos"); // the first button only leads to the question
        };
        Assert.Equal(200, ServiceRun.Wait(Service.EditProfile(useTimeout: true, 300)).StatusCode);
        Assert.False(run.Account("Miko <3").MaySharePhotos);

        run.InBrowser = static visitor => visitor.Tap("Keep");
        Assert.Equal(200, ServiceRun.Wait(Service.OpenAccountDeletion(useTimeout: true, 300)).StatusCode);
        var deleted = 0;
        Service.OnAccountDeleted += () => deleted++;
        run.InBrowser = static async visitor =>
        {
            await visitor.Tap("Delete this account");
            await visitor.Tap("Delete for good");
        };
        Assert.Equal(417, ServiceRun.Wait(Service.EditProfile(useTimeout: true, 300)).StatusCode);
        Assert.Equal((1, false), (deleted, Service.IsAuthenticated));
        Assert.DoesNotContain(run.Accounts.All, account => account.Nickname.StartsWith("Mik"));
    }

    [Fact]
    public void An_accounts_page_from_the_browsers_history_does_nothing()
    {
        SignIn("Mika");
        var (address, form) = ("", "");
        run.InBrowser = visitor =>
        {
            (address, form) = (visitor.Address.AbsoluteUri, Regex.Match(visitor.Page, "name=\"request\" value=\"(\\w+)\"").Groups[1].Value);
            return visitor.Tap("Keep");
        };
        Assert.Equal(200, ServiceRun.Wait(Service.OpenAccountDeletion(useTimeout: true, 300)).StatusCode);
        ServiceRun.Beside(async () =>
        {
            var later = new Visitor();
            await later.Open(address);
            Assert.DoesNotContain("<form", later.Page);
            await later.Open(address.Replace("state=", "state=x", StringComparison.Ordinal)); // the token in it was good once
            Assert.Equal((HttpStatusCode.BadRequest, false), (later.Status, later.Page.Contains("<form", StringComparison.Ordinal)));

            using var client = new HttpClient();
            using var values = new FormUrlEncodedContent([new("request", form), new("account", run.Account("Mika").Id)]);
            using var answer = await client.PostAsync(new Uri(new Uri(address), "delete"), values);
            Assert.Contains("done here already", await answer.Content.ReadAsStringAsync());
        });
        Assert.NotNull(run.Account("Mika"));
    }

    [Theory]
    [InlineData("Cancel")]
    [InlineData("Continue", "Later")]
    public void A_page_that_was_lost_in_the_browser_opens_again(params string[] taps)
    {
        SignIn("Mika");
        run.InBrowser = lost => taps.Length > 1 ? lost.Tap(taps[0]) : Task.CompletedTask;
        var visit = taps.Length > 1 ? Service.InitiateVPCAsyncFlow() : Service.EditProfile(useTimeout: true, 300);
        HandClock.Advance(1);
        run.InBrowser = async found =>
        {
            foreach (var tap in taps) await found.Tap(tap);
        };
        Scenes.FindObject("Open it again")!.Get<Button>()!.Click();
        Assert.Equal(taps.Length > 1 ? 0 : 200, ServiceRun.Wait(visit).StatusCode);
        HandClock.Advance(0.1);
        Assert.Null(Scenes.FindObject("Open it again"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_has_taken_long_on_a_page_is_signed_in_all_the_same(bool isCancelled)
    {
        run.InBrowser = static _ => Task.CompletedTask;
        var login = Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);
        HandClock.Advance(1);
        if (isCancelled) Scenes.FindObject("Cancel")!.Get<Button>()!.Click();
        HandClock.Advance(300);
        Assert.Equal(isCancelled ? 0 : 417, ServiceRun.Wait(login).StatusCode);
        var first = run.Visitor;
        Tap(first, "Mika");
        Assert.Contains("You’re logged in, Mika", first.Page);
        Assert.True(HandClock.AdvanceUntil(static () => Service.IsAuthenticated));

        // The browser still has the page. A second click on the name means the same, one on another name comes too late.
        first.Back();
        Tap(first, "Mika");
        Assert.Contains("You’re logged in, Mika", first.Page);
        first.Back();
        Tap(first, "Noor");
        Assert.Contains("done here already", first.Page);
        HandClock.Advance(1);
        Assert.Equal("Mika", ZEKORoot.ProfileService.UserProfile!.DisplayName);
    }

    [Fact]
    public void A_page_in_whose_place_the_app_has_opened_another_says_so()
    {
        run.InBrowser = static _ => Task.CompletedTask;
        Visitor[] tabs = [Open(), Open()];
        Tap(tabs[0], "Mika");
        Assert.Contains("isn’t waiting any more", tabs[0].Page);
        HandClock.Advance(1);
        Assert.False(Service.IsAuthenticated);
        Tap(tabs[1], "Noor");
        Assert.True(HandClock.AdvanceUntil(static () => Service.IsAuthenticated));

        Visitor Open()
        {
            Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true).Unawaited();
            HandClock.Advance(1);
            return run.Visitor;
        }
    }

    [Fact]
    public void What_is_done_on_the_accounts_pages_after_the_app_has_stopped_waiting_counts()
    {
        SignIn("Mika");
        var asked = 0;
        Service.ParentAskedLate += () => asked++;
        run.InBrowser = static _ => Task.CompletedTask;
        Assert.Equal(417, ServiceRun.Wait(Service.InitiateVPCAsyncFlow(), atMost: 101).StatusCode);
        Tap(run.Visitor, "Continue", "Ask", "Back");
        Assert.True(HandClock.AdvanceUntil(() => asked == 1));

        Assert.Equal(417, ServiceRun.Wait(Service.EditProfile(useTimeout: true, 300), atMost: 301).StatusCode);
        var page = run.Visitor;
        ServiceRun.Beside(async () =>
        {
            await page.Open(page.Address.AbsoluteUri);
            Assert.DoesNotContain("Delete", page.Page); // a reload may be a child who has found the page
            await page.ProveGrownUp();
        });
        Tap(page, "Delete this account", "Delete for good");
        Assert.Contains("Mika’s account is deleted", page.Page);
        Assert.True(HandClock.AdvanceUntil(static () => !Service.IsAuthenticated));
    }

    [Fact]
    public void A_provider_that_signs_with_a_new_key_locks_nobody_out()
    {
        SignIn("Mika");
        File.Delete(Path.Combine(run.ServicesFolder, "identity", "signing-key.json"));
        run.RestartServices();
        Assert.Equal(200, SignIn("Noor"));
    }

    [Fact]
    public void Only_a_grown_up_answers_the_childs_letter_and_may_take_a_week()
    {
        SignIn("Mika");
        var letter = "";
        run.InBrowser = async child =>
        {
            await child.Tap("Continue");
            await child.Tap("Ask");
            letter = child.LinkOf("message");
            await child.Tap("Back");
        };
        Assert.Equal("none", Ask());
        Assert.Equal("no", Answer("No"));
        Assert.Equal("none", Ask()); // the child may ask again, and waits again
        Assert.Equal("yes", Answer("Yes"));

        string Ask()
        {
            Assert.Equal(200, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);
            return Heard();
        }

        string Answer(string button)
        {
            run.RestartServices();
            HandClock.Turn(TimeSpan.FromDays(6.9));
            ServiceRun.Beside(async () =>
            {
                var parent = new Visitor();
                await parent.Open(letter);
                parent.Fill("answer", "0"); // a child's guess
                await parent.Tap("Continue");
                Assert.DoesNotContain("Alex", parent.Page);
                await parent.ProveGrownUp();
                await parent.Tap(button);
                Assert.Contains($"You said {button.ToLowerInvariant()}", parent.Page);
                await parent.Open(letter);
                Assert.DoesNotContain("<form", parent.Page);
            });
            return Heard();
        }

        static string Heard()
        {
            Assert.Equal(200, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode);
            return ZEKORoot.Session.Consents!.Contains(Account.SharePhotos) ? "yes"
                : ZEKORoot.Session.Refusals!.Contains(Account.SharePhotos) ? "no" : "none";
        }
    }

    [Fact]
    public void The_question_to_a_grown_up_can_be_answered_at_once_or_put_off()
    {
        SignIn("Mika");

        // A grown-up beside the child answers at once: the program goes on without a further tap.
        run.InBrowser = static async both =>
        {
            await both.Tap("Continue");
            await both.Tap("Ask");
            await both.Tap("message");
            await both.ProveGrownUp();
            await both.Tap("Yes");
        };
        Assert.Equal(200, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);

        // A browser without scripts brings no token, so the child says who asks. The parent has no account yet.
        run.InBrowser = static async both =>
        {
            both.HasScripts = false;
            foreach (var text in (string[])["Continue", "Noor", "Ask", "message"]) await both.Tap(text);
            await both.ProveGrownUp();
            await both.Tap("I’m somebody else");
            both.Fill("nickname", "Kim");
            both.Fill("email", "kim@example.com");
            await both.Tap("Make an account");
            await both.Tap("Yes");
        };
        Assert.Equal(200, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);
        Assert.Equal((true, true), (run.Account("Noor").MaySharePhotos, run.Account("Kim").IsAdult));
        run.InBrowser = static async child =>
        {
            child.HasScripts = false;
            await child.Tap("Continue");
            await child.Tap("Alex");
            Assert.Contains("Solve the sum", child.Page);
            await child.Tap("Later");
        };
        Assert.Equal(0, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);

        // The child puts the question off on the page, or cancels while the page is open.
        run.InBrowser = static async child =>
        {
            await child.Tap("Continue");
            await child.Tap("Later");
        };
        Assert.Equal(0, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);
        run.InBrowser = static _ => Task.CompletedTask;
        var cancelled = Service.InitiateVPCAsyncFlow();
        Assert.True(HandClock.AdvanceUntil(static () => Scenes.FindObject("Cancel") is not null));
        Scenes.FindObject("Cancel")!.Get<Button>()!.Click();
        Assert.Equal(0, ServiceRun.Wait(cancelled).StatusCode);

        // Without a one-time token for the user, no page opens.
        run.InBrowser = static _ => throw new InvalidOperationException("Nobody should get here.");
        using (run.Host.Faults.On("identity", "/api", new Fault.Status(500)))
            Assert.Equal(417, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);
        // Nor does one when the configuration names no identity service.
        ZEKORoot.ConfigurationManager.ApplicationConfiguration = ApplicationConfiguration.Parse("""
            {"configuration": {"@name": "", "@version": "", "@contentlanguage": "", "experience": "", "minimumversion": "",
             "customvalues": {"zekoidclientid": "companion"}}}
            """);
        Assert.Equal(417, ServiceRun.Wait(Service.InitiateVPCAsyncFlow()).StatusCode);
    }

    [Fact]
    public void Only_a_grown_up_makes_and_uses_a_grown_ups_account()
    {
        run.InBrowser = static async child =>
        {
            await child.Tap("New account");
            child.Fill("nickname", "Pim");
            await child.Tap("Make an account");
        };
        Assert.Equal((200, false), (SignIn(), run.Account("Pim").IsAdult));

        run.InBrowser = static async parent =>
        {
            await parent.Tap("New account");
            await parent.Tap("I’m a grown-up");
            await parent.ProveGrownUp();
            foreach (var email in (string[])["nowhere", "kim@example.com"]) // the first one leads to a complaint
            {
                parent.Fill("nickname", "Kim");
                parent.Fill("email", email);
                await parent.Tap("Make an account");
            }
        };
        Assert.Equal((200, true), (SignIn(), run.Account("Kim").IsAdult));

        run.InBrowser = static async child =>
        {
            await child.Tap("Kim");
            child.Fill("answer", "0");
            await child.Tap("Continue");
            await child.Tap("Cancel");
        };
        Assert.Equal(401, SignIn());
        run.InBrowser = static async parent =>
        {
            await parent.Tap("Kim");
            await parent.ProveGrownUp();
        };
        Assert.Equal(200, SignIn());
    }

    [Fact]
    public void A_childs_account_must_be_upgraded_to_pass_a_sign_in_for_grown_ups()
    {
        Assert.Equal(403, SignIn("Mika", adult: true));
        Assert.False(ZEKORoot.Session.HasActiveSession());
        run.InBrowser = static async visitor =>
        {
            await visitor.Tap("Mika");
            await visitor.Tap("Continue");
        };
        HandClock.Advance(0.1);
        Scenes.FindObject("Add it")!.Get<Button>()!.Click();
        Assert.True(HandClock.AdvanceUntil(() => Service.IsAuthenticated));
        Assert.Equal(AccountLevel.EmailVerified, ZEKORoot.AuthenticationProvider.AuthorizationLevel);
    }

    [Fact]
    public void Without_a_browser_the_note_says_so_and_the_copied_address_still_leads_back()
    {
        var browser = Host.Browser;
        Host.Browser = static _ => throw new IOException("There is no browser.");
        var answer = Service.Login(adult: false, useTimeout: true, 300, hideExternalLogin: true);
        Assert.True(HandClock.AdvanceUntil(static () => Scenes.FindObject("Dialog") is not null));
        Assert.Equal("No browser opens", Note());
        Assert.Single(LoggedErrors.Take());

        Host.Browser = browser;
        run.InBrowser = static _ => Task.CompletedTask;
        Scenes.FindObject("Try again")!.Get<Button>()!.Click();
        Assert.Equal("Your browser is open", Note());

        var visitor = new Visitor();
        var address = Clipboard.Text;
        ServiceRun.Beside(async () =>
        {
            await visitor.Open(address);
            await visitor.Tap("Mika");
        });
        Assert.Equal(200, ServiceRun.Wait(answer).StatusCode);

        static string Note()
        {
            HandClock.Advance(0.1);
            return Scenes.FindObject("Dialog")!.Child("Screen/Card/Title")!.Get<Label>()!.Text;
        }
    }

    [Fact]
    public void Deleted_settings_sign_out()
    {
        SignIn("Mika");
        File.Delete(Path.Combine(Engine.Storage.Folders.Data, "SettingsStorage.json"));
        run.Restart();
        Assert.False(Service.IsAuthenticated);

        SignIn("Noor");
        ZEKORoot.ClearZekoAccountSession();
        ZEKORoot.SettingsStorage.SetInt("launches", 1);
        run.Restart();
        Assert.False(Service.IsAuthenticated);
        Assert.Equal(1, ZEKORoot.SettingsStorage.GetInt("launches", 0));
    }

    [Fact]
    public void A_full_disk_keeps_nobody_from_signing_in_or_out()
    {
        SignIn("Mika");
        // No file can be written any more.
        string[] full = [Path.Combine(Engine.Storage.Folders.User, "credentials.new"),
            Path.Combine(Engine.Storage.Folders.Data, "SettingsStorage.json.new")];
        foreach (var place in full) Directory.CreateDirectory(place);
        Assert.Equal(200, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode);
        Assert.Equal(200, SignIn("Noor"));
        Assert.Equal("Noor", ZEKORoot.ProfileService.UserProfile!.DisplayName);
        Assert.True(Service.Logout().IsCompletedSuccessfully);
        Assert.False(Service.IsAuthenticated);

        foreach (var place in full) Directory.Delete(place);
        run.Restart();
        Assert.False(Service.IsAuthenticated);
    }

    /// <summary>Only one of both files can be written while a sibling signs in, and the program ends before that is over.</summary>
    [Theory]
    [InlineData("credentials")]
    [InlineData("data/SettingsStorage.json")]
    public void A_session_that_could_not_be_replaced_does_not_count_any_more(string file)
    {
        SignIn("Mika");
        var place = Path.Combine(Engine.Storage.Folders.User, file);
        var old = File.ReadAllBytes(place);
        Directory.CreateDirectory(place + ".new");
        SignIn("Noor");
        File.WriteAllBytes(place, old); // it could not be deleted either
        run.Restart();
        Assert.False(Service.IsAuthenticated);

        SignIn("Noor");
        Directory.Delete(place + ".new");
        HandClock.Advance(11);
        run.Restart();
        Assert.Equal("Noor", ZEKORoot.ProfileService.UserProfile?.DisplayName);
    }

    private static void Tap(Visitor visitor, params string[] texts) => ServiceRun.Beside(async () =>
    {
        foreach (var text in texts) await visitor.Tap(text);
    });

    private int SignIn(string name, bool adult = false)
    {
        run.InBrowser = visitor => visitor.Tap(name);
        return SignIn(adult);
    }

    private static int SignIn(bool adult = false) =>
        ServiceRun.Wait(Service.Login(adult, useTimeout: true, 100, hideExternalLogin: true)).StatusCode;
}
