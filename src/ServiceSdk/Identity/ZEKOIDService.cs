using System.Security.Authentication;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Localization;
using ServiceSdk.Native;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;

namespace ServiceSdk.Identity;

/// <summary>Speaks with the identity provider. How people get to its pages and back is left to the device.</summary>
public abstract class ZEKOIDService : IZEKOIDService
{
    private const float TimeOut = 15;
    private const int ConsentTimeOut = 100, UpgradeTimeOut = 100;
    private const int BrowserFailed = 417;
    private protected const int GaveUp = 0;

    private protected static readonly ILog log = LogManager.GetLogger<ZEKOIDService>();

    private readonly IHttpService _httpService;
    private readonly ConfigurationManager _configurationManager;
    private readonly Session _session;
    private readonly AuthenticationProvider _authenticationProvider;
    private readonly ProfileService _profileService;
    private readonly DialogViewBridge _dialogs;

    private protected ZEKOIDService(
        IHttpService http, ConfigurationManager configuration, Session session, AuthenticationProvider authentication,
        ProfileService profile, LocalizationManager texts, DialogViewBridge dialogs)
    {
        _httpService = http;
        _configurationManager = configuration;
        _session = session;
        _authenticationProvider = authentication;
        _profileService = profile;
        Texts = texts;
        _dialogs = dialogs;
    }

    public event Action? OnAuthenticationChanged;
    public event Action? OnInitialized;
    public event Action? OnAccountDeleted;
    public event Action? ParentAskedLate;
    public event Action<string>? AccountErased { add => _session.AccountDeleted += value; remove => _session.AccountDeleted -= value; }

    public bool IsAuthenticated { get; private set; }

    /// <summary>What the browser brought back; null when the user gave up.</summary>
    protected Pairs? AuthDictionary { get; set; }

    /// <summary>The address to which the browser was to come back.</summary>
    protected string SelectedRedirectUri { get; set; } = "";

    private protected LocalizationManager Texts { get; }

    private string Locale => Texts.CurrentLocale.ContentLocale;

    public void InitializeService()
    {
        _authenticationProvider.ReceivedUnauthorized += () => SetAuthenticated(false);
        if (_session.HasActiveSession())
        {
            _profileService.TakeFromSession();
            SetAuthenticated(true);
            DownloadProfile().Unawaited();
        }
        OnInitialized?.Invoke();
    }

    public Task<HttpResponse> Login(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin) =>
        SignIn(new(adult) { HidesExternalLogin = hideExternalLogin }, useTimeout, timeoutInSeconds);

    public Task<HttpResponse> Register(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin) =>
        SignIn(new(adult) { Steps = adult ? "flow:register" : "flow:registerchild", HidesExternalLogin = hideExternalLogin }, useTimeout,
            timeoutInSeconds);

    public Task<HttpResponse> RegisterPlayAccount(bool useTimeout, int timeoutInSeconds) =>
        SignIn(new(IsAdult: false) { Steps = "flow:autoregister" }, useTimeout, timeoutInSeconds);

    public Task<HttpResponse> Upgrade(bool adult, bool useTimeout, int timeoutInSeconds) =>
        SignIn(new(adult) { Steps = "flow:upgrade", Needed = AccountLevel.EmailVerified }, useTimeout, timeoutInSeconds);

    public async Task<HttpResponse> CreateGuestAccount() => _configurationManager.Setup.AllowGuestAccount
        ? await SignIn(new(IsAdult: false) { Steps = "flow:guest" }, useTimeout: true, ConsentTimeOut) : new(403);

    public async Task<HttpResponse> LoginFromDeviceFlow(AuthenticationModel data) =>
        await _configurationManager.FindIdentity() ? await Accept(data, null, new(IsAdult: false)) : OutOfReach();

    public Task Logout()
    {
        SetAuthenticated(false);
        return Task.CompletedTask;
    }

    public Task<HttpResponse> EditProfile(bool useTimeout, int timeoutInSeconds, CancellationToken isOver = default) =>
        OpenAccountPage(static pages => pages.EditAccountPage, useTimeout, timeoutInSeconds, isOver);

