using System.Text.RegularExpressions;
using Engine.Time;
using ServiceSdk.Http;
using ServiceSdk.Identity;

namespace ServiceSdk.Tests;

/// <summary>
/// What a grown-up has opened with a sum in the browser. Children use the same one, have its old pages, and could send forms by hand.
/// </summary>
public sealed class GrownUpQuestionTests : IDisposable
{
    private readonly ServiceRun run = new();
    private readonly HttpClient client = new();

    public GrownUpQuestionTests()
    {
        run.Initialize();
        SignIn("Mika");
    }

    private static IZEKOIDService Service => ZEKORoot.ZEKOIDService!;
    private string Answer => run.Account("Mika") switch { { MaySharePhotos: true } => "yes", { Refusals: [_] } => "no", _ => "none" };

    public void Dispose()
    {
        client.Dispose();
        run.Dispose();
    }

    [Theory]
    [InlineData("No")]
    [InlineData("Back to the app")]
    [InlineData("the tab is closed")]
    [InlineData("nobody does anything for some minutes")]
    public void A_letter_is_open_until_the_grown_up_is_done_and_the_next_sum_opens_it_again(string end)
    {
        var letter = OpenLetter();
        if (end is "the tab is closed") Leave(letter.Page);
        else if (end.StartsWith("nobody")) HandClock.Advance(301);
        else
        {
            Tap(letter, end);
            letter.Back();
        }
        if (end is "No")
        {
            Tap(letter, "Yes");
            Assert.Contains("You said no", letter.Page);
            letter.Back();
            Ask(); // now the same letter waits again
        }
        Tap(letter, "Yes");
        Assert.Contains("Your last step doesn’t count yet", letter.Page);
        ProveGrownUp(letter);
        Assert.Equal("none", Answer); // whoever has solved the sum may not know what was pressed before
        Tap(letter, "Yes");
        Assert.Equal("yes", Answer);
    }

    [Fact]
    public void A_solved_sum_opens_nothing_else()
    {
        var alex = run.Account("Alex");
        var mika = Ask().LinkOf("message");
        SignIn("Noor");
        var noor = OpenLetter();
        Assert.Contains("Solve the sum", Send(mika, ("key", Value(noor.Page, "key")), ("account", alex.Id), ("photos", "yes")));
        Assert.Equal("none", Answer);

        // The sum before a new account is none before Alex's, and a child's visit is none of Alex's either.
        var page = Open(() => LogIn());
        var (visit, service) = (Value(page.Page, "request"), run.Host.AddressOf("identity"));
        Tap(page, "New account", "I’m a grown-up");
        ProveGrownUp(page);
        foreach (var path in (string[])["sign-in", "verify"])
            Assert.Contains("Solve the sum", Send($"{service}/{path}",
                ("request", visit), ("account", alex.Id), ("key", Value(page.Page, "key")), ("email", "child@example.com")));
        Assert.Contains("no longer here", Send($"{service}/account/delete", ("request", visit), ("account", alex.Id)));
        Assert.Equal(alex.Email, run.Account("Alex").Email);
    }

    [Fact]
    public void Who_goes_on_from_page_to_page_is_not_asked_again_and_who_leaves_is()
    {
        var account = Open(static () => Service.EditProfile(useTimeout: true, 300));
        var first = account.Page;
        HandClock.Advance(200);
        Tap(account, "Delete this account");
        Leave(first); // browsers tell that after the next page has come
        HandClock.Advance(200);
        var second = account.Page;
        Tap(account, "Delete for good");
        Assert.Contains("is deleted", account.Page);
        Assert.DoesNotContain(run.Accounts.All, one => one.Nickname == "Mika");

        SignIn("Noor");
        account = Open(static () => Service.EditProfile(useTimeout: true, 300));
        Tap(account, "Delete this account");
        Leave(account.Page);
        Tap(account, "Delete for good");
        Assert.Contains("Your last step doesn’t count yet", account.Page);
        Assert.NotNull(run.Account("Noor"));
    }

    [Fact]
    public void Only_a_wrong_answer_is_called_wrong()
    {
        var settings = new Visitor();
        ServiceRun.Beside(() => settings.Open(run.Host.AddressOf("configuration") + "/"));
        settings.Fill("answer", "0");
        Tap(settings, "Continue");
        Assert.Contains("That isn’t right", settings.Page);
        HandClock.Advance(1801);
        ProveGrownUp(settings);
        Assert.Contains("Solve the sum to go on", settings.Page);
        settings.Fill("answer", string.Concat(Visitor.AnswerTo(settings.Page).Select(static digit => (char)(digit - '0' + '０'))));
        Tap(settings, "Continue");
        Assert.Contains("Settings for apps", settings.Page);
    }

