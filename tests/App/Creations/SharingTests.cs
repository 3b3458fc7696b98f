using System.Diagnostics.CodeAnalysis;
using App.AccountService;
using App.Counts;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Tests.AccountService;
using App.Tests.UI.Navigation;
using App.Toys.Levels;
using App.UI.Popups;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Profile;

namespace App.Tests.Creations;

/// <summary>What is uploaded when a child shares a creation, and which states are reported.</summary>
public sealed class SharingTests : IDisposable
{
    private readonly Frame frame = new();
    private readonly IDataManager data;
    private readonly Community community = new();
    private SharingUtility sharing;
    private UserCreation creation;
    private readonly List<SharingState> told = [];

    public SharingTests()
    {
        frame.PutUsual().Open();
        data = Services.Current!.Get<IDataManager>();
        sharing = Start();
        creation = data.GetUserCreation(data.SaveNewUserCreationCoinsOnly(12))!;
        creation.GameEventList = [new(GameEvent.EnemyCrab, 12, 3.5f, CustomBlockSetting.NotSet)];
    }

    public void Dispose()
    {
        sharing.Dispose();
        frame.Dispose();
    }

    private SharingUtility Start()
    {
        var made = new SharingUtility(Services.Current!.Get<CreationRoom>(), community, GameModeEventDataCollection.Load(),
            Services.Current.Get<OwnerQuestions>(), community, community,
            new SocialContentService(community, community, new AccountStub()));
        made.OnCreationShared += (_, state) => told.Add(state);
        made.Initialize();
        return made;
    }

    private void Share() => sharing.TryShare(creation, new([1, 2, 3])).Unawaited();