    public Task<HttpResponse> OpenProfileSecurity(bool useTimeout, int timeoutInSeconds) =>
        OpenAccountPage(static pages => pages.SecurityPage, useTimeout, timeoutInSeconds);

    public Task<HttpResponse> OpenAccountDeletion(bool useTimeout, int timeoutInSeconds) =>
        OpenAccountPage(static pages => pages.DeleteAccountPage, useTimeout, timeoutInSeconds);

    public async Task<bool> IsAccountDeleted()
    {
        if (!_session.HasActiveSession() || !await _configurationManager.FindIdentity()) return false;
        var answer = await _httpService.Get(_configurationManager.OpenIDConfiguration!.UserInfoEndpoint, authenticate: true,
            timeoutInSeconds: TimeOut);
        if (answer.StatusCode is not (400 or 401)) return false;
        await _session.Refresh(); // others may answer like this, too: only what ends the session is the account service's word
        if (_session.HasActiveSession()) return false;
        OnAccountDeleted?.Invoke();
        return true;
    }

    public Task<HttpResponse> InitiateVPCAsyncFlow() => AskParent("api/v2/Flow/StartJourney?appContext=true&clientid=");

    public async Task<HttpResponse> InitiateVPC()
    {
        var response = await AskParent("getyourparents?appContext=true&clientid=");
        if (response.StatusCode != 200) return response;
        await _session.Refresh();
        await DownloadProfile();
        return response;
    }

    /// <summary>
    /// Opens a page and waits for the user to come back: 200, whether with an answer or without, or 417 after the time-out.
    /// <paramref name="pageFor"/> gets the address to come back to and makes the page's address, or null if that fails. It is asked again
    /// when the user opens the page again, because some addresses are good only once.
    /// </summary>
    /// <param name="takeLate">Called for an answer that comes after that, unless another page has been opened since.</param>
    /// <param name="isOver">Ends the waiting, as if the user had come back without an answer.</param>
    protected abstract Task<HttpResponse> OpenBrowser(
        Func<string, Task<string?>> pageFor, Func<Task> takeLate, bool useTimeout, int timeoutInSeconds,
        CancellationToken isOver = default);

    private async Task<HttpResponse> SignIn(Journey journey, bool useTimeout, int timeoutInSeconds)
    {
        if (!await _configurationManager.RenewIdentity()) return OutOfReach();
        var (request, page) = (new AuthorizationRequest(), _configurationManager.OpenIDConfiguration!.AuthorizationEndpoint);
        var response = await OpenBrowser(redirectUri => Task.FromResult<string?>(AddressOf(page, request, redirectUri, journey)),
            TakeAnswer, useTimeout, timeoutInSeconds);
        log.Info("Browser finished");
        if (response.StatusCode == 200) return await TakeAnswer();
        log.Info($"Request failed with following exception: {response.Exception?.Message}");
        return response;

        async Task<HttpResponse> TakeAnswer()
        {
            if (AuthDictionary is not { } reply)
            {
                log.Info("user cancelled signin");
                return new(GaveUp);
            }
            if (reply.ContainsKey("error")) return Refuse("The identity provider has not signed anybody in.");
            return reply.GetValueOrDefault("state") == request.State
                ? await Authenticate(request, journey)
                : Refuse("The answer belongs to another request.");
        }
    }

    /// <summary>Gets tokens for the code that the browser has brought.</summary>
    private async Task<HttpResponse> Authenticate(AuthorizationRequest request, Journey journey)
    {
        if (AuthDictionary is null) return Refuse("Authetication failed : AuthDictionary is null");
        if (AuthDictionary.GetValueOrDefault("code") is not { Length: > 0 } code) return Refuse("AuthDictionary is missing required data");
        var answer = await _httpService.Post(_configurationManager.OpenIDConfiguration!.TokenEndpoint, null,
            timeoutInSeconds: TimeOut, form: new()
            {
                ["grant_type"] = "authorization_code",
                ["code"] = code,
                ["redirect_uri"] = SelectedRedirectUri,
                ["code_verifier"] = request.Verifier,
                ["client_id"] = _configurationManager.ClientId,
            });
        if (answer.StatusCode == 200 && AuthenticationModel.Read(answer.Data) is { } tokens)
            return await Accept(tokens, request.Nonce, journey);
        log.Error("Authenticate rejected");
        return answer with { StatusCode = answer.StatusCode == 200 ? 502 : answer.StatusCode, Data = null };
    }