    [Fact]
    public void What_was_typed_outlasts_a_late_sum()
    {
        var account = Open(static () => Service.EditProfile(useTimeout: true, 300));
        account.Fill("nickname", "Miko");
        account.Fill("avatar", "lirra-sky");
        SaveLate(account, "Save");
        Assert.Equal("lirra-sky", run.Account("Miko").Avatar);

        var registration = Open(() => LogIn());
        Tap(registration, "New account", "I’m a grown-up");
        ProveGrownUp(registration);
        registration.Fill("nickname", "Kim");
        registration.Fill("email", "kim@example.com");
        SaveLate(registration, "Make an account");
        Assert.Equal((true, "kim@example.com"), (run.Account("Kim").IsAdult, run.Account("Kim").Email));

        var settings = new Visitor();
        ServiceRun.Beside(() => settings.Open(run.Host.AddressOf("configuration") + "/"));
        ProveGrownUp(settings);
        settings.Fill("next", "2.3");
        settings.Fill("kill", "on");
        SaveLate(settings, "Save");
        var kept = run.Host.Find<LocalServices.Configuration.ConfigurationService>().Settings;
        Assert.Equal(("2.3", true), (kept.NewVersion, kept.KillSwitch));

        static void SaveLate(Visitor visitor, string button)
        {
            HandClock.Advance(301);
            Tap(visitor, button);
            visitor.Fill("answer", "0");
            Tap(visitor, "Continue");
            ProveGrownUp(visitor);
            Tap(visitor, button);
        }
    }

    [Fact]
    public void Saved_settings_are_closed_and_the_same_form_does_not_undo_what_was_decided_since()
    {
        var service = run.Host.Find<LocalServices.Configuration.ConfigurationService>();
        var settings = new Visitor();
        ServiceRun.Beside(() => settings.Open(run.Host.AddressOf("configuration") + "/"));
        ProveGrownUp(settings);
        settings.Fill("next", "2,3");
        Tap(settings, "Save");
        Assert.Contains("Versions look like this", settings.Page);
        settings.Fill("next", "2.3");
        Tap(settings, "Save");
        Assert.Contains("Saved", settings.Page);
        service.Settings = service.Settings with { NewVersion = "2.4" };
        settings.Back();
        settings.Fill("next", "2.3");
        Tap(settings, "Save");
        Assert.Contains("Saved", settings.Page);
        Assert.Equal("2.4", service.Settings.NewVersion);
        settings.Back();
        settings.Fill("kill", "on");
        Tap(settings, "Save");
        Assert.Contains("Your last step doesn’t count yet", settings.Page);
        Assert.False(service.Settings.KillSwitch);
    }

    [Fact]
    public void An_answer_ends_all_open_questions_of_the_child()
    {
        var (asked, begun) = (Ask(), Open(static () => Service.InitiateVPCAsyncFlow()));
        Tap(begun, "Continue");
        Tap(OpenLetter(), "No");
        Tap(asked, "Back to the app");
        Tap(begun, "Ask");
        Assert.All([asked, begun], static tab => Assert.Contains("You said no", tab.Page));
        Assert.Equal("no", Answer);
    }

    [Fact]
    public void Only_a_grown_up_who_has_just_logged_in_shares_own_photos_without_a_further_sum()
    {
        run.Accounts.Save(run.Account("Alex") with { Consents = [] });
        run.InBrowser = async visitor =>
        {
            await visitor.Tap("Alex");
            await visitor.ProveGrownUp();
        };
        Assert.Equal(200, ServiceRun.Wait(LogIn()).StatusCode);
        var own = Open(static () => Service.InitiateVPCAsyncFlow());
        Tap(own, "Continue", "No");
        Assert.Equal((false, 1), (run.Account("Alex").MaySharePhotos, run.Account("Alex").Refusals.Count));

        own = Open(static () => Service.InitiateVPCAsyncFlow());
        Tap(own, "Continue");
        Assert.Contains("Solve the sum", own.Page);
        ProveGrownUp(own);
        Tap(own, "Yes");
        Assert.True(run.Account("Alex").MaySharePhotos);
    }

    /// <summary>Opens a page as the app does, and leaves it there.</summary>
    private Visitor Open(Func<Task> ask)
    {
        var before = run.Visitor;
        run.InBrowser = static _ => Task.CompletedTask;
        ask().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => run.Visitor != before && run.Visitor.Page.Length > 0));
        return run.Visitor;
    }

    /// <summary>The child's page with the letter.</summary>
    private Visitor Ask()
    {
        var child = Open(static () => Service.InitiateVPCAsyncFlow());
        Tap(child, "Continue", "Ask");
        return child;
    }

    private Visitor OpenLetter()
    {
        var letter = Ask();
        Tap(letter, "message");
        ProveGrownUp(letter);
        return letter;
    }

    private void SignIn(string name)
    {
        run.InBrowser = visitor => visitor.Tap(name);
        Assert.Equal(200, ServiceRun.Wait(LogIn()).StatusCode);
    }

    private static Task<HttpResponse> LogIn() => Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);

    private static void ProveGrownUp(Visitor visitor) => ServiceRun.Beside(visitor.ProveGrownUp);

    private static void Tap(Visitor visitor, params string[] texts) => ServiceRun.Beside(async () =>
    {
        foreach (var text in texts) await visitor.Tap(text);
    });

    /// <summary>What browsers send when a page is left.</summary>
    private void Leave(string page) => Send(Regex.Match(page, "data-left=\"([^\"]+)\"").Groups[1].Value);

    private string Send(string address, params (string Name, string Value)[] fields)
    {
        var page = "";
        ServiceRun.Beside(async () =>
        {
            using var form = new FormUrlEncodedContent(fields.Select(field => KeyValuePair.Create(field.Name, field.Value)));
            using var answer = await client.PostAsync(new Uri(address), form);
            page = await answer.Content.ReadAsStringAsync();
        });
        return page;
    }

    private static string Value(string page, string field) =>
        Regex.Match(page, $"name=\"{field}\"[^>]* value=\"([^\"]*)\"").Groups[1].Value;
}
