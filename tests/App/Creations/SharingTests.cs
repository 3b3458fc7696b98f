using System.Diagnostics.CodeAnalysis;
using App.AccountService;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Tests.AccountService;
using App.Tests.UI.Navigation;
using App.Toys.Levels;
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
    private readonly UserCreation creation;
    private readonly List<SharingState> told = [];

    public SharingTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB"]));
        frame.PutUsual().Open();
        data = Services.Current!.Get<IDataManager>();
        var images = new AccountStub();
        sharing = new(data, community, GameModeEventDataCollection.Load(), frame.Controller, community, community, community,
            new SocialContentService(community, community, images));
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
        Assert.True(JToken.DeepEquals(Sorted(expected), Sorted(body)), $"{body}");
        Assert.Equal(("post-1", "mika"), (creation.ShareData!.Id, creation.ShareData.UserId));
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
        (community.IsOnline, community.HasConsent, community.PostAnswer) = (isOnline, hasConsent, answer);
        Share();
        Assert.Equal([SharingState.SharingFailed], told);
        Assert.Equal(isOnline && hasConsent, community.Posted.Count > 0);
        (community.HasConsent, community.IsOnline, community.PostAnswer) = (true, true, Community.Posts);
        Assert.Equal(SharingState.Unshared, sharing.GetSharingState(creation));
        Share();
        Assert.Equal("post-1", creation.ShareData!.Id);
    }

    /// <summary>Mika's account, and a community service that records the posts it receives.</summary>
    private sealed class Community
        : ILoginUtility, ISessionFacade, IProfileServiceFacade, IConnectionTestUtility, IHttpServiceFacade, IConfigurationManagerFacade
    {
        public const string Posts = """{"data": {"id": "post-1"}}""";

        public event Action<bool>? OnAuthenticationChanged { add { } remove { } }
        public event Func<Task>? SigningOut { add { } remove { } }
        public event Action<IUserProfile?>? OnProfileUpdated { add { } remove { } }

        public List<(string Path, JToken Body)> Posted { get; } = [];
        public bool IsAuthenticated { get; set; } = true;
        public bool IsOnline { get; set; } = true;
        public bool HasConsent { get; set; } = true;
        public string PostAnswer { get; set; } = Posts;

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
            return JsonConvert.DeserializeObject<T>(PostAnswer);
        }

        public Task<T?> Get<T>(string baseEndPoint, string endPoint, bool useAuthorization) =>
            Task.FromResult(JsonConvert.DeserializeObject<T>(
                endPoint.EndsWith("permissions", StringComparison.Ordinal)
                    ? """{"data": {"canPost": true}}"""
                    : """{"data": {"id": "post-1", "status": "PendingModeration"}}"""));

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
        public Task RefreshLoginSession() => throw new NotSupportedException();
        public bool HasRequestedConsentRecently() => throw new NotSupportedException();
        public bool HasConsentBeenRefused => throw new NotSupportedException();
        public bool HasPhotoSharingConsentBeenRefused() => throw new NotSupportedException();
        public Task AttemptLogin() => throw new NotSupportedException();
        public Task AttemptLogout() => throw new NotSupportedException();
        public Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction) => throw new NotSupportedException();
        public void AttemptEditProfile() => throw new NotSupportedException();
    }
}
