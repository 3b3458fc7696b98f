using System.Diagnostics.CodeAnalysis;
using App.AccountService;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Tests.AccountService;
using App.Tests.UI.Navigation;
using App.Toys.Levels;
using App.UI.Popups;
using App.Utility.Texts;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Pictures;
using Engine.Time;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;
using ServiceSdk.Profile;

namespace App.Tests.Creations;

/// <summary>What is uploaded when a child shares a creation, and which states are reported.</summary>
public sealed class SharingTests : IDisposable
{
    private readonly Frame frame = new();
    private readonly IDataManager data;
    private readonly Community community = new();
    private readonly SharingUtility sharing;
    private UserCreation creation;
    private readonly List<SharingState> told = [];

    public SharingTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB"]));
        frame.PutUsual().Open();
        data = Services.Current!.Get<IDataManager>();
        var images = new AccountStub();
        sharing = new(data, community, GameModeEventDataCollection.Load(), Services.Current.Get<OwnerQuestions>(), community, community,
            community, new SocialContentService(community, community, images));
        sharing.OnCreationShared += (_, state) => told.Add(state);
        creation = data.GetUserCreation(data.SaveNewUserCreationCoinsOnly(12))!;
        creation.GameEventList = [new(GameEvent.EnemyCrab, 12, 3.5f, CustomBlockSetting.NotSet)];
    }

    public void Dispose() => frame.Dispose();

    private void Share() => sharing.TryShare(creation, new([1, 2, 3])).Unawaited();

    [Theory]
    [InlineData("", "My creation", "", 0, "levelplay")]
    [InlineData("Mill", "Mill", "bridges_en-gb", GameModeCodes.Gnarlok, null)]
    public void Only_the_card_its_title_and_its_coins_are_uploaded(string title, string sent, string challenge, int gameMode, string? type)
    {
        (creation.Title, creation.ChallengeId, creation.GameModeActiveHex) = (title, challenge, gameMode);
        Share();
        var (path, body) = Assert.Single(community.Posted);
        Assert.Equal("https://community.example/api/v1/posts", path);
        type ??= GameModeEventDataCollection.Load().GetGameModeEventDataFromActiveHex(gameMode)!.AnalyticsString;
        var expected = new JObject
        {
            ["Title"] = sent,
            ["Description"] = "",
            ["CoinScore"] = 12,
            ["GameMetadata"] = new JArray(),
            ["File"] = "AQID",
            ["PostType"] = type,
        };
        if (challenge.Length > 0) expected["ChallengeId"] = challenge;
        expected["PostId"] = creation.ShareData!.Id;
        Assert.True(JToken.DeepEquals(Sorted(expected), Sorted(body)), $"{body}");
        Assert.True(Guid.TryParse(creation.ShareData.Id, out _));
        Assert.Equal("mika", creation.ShareData.UserId);
        Assert.Equal([SharingState.AwaitingApproval], told);

        static JObject Sorted(JToken body) => new(((JObject)body).Properties().OrderBy(static one => one.Name, StringComparer.Ordinal));
    }

    [Fact]
    public void A_creation_is_uploaded_once_despite_a_slow_network_and_repeated_taps()
    {
        community.Answer = new();
        Share();
        HandClock.Advance(20);
        Assert.Equal(SharingState.Uploading, sharing.GetSharingState(creation));
        Share();
        community.IsAuthenticated = false; // the post still belongs to Mika, who started the upload
        community.Answer.SetResult();
        HandClock.Advance(0.1);
        community.IsAuthenticated = true;
        Share();
        Assert.Single(community.Posted);
        Assert.Equal(("mika", SharingState.WaitingForBackend), (creation.ShareData!.UserId, sharing.GetSharingState(creation)));
        community.UserID = "noor";
        Assert.Equal(SharingState.AlreadySharedByAnotherAccount, sharing.GetSharingState(creation));
    }

    [Theory]
    [InlineData(false, true, "{}")]
    [InlineData(true, false, "{}")]
    [InlineData(true, true, "{}")]
    [InlineData(true, true, "<html>Log in to this hotspot</html>")]
    public void A_creation_that_failed_to_upload_can_be_shared_again(bool isOnline, bool hasConsent, string answer)
    {
        (community.IsOnline, community.HasConsent, community.Arrives, community.PostAnswer) = (isOnline, hasConsent, false, answer);
        Share();
        Assert.Equal([hasConsent ? SharingState.SharingFailed : SharingState.AccountUpgradeNeeded], told);
        Assert.Equal(isOnline && hasConsent, community.Posted.Count > 0);
        (community.HasConsent, community.IsOnline, community.Arrives, community.PostAnswer) = (true, true, true, null);
        data.LoadUserCreationDataStore(); // as after a new start
        creation = data.GetUserCreations().Values.Single();
        Assert.Equal(isOnline && hasConsent ? SharingState.WaitingForBackend : SharingState.Unshared, sharing.GetSharingState(creation));
        Assert.Equal(SharingState.Unshared, Look());
        Share();
        Assert.Single(community.Posts);
        Assert.Equal(SharingState.AwaitingApproval, Look());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // and the program ends before it hears of it
    public void A_creation_whose_answer_is_lost_is_shared_once(bool canAsk)
    {
        (community.PostAnswer, community.IsReachable) = ("<html>Log in to this hotspot</html>", canAsk);
        Share();
        Assert.Equal([canAsk ? SharingState.AwaitingApproval : SharingState.SharingFailed], told);
        if (!canAsk) Assert.Equal(SharingState.SharingFailed, Look());
        (community.PostAnswer, community.IsReachable) = (null, true);
        data.LoadUserCreationDataStore();
        creation = data.GetUserCreations().Values.Single();
        Share(); // the child taps "Send again"
        Assert.Equal(SharingState.AwaitingApproval, Look());
        Assert.Equal(creation.ShareData!.Id, Assert.Single(community.Posts));
    }

    [Fact]
    public void A_photo_goes_out_for_the_one_who_tapped_or_not_at_all()
    {
        community.Permission = new();
        Share();
        community.SignIn("noor");
        community.Permission.SetResult();
        HandClock.Advance(0.1);
        Assert.Empty(community.Posted);
        Assert.Single(told);
    }

    /// <summary>A sign-in first brings the session, with its consents, and then the profile.</summary>
    [Fact]
    public void No_photo_goes_out_before_it_is_known_who_is_signing_in()
    {
        community.IsAuthenticated = false;
        Share();
        HandClock.Advance(0.1);
        Assert.Empty(community.Posted);
    }

    [Fact]
    public void Once_a_grown_up_has_withdrawn_their_consent_the_child_is_told_what_is_missing()
    {
        community.CanPost = false; // the session does not know it yet
        Assert.Equal(SharingState.Unshared, sharing.GetSharingState(creation));
        Share();
        Assert.Equal([SharingState.AccountUpgradeNeeded], told);
        Assert.Empty(community.Posted);
    }

    [Theory]
    [InlineData(false, SharingState.AlreadySharedByAnotherAccount)]
    [InlineData(true, SharingState.Unshared)]
    public void Creations_of_a_deleted_account_can_be_shared_again(bool isDeleted, SharingState expected)
    {
        creation.Maker = "mika";
        Share();
        community.SignIn("noor");
        if (isDeleted) community.Posts.Clear();
        HandClock.Advance(20);
        Assert.Equal(SharingState.AlreadySharedByAnotherAccount, sharing.GetSharingState(creation));
        Assert.Equal(expected, Look());
        Assert.Equal(expected, sharing.GetSharingState(creation));
    }

    [Fact]
    public void An_upload_from_a_later_date_does_not_last_for_years()
    {
        creation.ShareData = new("1", "mika", "Mika", Clock.UtcNow.AddYears(2));
        Assert.Equal(SharingState.Unshared, Look());
    }

    /// <summary>What the child reads on the creation's page.</summary>
    private SharingState Look()
    {
        var state = sharing.GetSharingState(creation);
        return state is SharingState.WaitingForBackend or SharingState.AlreadySharedByAnotherAccount
            ? sharing.GetModerationStatus(creation).Result.State
            : state;
    }

    [Theory]
    [InlineData("mika", SharingState.Unshared)]
    [InlineData("noor", SharingState.MadeByAnotherAccount)]
    [InlineData("", SharingState.Unshared)]
    public void Only_its_maker_can_share_a_creation_or_anybody_if_nobody_was_signed_in(string maker, SharingState expected)
    {
        var made = new UserCreation(7, maker);
        Assert.Equal(expected, sharing.GetSharingState(made));
        sharing.TryShare(made, new([1])).Unawaited();
        Assert.Equal(expected == SharingState.Unshared, community.Posted.Count == 1);
    }

    /// <summary>Mika's account, and a community service that records the posts it receives.</summary>
    private sealed class Community
        : ILoginUtility, ISessionFacade, IProfileServiceFacade, IConnectionTestUtility, IHttpServiceFacade, IConfigurationManagerFacade
    {
        public event Action<bool>? OnAuthenticationChanged;
        public event Func<Task>? SigningOut { add { } remove { } }
        public event Action<IUserProfile?>? OnProfileUpdated { add { } remove { } }

        public List<(string Path, JToken Body)> Posted { get; } = [];
        public bool IsAuthenticated { get; set; } = true;
        public bool IsOnline { get; set; } = true;
        public bool HasConsent { get; set; } = true;
        public bool CanPost { get; set; } = true;

        /// <summary>The ids of the posts that the service has.</summary>
        public HashSet<string> Posts { get; } = [];

        /// <summary>Whether posts arrive, whatever is answered.</summary>
        public bool Arrives { get; set; } = true;

        /// <summary>Whether the service answers questions.</summary>
        public bool IsReachable { get; set; } = true;

        /// <summary>Answered instead of the post's id.</summary>
        public string? PostAnswer { get; set; }

        /// <summary>If set, the question for the permission is answered only after this task has completed.</summary>
        public TaskCompletionSource? Permission { get; set; }

        /// <summary>If set, posts are answered only after this task has completed.</summary>
        public TaskCompletionSource? Answer { get; set; }

        public bool HasUserProfile => IsAuthenticated;
        public string UserID { get => IsAuthenticated ? field : throw new InvalidOperationException(); set; } = "mika";
        public string DisplayName => IsAuthenticated ? "Mika" : throw new InvalidOperationException();
        public Sprite? AvatarSprite => null;

        public async Task<T?> Post<T>(string baseEndPoint, string endPoint, JToken data, bool useAuthorization)
        {
            Posted.Add((baseEndPoint + endPoint, data));
            if (Answer is not null) await Answer.Task;
            var id = (string)data["PostId"]!;
            if (Arrives) Posts.Add(id);
            return JsonConvert.DeserializeObject<T>(PostAnswer ?? $$$"""{"data": {"id": "{{{id}}}"}}""");
        }

        public async Task<T?> Get<T>(string baseEndPoint, string endPoint, bool useAuthorization)
        {
            if (!IsReachable && Posted.Count > 0) return default;
            if (endPoint.EndsWith("permissions", StringComparison.Ordinal))
            {
                if (Permission is not null) await Permission.Task;
                return JsonConvert.DeserializeObject<T>(CanPost ? """{"data": {"canPost": true}}""" : """{"data": {"canPost": false}}""");
            }
            var id = endPoint.Split('/')[^2];
            return JsonConvert.DeserializeObject<T>(!Posts.Contains(id) ? """{"data": {"id": null, "status": "Gone"}}"""
                : UserID != "mika" ? $$$"""{"data": {"id": "{{{id}}}"}}"""
                : $$$"""{"data": {"id": "{{{id}}}", "status": "PendingModeration"}}""");
        }

        public void SignIn(string user)
        {
            UserID = user;
            OnAuthenticationChanged?.Invoke(true);
        }

        public Task RefreshLoginSession()
        {
            HasConsent &= CanPost;
            return Task.CompletedTask;
        }

        public bool HasPhotoSharingConsentBeenGiven() => HasConsent;
        public Task<bool> CheckConnectionWithNotification() => Task.FromResult(IsOnline);
        public Task<bool> CheckConnection() => Task.FromResult(IsOnline);

        public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            (url = "https://community.example/") is not null;
        public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            throw new NotSupportedException();
        public Task<Texture?> GetTexture(string url, bool useAuthorization) => throw new NotSupportedException();
        public bool HasAnalyticsConsentBeenGiven() => throw new NotSupportedException();
        public string? GetAccessToken() => throw new NotSupportedException();
        public Task<HttpResponse?> RefreshSession() => throw new NotSupportedException();
        public void CancelConnectionCheck() => throw new NotSupportedException();
        public bool IsMobileConnection() => throw new NotSupportedException();
        public bool HasRequestedConsentRecently() => throw new NotSupportedException();
        public Consent PhotoConsent => throw new NotSupportedException();
        public bool MayOfferConsent => throw new NotSupportedException();
        public void NoteConsentOffer() => throw new NotSupportedException();
        public bool HasPhotoSharingConsentBeenRefused() => throw new NotSupportedException();
        public Task AttemptLogin() => throw new NotSupportedException();
        public Task AttemptLogout() => throw new NotSupportedException();
        public Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction) => throw new NotSupportedException();
        public void AttemptEditProfile(CancellationToken isOver) => throw new NotSupportedException();
    }
}