    private async Task<HttpResponse> Accept(AuthenticationModel tokens, string? nonce, Journey journey)
    {
        WebToken token;
        try
        {
            token = WebToken.Read(tokens.IDToken ?? "");
            if (token.KeyIn(_configurationManager.JWKSConfiguration!) is null) await _configurationManager.RenewKeys();
            token.Verify(_configurationManager.OpenIDConfiguration!, _configurationManager.JWKSConfiguration!,
                _configurationManager.ClientId, Clock.UtcNow);
            if (nonce is not null && token.Nonce != nonce) throw new AuthenticationException("The ID token answers another request");
        }
        catch (AuthenticationException error)
        {
            log.Error($"Authentication exception : {error.Message}");
            return new(401, Exception: error);
        }
        // Another account's progress and profile must not mix with this one's.
        if (IsAuthenticated && _profileService.UserProfile?.UserID != token.Subject) SetAuthenticated(false);
        _session.SetAuthentication(tokens);
        _profileService.TakeFromSession();
        await DownloadProfile();
        if (!_session.HasActiveSession()) return new(GaveUp);

        var level = _authenticationProvider.AuthorizationLevel;
        log.Info($"User AuthorizationLevel expected: {(int)journey.Needed} User AuthorizationLevel: {(int)level}");
        log.Info($"auth level = {level}");
        if (level >= journey.Needed)
        {
            SetAuthenticated(true);
            return new(200);
        }
        SetAuthenticated(false);
        OfferUpgrade(journey.IsAdult);
        return new(403);
    }

    private void OfferUpgrade(bool adult) => _dialogs.ShowDialog(
        Text("UpgradeTitle"), Text("UpgradeText"), Text("Upgrade"), Text("Logout"),
        () => Upgrade(adult, useTimeout: true, UpgradeTimeOut).Unawaited(), null);

    private async Task<HttpResponse> OpenAccountPage(Func<URLConfiguration, string?> choose, bool useTimeout, int timeoutInSeconds,
        CancellationToken isOver = default)
    {
        if (!await _configurationManager.RenewIdentity() || _configurationManager.URLConfiguration is not { } pages
            || choose(pages) is not { } page) return OutOfReach();
        var request = new AuthorizationRequest();
        var journey = new Journey(IsAdult: false) { UserID = _profileService.UserProfile?.UserID };
        var response = await OpenBrowser(Address, CatchUp, useTimeout, timeoutInSeconds, isOver);
        if (response.StatusCode != 200)
        {
            log.Info($"Request failed with following exception: {response.Exception?.Message}");
            return response;
        }
        // People may also close the page without coming back through it, or have signed out meanwhile.
        if (!await IsAccountDeleted() && _session.HasActiveSession() && await DownloadProfile()) return response;
        log.Info($"Download failed with following exception: {response.Exception?.Message}");
        return response with { StatusCode = BrowserFailed };

        async Task<string?> Address(string redirectUri)
        {
            // Without a token the address would open the page again for whoever finds it in the browser.
            if (await IssueOneTimeToken() is { } token) return AddressOf(page, request, redirectUri, journey with { OneTimeToken = token });
            await IsAccountDeleted();
            return null;
        }
    }

    private string AddressOf(string page, AuthorizationRequest request, string redirectUri, Journey journey) =>
        request.Address(page, _configurationManager.ClientId, redirectUri, Locale, journey.Parameters());

