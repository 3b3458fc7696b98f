using App.AccountService;
using App.Utility.Texts;
using Bridges.Permissions;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;
using ServiceSdk.Native;

namespace App.Tests.AccountService;

public sealed class FacadeTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly AccountStub account = new();

    public void Dispose() => run.Dispose();

    [Fact]
    public async Task Without_an_account_service_nobody_is_signed_in_and_every_account_page_counts_as_cancelled()
    {
        using var facade = new IdServiceFacade(null);
        await facade.LogOut();
        Assert.False(facade.IsAuthenticated);
        foreach (var answer in await Task.WhenAll(facade.LogIn(isAdult: true), facade.EditProfile(), facade.OpenAccountDeletion(),
            facade.InitiateVpcAsyncFlow()))
            Assert.Equal(new HttpResponse(0), answer);
    }

    [Fact]
    public void Authentication_changes_are_reported_until_the_facade_is_disposed()
    {
        var heard = new List<bool>();
        var facade = new IdServiceFacade(account);
        facade.OnAuthenticationChanged += heard.Add;
        account.Become("mika");
        account.DeleteAccount();
        facade.Dispose();
        account.Become("nuri");
        Assert.Equal([true, false], heard);
    }

    [Fact]
    public async Task Only_one_session_refresh_runs_at_a_time()
    {
        var session = new SessionFacade();
        session.InjectDependencies(account);
        Assert.Null(await session.RefreshSession());
        account.Become("mika");
        var first = session.RefreshSession();
        Assert.Null(await session.RefreshSession());
        account.RefreshAnswer.SetException(new IOException("The line is cut."));
        await Assert.ThrowsAsync<IOException>(() => first);

        account.RefreshAnswer = new();
        account.RefreshAnswer.SetResult(new(200));
        Assert.Equal(200, (await session.RefreshSession())?.StatusCode);
        Assert.Equal(["refresh", "refresh"], account.Calls);
    }

    [Fact]
    public void A_profile_is_reported_only_once_its_own_avatar_is_loaded()
    {
        using var profile = new ProfileServiceFacade(account, account);
        var (mikas, nuris) = (new Sprite(new Texture(2, 2)), new Sprite(new Texture(3, 3)));
        var heard = new List<(string?, Sprite?)>();
        profile.OnProfileUpdated += user => heard.Add((user?.UserID, profile.AvatarSprite));
        profile.Initialize();
        account.Become("mika");
        account.Become("nuri");
        account.Avatars["nuri"].SetResult(nuris);
        account.Avatars["mika"].SetResult(mikas);
        Assert.Equal([("nuri", nuris)], heard);
        account.Become(null);
        Assert.Equal((false, nuris), (profile.HasUserProfile, profile.AvatarSprite));
    }

    [Theory]
    [InlineData(200, "made")]
    [InlineData(202, "made")]
    [InlineData(203, null)]
    [InlineData(404, null)]
    public async Task Requests_carry_the_users_language_and_token(int status, string? made)
    {
        LocalizationManagerFacade.Use(new(["pt_BR"]));
        account.Become("mika");
        var session = new SessionFacade();
        session.InjectDependencies(account);
        var http = new Wire { Answer = new(status, """{"Name": "made"}""") };
        var facade = new HttpServiceFacade(http, session);
        Assert.Equal(made,
            (await facade.Post<Thing>("https://host.example/api", "things", new JObject { ["a"] = 1 }, useAuthorization: true))?.Name);
        Assert.Equal(made, (await facade.Get<Thing>("https://host.example/api/", "things?x=1", useAuthorization: false))?.Name);
        Assert.Equal(
        [
            "https://host.example/apithings {\n  \"a\": 1\n} Content-Type=application/json Accept=application/json Accept-Language=pt-br "
            + "Authorization=Bearer token 10",
            "https://host.example/api/things?x=1  Content-Type=application/json Accept=application/json Accept-Language=pt-br 10",
        ], http.Sent);
    }

    /// <summary>Else it would wait for ever on a network that is slow.</summary>
    [Fact]
    public async Task A_photo_has_more_time_to_arrive_than_a_question()
    {
        LocalizationManagerFacade.Use(new(["en_GB"]));
        var http = new Wire();
        await new HttpServiceFacade(http, new SessionFacade()).Post<Thing>("https://host.example/", "posts", new string('a', 400_000), false);
        Assert.EndsWith(" 110", http.Sent[0]);
    }

    [Fact]
    public void Logs_show_the_first_two_hundred_letters()
    {
        Assert.Equal(new string('a', 200), HttpServiceFacade.ToShortenedLogString(new('a', 200)));
        Assert.Equal(new string('a', 200) + "...", HttpServiceFacade.ToShortenedLogString(new('a', 201)));
    }

    [Fact]
    public void A_user_who_refuses_the_camera_for_good_is_told_where_to_allow_it()
    {
        LocalizationManagerFacade.Use(new(["en_GB"]));
        var module = new Phone();
        PermissionsFragment.instance = module;
        var (bridge, heard) = (new PermissionsBridgeFacade(new()), new List<string>());
        Check();
        Assert.Empty(heard);
        Check();
        module.Grants = true;
        Check();
        Assert.Equal(["refused for good", "granted"], heard);

        new DialogViewBridgeFacade(new DialogViewBridge()).ShowCameraPermissionFailDialog();
        Assert.Equal(["Companion isn’t allowed to use the camera. You can change that in the settings.", "Not now", "GO TO SETTINGS"],
            Scenes.FindObject("Dialog")!.AllBelow<Label>().Select(static label => label.Text));

        void Check() => bridge.CheckCameraPermissions(() => heard.Add("granted"), () => heard.Add("refused for good"));
    }

    private sealed class Phone : IPermissionsFragment
    {
        public bool Grants { get; set; }
        public bool hasPermissions(string[] permissions) => Grants && permissions is ["android.permission.CAMERA"];
        public void requestPermission(string[] permissions) { }
        public bool hasFeature(string identifier) => true;
        public void requestFeature(string identifier) { }
    }

    private sealed class Thing
    {
        public string? Name { get; private set; }
    }

    /// <summary>Records the requests that are sent.</summary>
    private sealed class Wire : IHttpService
    {
        public List<string> Sent { get; } = [];
        public HttpResponse Answer { get; set; } = new(200);

        public Task<HttpResponse> Get(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
            Send(uri, "", headers, timeoutInSeconds);
        public Task<HttpResponse> Post(string uri, string? data, Pairs? form, Pairs? parameters, Pairs? headers, bool authenticate,
            float timeoutInSeconds) =>
            Send(uri, data, headers, timeoutInSeconds);

        public void Initialize() => throw new NotSupportedException();
        public Task<HttpResponse> Delete(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
            throw new NotSupportedException();
        public Task<HttpResponse> Put(string uri, string data, Pairs? parameters, Pairs? headers, bool authenticate,
            float timeoutInSeconds) => throw new NotSupportedException();
        public Task<HttpResponse> Put(string uri, byte[]? data, Pairs? form, Pairs? parameters, Pairs? headers, bool authenticate,
            float timeoutInSeconds) => throw new NotSupportedException();
        public Task<HttpResponse> Head(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
            throw new NotSupportedException();
        public Task<Texture?> GetTexture(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
            throw new NotSupportedException();
        public Task<byte[]?> GetBytes(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
            throw new NotSupportedException();

        private Task<HttpResponse> Send(string uri, string? body, Pairs? headers, float timeout)
        {
            Sent.Add($"{uri} {body} {string.Join(' ', headers!.Select(static header => $"{header.Key}={header.Value}"))} {timeout}");
            return Task.FromResult(Answer);
        }
    }
}