    [Theory]
    [InlineData("", "My creation", "", 0, "levelplay")]
    [InlineData("Mill", "Mill", "bridges_en-gb", GameModeCodes.Gnarlok, null)]
    public void Only_the_card_its_title_and_its_coins_are_uploaded(string title, string sent, string challenge, int gameMode, string? type)
    {
        (creation.Title, creation.ChallengeId, creation.GameModeActiveHex) = (title, challenge, gameMode);
        List<string?> counted = [];
        using var counting = AnalyticsEventBus.ShareUserCreationEvent.Subscribe(shared => counted.Add(shared.Title));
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
        Assert.Equal([sent], counted);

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

    /// <summary>It is sent as soon as it can be: in the same run, after a new start, or when its owner comes back.</summary>
    [Theory]
    [InlineData(false, "{}", "later")]
    [InlineData(false, "{}", "after a start")]
    [InlineData(false, "{}", "after a sibling")]
    [InlineData(true, "{}", "later")]
    [InlineData(true, "<html>Log in to this hotspot</html>", "after a start")]
    public void A_photo_that_cannot_be_sent_waits(bool isOnline, string answer, string end)
    {
        (community.IsOnline, community.Arrives, community.PostAnswer) = (isOnline, false, answer);
        Share();
        Assert.Equal([SharingState.SharingFailed], told);
        Assert.Equal((isOnline, SharingState.SharingFailed), (community.Posted.Count > 0, sharing.GetSharingState(creation)));
        if (end == "after a start")
        {
            sharing.Dispose();
            data.LoadUserCreationDataStore();
            creation = data.GetUserCreations().Values.Single();
            sharing = Start();
        }
        if (end == "after a sibling") community.SignIn("noor");
        (community.IsOnline, community.Arrives, community.PostAnswer) = (true, true, null);
        HandClock.Advance(5);
        if (end == "after a sibling")
        {
            Assert.Equal((0, SharingState.MadeByAnotherAccount), (community.Posts.Count, sharing.GetSharingState(creation)));
            community.SignIn("mika");
            HandClock.Advance(0.1);
        }
        Assert.Equal((creation.ShareData!.Id, SharingState.AwaitingApproval), (Assert.Single(community.Posts), Look()));
        Assert.Empty(Directory.GetFiles(Folders.Data, "*_card.png", SearchOption.AllDirectories));
    }

    [Theory]
    [InlineData(true, SharingState.SharingFailed, SharingState.Unshared)]
    [InlineData(false, SharingState.AccountUpgradeNeeded, SharingState.AccountUpgradeNeeded)]
    public void A_photo_that_is_refused_for_good_waits_no_longer_and_the_child_is_told(bool mayShare, SharingState tells, SharingState stays)
    {
        List<string> news = [];
        using var heard = NavigationEventBus.OnNews.Subscribe((_, terms) => news.AddRange(terms));
        (community.CanPost, community.IsRefusing) = (mayShare, true);
        Share();
        Assert.Equal(["MOSK_UI/Notification Not Shared", .. mayShare ? [] : (string[])["MOSK_UI/Consent refused"]], news);
        Assert.Equal([tells, stays], [.. told, sharing.GetSharingState(creation)]);
        (community.CanPost, community.HasConsent, community.IsRefusing) = (true, true, false);
        HandClock.Advance(600);
        Assert.Empty(community.Posts); // only the child can share it again
        Share();
        Assert.Single(community.Posts);
    }

    [Fact]
    public void A_photo_can_be_shared_while_a_deleted_one_with_the_same_number_is_still_on_its_way()
    {
        community.Answer = new();
        Share();
        var number = creation.GetUID();
        data.DeleteUserCreation(number);
        creation = data.GetUserCreation(data.SaveNewUserCreationCoinsOnly(3))!;
        Assert.Equal(number, creation.GetUID());
        Share();
        community.Answer.SetResult();
        HandClock.Advance(0.1);
        Assert.Equal((2, SharingState.AwaitingApproval), (community.Posts.Count, Look()));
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
    public void A_photo_whose_answer_is_lost_before_a_no_is_shared_once_after_the_next_yes()
    {
        (community.PostAnswer, community.IsReachable) = ("<html>Log in to this hotspot</html>", false);
        Share();
        (community.PostAnswer, community.IsReachable, community.CanPost) = (null, true, false);
        HandClock.Advance(5);
        (community.HasConsent, community.CanPost) = (true, true);
        Share();
        Assert.Equal((creation.ShareData!.Id, SharingState.AwaitingApproval), (Assert.Single(community.Posts), Look()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_photo_that_was_lost_before_a_no_is_given_up_once_that_is_known_unless_a_yes_comes_first(bool isAllowedAgain)
    {
        List<string> news = [];
        using var heard = NavigationEventBus.OnNews.Subscribe((_, terms) => news.AddRange(terms));
        (community.Arrives, community.PostAnswer, community.IsReachable) = (false, "{}", false);
        Share();
        community.HasConsent = false;
        HandClock.Advance(5);
        Assert.Empty(news);
        (community.Arrives, community.PostAnswer, community.IsReachable, community.HasConsent) = (true, null, true, isAllowedAgain);
        HandClock.Advance(20);
        Assert.Equal(isAllowedAgain ? (1, 0) : (0, 2), (community.Posts.Count, news.Count));
    }

    [Fact]
    public async Task A_photo_that_never_arrived_does_not_mean_that_its_makers_account_was_deleted()
    {
        (creation.Maker, creation.ShareData) = ("mika", new("1", "mika", "Mika", Clock.UtcNow));
        community.SignIn("noor");
        Assert.Equal(SharingState.Unshared, (await sharing.GetModerationStatus(creation)).State);
        Assert.Equal("mika", creation.Owner);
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

    /// <summary>Nobody has refused the photo itself, and another look at it would not help.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the session does not know it yet
    public void A_shared_photo_that_a_grown_up_has_taken_from_sight_with_all_others_needs_their_yes(bool isKnown)
    {
        Share();
        (community.HasConsent, community.CanPost) = (!isKnown, false);
        Assert.Equal(SharingState.AccountUpgradeNeeded, Look());
        (community.HasConsent, community.CanPost) = (true, true);
        Assert.Equal(SharingState.AwaitingApproval, Look());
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

    /// <summary>Older versions kept no picture to send again.</summary>
    [Fact]
    public void A_photo_that_an_older_version_could_not_send_is_the_childs_to_share()
    {
        creation.ShareData = new("1", "mika", "Mika", Clock.UtcNow.AddYears(2));
        sharing.Initialize();
        HandClock.Advance(0.1);
        Assert.Equal(SharingState.Unshared, Look());
        Assert.Empty(community.Posted);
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
        : ILoginUtility, IProfileServiceFacade, IConnectionTestUtility, IHttpServiceFacade, IConfigurationManagerFacade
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

        /// <summary>Whether the service will never take a post.</summary>
        public bool IsRefusing { get; set; }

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

        public async Task<T?> Post<T>(string baseEndPoint, string endPoint, JToken data, bool useAuthorization, Action? refused)
        {
            Posted.Add((baseEndPoint + endPoint, data));
            if (Answer is not null) await Answer.Task;
            var id = (string)data["PostId"]!;
            if (IsRefusing)
            {
                refused!();
                return default;
            }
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
                : $$$"""{"data": {"id": "{{{id}}}", "status": "{{{(CanPost ? "PendingModeration" : "Hidden")}}}"}}""");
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

        public Task<bool> CheckConnectionWithNotification() => Task.FromResult(IsOnline);
        public Task<bool> CheckConnection() => Task.FromResult(IsOnline);

        public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            (url = "https://community.example/") is not null;
        public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            throw new NotSupportedException();
        public Task<Texture?> GetTexture(string url, bool useAuthorization) => throw new NotSupportedException();
        public void CancelConnectionCheck() => throw new NotSupportedException();
        public bool IsMobileConnection() => throw new NotSupportedException();
        public bool HasRequestedConsentRecently() => throw new NotSupportedException();
        public Consent PhotoConsent => HasConsent ? Consent.Given : Consent.Refused;
        public bool MayOfferConsent => throw new NotSupportedException();
        public void NoteConsentOffer() => throw new NotSupportedException();
        public Task AttemptLogin() => throw new NotSupportedException();
        public Task AttemptLogout() => throw new NotSupportedException();
        public Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction) => throw new NotSupportedException();
        public void AttemptEditProfile(CancellationToken isOver) => throw new NotSupportedException();
    }
}