    private async Task<HttpResponse> AskParent(string page)
    {
        if (!await _configurationManager.FindIdentity()) return OutOfReach();
        var response = await OpenBrowser(Address, TakeLate, useTimeout: true, ConsentTimeOut);
        if (response.StatusCode != 200 || HasAnswer()) return response;
        log.Info("No parent was asked");
        return new(GaveUp);

        bool HasAnswer() => AuthDictionary is { } reply && !reply.ContainsKey("error");

        Task TakeLate()
        {
            if (HasAnswer()) ParentAskedLate?.Invoke();
            return Task.CompletedTask;
        }

        async Task<string?> Address(string redirectUri)
        {
            if (await IssueOneTimeToken() is { } token)
                return $"{_configurationManager.Endpoint("vpcservice")}{page}{Uri.EscapeDataString(_configurationManager.ClientId)}" +
                    $"&returnUrl={Uri.EscapeDataString(redirectUri)}&ui_locales={Locale}#{Uri.EscapeDataString(token)}";
            log.Info("One time token request failed");
            return null;
        }
    }

    private async Task<string?> IssueOneTimeToken()
    {
        var answer = await _httpService.Get($"{_configurationManager.OpenIDConfiguration!.Issuer}/api/v1/onetimetoken/issue",
            authenticate: true, timeoutInSeconds: TimeOut);
        try
        {
            return answer is { StatusCode: 200, Data: { } data }
                && JObject.Parse(data)["ott"] is JValue { Value: string { Length: > 0 } token }
                ? token
                : null;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Takes over what has been done on the account's pages while nobody waited for it.</summary>
    private protected async Task CatchUp()
    {
        if (!IsAuthenticated || await IsAccountDeleted()) return;
        await _session.Refresh(); // tokens contain what a grown-up has allowed
        await DownloadProfile();
    }

    private async Task<bool> DownloadProfile()
    {
        var profile = await _profileService.Download();
        log.Info(profile is null ? "Download profile failed" : "User profile downloaded");
        if (_session.HasActiveSession()) _authenticationProvider.UpdateAuthentication(profile ?? _profileService.UserProfile);
        return profile is not null;
    }

    private void SetAuthenticated(bool value)
    {
        if (!value)
        {
            _session.Clear();
            _profileService.Clear();
            _authenticationProvider.UpdateAuthentication(null);
        }
        if (IsAuthenticated == value) return;
        IsAuthenticated = value;
        OnAuthenticationChanged?.Invoke();
    }

    private static HttpResponse OutOfReach() => new(0, Exception: new CoreNetworkException("The identity provider is out of reach."));

    private static HttpResponse Refuse(string why)
    {
        log.Error(why);
        return new(401, Exception: new AuthenticationException(why));
    }

    private string Text(string term) => Texts.GetText("SignIn/" + term);

    /// <summary>What the user is to do on the provider's pages.</summary>
    private sealed record Journey(bool IsAdult)
    {
        /// <summary>Empty for a plain sign-in.</summary>
        public string Steps { get; init; } = "";
        public bool HidesExternalLogin { get; init; }
        public AccountLevel Needed { get; init; } = IsAdult ? AccountLevel.EmailVerified : AccountLevel.PlayAccount;

        /// <summary>The id of the account that the pages are about; null if the user has yet to choose one.</summary>
        public string? UserID { get; init; }

        /// <summary>Shows that the app may open the pages of that account, this time.</summary>
        public string? OneTimeToken { get; init; }

        public Pairs Parameters()
        {
            var parameters = new Pairs
            {
                ["prompt"] = UserID is null ? "login" : "none",
                ["appContext"] = "true",
                ["accountType"] = IsAdult ? "adult" : "child",
                ["adultexperience"] = Flag(IsAdult),
                ["childsignupexperience"] = Flag(!IsAdult),
                ["HideCloseButton"] = "true",
                ["hideExternalLogin"] = Flag(HidesExternalLogin),
            };
            if (Steps.Length > 0) parameters["acr_values"] = Steps;
            if (UserID is not null) parameters["login_hint"] = UserID;
            if (OneTimeToken is not null) parameters["ott"] = OneTimeToken;
            return parameters;
        }

        private static string Flag(bool value) => value ? "true" : "false";
    }
}
