using System.Globalization;
using App.AccountService;
using App.Counts;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Sharing;

/// <summary>Shares creations and provides their sharing states.</summary>
public interface ISharingUtility
{
    /// <summary>Raised at the end of each attempt. Those after the first one begin by themselves.</summary>
    event Action<UserCreation, SharingState>? OnCreationShared;

    /// <summary>Sends a creation. If it cannot be sent now, it waits on this device until it can, also after a restart.</summary>
    Task TryShare(UserCreation userCreation, UserGeneratedPhoto image);

    /// <summary>Opens the pages on which a grown-up can allow shared photos.</summary>
    void UpgradeAccount(UiScreenType returnScreen, Action? callback);
    SharingState GetSharingState(UserCreation userCreation);
    Task<ModerationStatus> GetModerationStatus(UserCreation userCreation);

    /// <summary>
    /// Asks whether the user may still share: a grown-up may have withdrawn that elsewhere. The states are up to date after it.
    /// </summary>
    Task<bool> CheckPermission();
}

public sealed class SharingUtility : ISharingUtility, IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<SharingUtility>();
    private readonly CreationRoom creations;
    private readonly ILoginUtility loginUtility;
    private readonly GameModeEventDataCollection gameModes;
    private readonly OwnerQuestions questions;
    private readonly IProfileServiceFacade profile;
    private readonly IConnectionTestUtility connection;
    private readonly ISocialContentService service;
    private readonly Retry sending;

    /// <summary>The attempts that are being made now.</summary>
    private readonly HashSet<string> underWay = [];

    public SharingUtility(CreationRoom creations, ILoginUtility loginUtility,
        GameModeEventDataCollection gameModes, OwnerQuestions questions, IProfileServiceFacade profile, IConnectionTestUtility connection,
        ISocialContentService service)
    {
        this.creations = creations;
        this.loginUtility = loginUtility;
        this.gameModes = gameModes;
        this.questions = questions;
        this.profile = profile;
        this.connection = connection;
        this.service = service;
        sending = new(SendWaiting);
    }

    public event Action<UserCreation, SharingState>? OnCreationShared;

    private bool HasConsent => loginUtility.PhotoConsent == Consent.Given;

    /// <summary>The photos of whoever is signed in. Those of others wait for them.</summary>
    private IEnumerable<UserCreation> Waiting => creations.GetUserCreations().Values.Where(creation =>
        creation.Stage is PhotoStage.Waiting or PhotoStage.Sent && creation.ShareData!.UserId == profile.CurrentUser);

    public void Initialize()
    {
        loginUtility.OnAuthenticationChanged += OnAuthenticationChanged;
        sending.Begin();
    }

    public void Dispose()
    {
        loginUtility.OnAuthenticationChanged -= OnAuthenticationChanged;
        sending.Dispose();
    }

    public SharingState GetSharingState(UserCreation userCreation)
    {
        var state = StateOf(userCreation);
        logger.Info($"Sharing state: {state}");
        return state;
    }

    public async Task TryShare(UserCreation userCreation, UserGeneratedPhoto image)
    {
        if (!IsOwn(userCreation) || userCreation.Stage == PhotoStage.Shared || IsUnderWay(userCreation)) return;
        if (profile.CurrentUser is not { Length: > 0 } user) // somebody is just signing in
        {
            OnCreationShared?.Invoke(userCreation, SharingState.SharingFailed);
            return;
        }
        if (userCreation.Stage == PhotoStage.Private) userCreation.ShareData = new($"{Guid.NewGuid()}", user, profile.DisplayName);
        creations.KeepCard(userCreation.ShareData!.AttemptId, image);
        creations.Save();
        await MakeAttempt(userCreation, connection.CheckConnectionWithNotification());
        if (Waiting.Any()) sending.BeginLater();
    }

    /// <summary>Whoever has signed in may have left photos that wait.</summary>
    private void OnAuthenticationChanged(bool isAuthenticated) => SendAtOnce().Unawaited();

    private async Task SendAtOnce()
    {
        if (!await SendWaiting()) sending.BeginLater();
    }

    /// <summary>Returns whether nothing waits any more.</summary>
    private async Task<bool> SendWaiting()
    {
        foreach (var creation in Waiting.ToArray())
            if (creation.ShareData?.UserId == profile.CurrentUser && creations.GetUserCreation(creation.GetUID()) == creation)
                await MakeAttempt(creation, connection.CheckConnection());
        return !Waiting.Any();
    }

    private async Task MakeAttempt(UserCreation creation, Task<bool> isConnected)
    {
        var share = creation.ShareData!;
        if (!underWay.Add(share.AttemptId)) return;
        var state = SharingState.SharingFailed;
        try
        {
            if (await isConnected) state = await Send(creation, share);
        }
        catch (Exception error) { logger.Error($"Sharing post failed: {error.Message}"); }
        finally { underWay.Remove(share.AttemptId); }
        if (creation.Stage != PhotoStage.Shared)
        {
            logger.Error("Sharing post failed");
            state = StateOf(creation) is var now
                and (SharingState.LoggedOut or SharingState.MadeByAnotherAccount or SharingState.AccountUpgradeNeeded)
                ? now
                : SharingState.SharingFailed;
        }
        OnCreationShared?.Invoke(creation, state);
    }

    private async Task<SharingState> Send(UserCreation creation, UserCreationShareData share)
    {
        var mayShare = await CheckPermission();
        // If another user has signed in meanwhile, or is just doing so, the photo would be published under their name.
        if (share.UserId != profile.CurrentUser || creation.ShareData != share) return SharingState.SharingFailed;
        if (!HasConsent)
        {
            // What was sent may have arrived, and only the answer was lost: shared anew after a later yes, it would be there twice.
            if (share.Stage == PhotoStage.Sent && await service.GetPostModerationStatus(share.AttemptId) is not { IsGone: true })
                return (await GetModerationStatus(creation)).State;
            GiveUp(creation, share, ConsentOffer.For(loginUtility.PhotoConsent).Description);
        }
        if (!mayShare) return SharingState.SharingFailed;
        if (creations.FindCard(share.AttemptId) is { } card)
        {
            logger.Info("Sharing post...");
            Keep(creation, new(share.AttemptId, share.UserId, share.Username, Clock.UtcNow));
            var answer = await service.SharePost(CreatePost(creation, card, share.AttemptId));
            if (answer?.Data?.Id is { Length: > 0 } postId) HasArrived(creation, postId);
            else if (answer is { IsRefused: true } && share.UserId == profile.CurrentUser) GiveUp(creation, share);
        }
        return (await GetModerationStatus(creation)).State; // also finds the post if only the answer was lost
    }

    /// <summary>The photo waits no longer, and only the child can share it again.</summary>
    /// <param name="reasons">The terms of what is known of them.</param>
    private void GiveUp(UserCreation creation, UserCreationShareData share, params string[] reasons)
    {
        creations.DeleteCard(share.AttemptId);
        Keep(creation, new());
        NavigationEventBus.OnNews.Publish(NotificationIdentifier.ServiceUnavailable, ["MOSK_UI/Notification Not Shared", .. reasons]);
    }

    public async Task<bool> CheckPermission()
    {
        var hasConsented = HasConsent;
        logger.Info($"Can share: {hasConsented}. Logged in: {loginUtility.IsAuthenticated}. Has consented: {hasConsented}. "
            + "Is unshared: True.");
        if (hasConsented && await service.HasPostPermission()) return true;
        logger.Warning("User cannot share Creation");
        if (hasConsented) await loginUtility.RefreshLoginSession();
        return false;
    }

    public async Task<ModerationStatus> GetModerationStatus(UserCreation userCreation)
    {
        if (userCreation.ShareData is not { Stage: not PhotoStage.Private } share) return new(SharingState.Unshared);
        var isOthers = share.Stage == PhotoStage.Shared && IsOthers(share);
        ModerationStatusResponse? answer;
        try { answer = await service.GetPostModerationStatus(share.Id.Length > 0 ? share.Id : share.AttemptId); }
        catch (Exception error)
        {
            logger.Error($"Retrieving moderation status failed: {error.Message}");
            answer = null;
        }
        if (answer?.Data is not { Id: { } id } status)
        {
            if (answer is not { IsGone: true } || userCreation.ShareData != share || creations.FindCard(share.AttemptId) is not null)
                return new(isOthers ? SharingState.AlreadySharedByAnotherAccount : SharingState.SharingFailed);
            Free(userCreation, share);
            return new(SharingState.Unshared);
        }
        if (share.Stage != PhotoStage.Shared && userCreation.ShareData == share) HasArrived(userCreation, id);
        return answer.State switch
        {
            ModerationState.ApprovalRejected => new(SharingState.ShareRejected, status.IsAppealed, status.RejectionReasons),
            ModerationState.WaitingOnApproval => new(SharingState.AwaitingApproval, status.IsAppealed),
            ModerationState.ApprovalAccepted => new(SharingState.ShareAccepted, status.IsAppealed),
            _ when IsOthers(share) => new(SharingState.AlreadySharedByAnotherAccount, status.IsAppealed),
            // A grown-up may have taken all of the child's photos from sight.
            _ => new(await CheckPermission() ? SharingState.Unshared : StateOf(userCreation), status.IsAppealed),
        };
    }

    public void UpgradeAccount(UiScreenType returnScreen, Action? callback) => questions.Ask(() =>
    {
        if (!loginUtility.IsAuthenticated || HasConsent) return null;
        loginUtility.NoteConsentOffer();
        return new(returnScreen, PopupIcon.PopupIconType.Heart,
            [new PopupHeaderData("MOSK_UI/Share with your friends"), new PopupBodyData("MOSK_UI/ask your parent")],
            PopupAnswers.Make(ButtonStyle.ButtonStyleType.Primary, "MOSK_UI/OK lets go",
                () => loginUtility.InitiateVpcFlowAsync(callback).Unawaited(), "MOSK_UI/No thanks"));
    });

    private SharingState StateOf(UserCreation creation)
    {
        var isShared = creation.Stage == PhotoStage.Shared;
        if (!loginUtility.IsAuthenticated) return SharingState.LoggedOut;
        if (isShared && IsOthers(creation.ShareData!)) return SharingState.AlreadySharedByAnotherAccount;
        if (!isShared && !IsOwn(creation)) return SharingState.MadeByAnotherAccount;
        // Without it nobody sees the shared photos either.
        if (!HasConsent) return SharingState.AccountUpgradeNeeded;
        return creation.Stage switch
        {
            PhotoStage.Private => SharingState.Unshared,
            PhotoStage.Shared => SharingState.WaitingForBackend,
            _ => IsUnderWay(creation) ? SharingState.Uploading : SharingState.SharingFailed,
        };
    }

    private bool IsUnderWay(UserCreation creation) => creation.ShareData is { } share && underWay.Contains(share.AttemptId);
    private bool IsOwn(UserCreation creation) => creation.BelongsTo(profile.CurrentUser);
    private bool IsOthers(UserCreationShareData share) =>
        share.UserId.Length > 0 && profile.HasUserProfile && share.UserId != profile.UserID;

    /// <summary>
    /// Posts only disappear together with their account. What was made in it belongs to nobody any more, and can be shared again.
    /// </summary>
    private void Free(UserCreation creation, UserCreationShareData share)
    {
        if (share.Stage == PhotoStage.Shared && IsOthers(share))
            foreach (var theirs in creations.GetUserCreations().Values) theirs.Release(share.UserId);
        Keep(creation, new());
    }

    /// <summary>Keeps the post's id with the user of the attempt.</summary>
    private void HasArrived(UserCreation creation, string postId)
    {
        var attempt = creation.ShareData!;
        creations.DeleteCard(attempt.AttemptId);
        Keep(creation, new(postId, attempt.UserId, attempt.Username,
            Clock.UtcNow.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture), attempt.UploadBeginTime));
        logger.Info("Shared post");
        AnalyticsEventBus.ShareUserCreationEvent.Publish(new(true, TitleOf(creation), creation.CoinCount, creation.ChallengeId,
            creations.GetUserCreations().Count,
            gameModes.GetGameModeEventDataFromActiveHex(creation.GameModeActiveHex)?.AnalyticsString));
    }

    private static string TitleOf(UserCreation creation) =>
        string.IsNullOrEmpty(creation.Title) ? "MOSK_CREATIONS/Default Creation Title".Localize() : creation.Title;

    private SharedPostCreateRequestData CreatePost(UserCreation creation, UserGeneratedPhoto image, string id)
    {
        var title = TitleOf(creation);
        var type = creation.GameModeActiveHex != 0
            ? gameModes.GetGameModeEventDataFromActiveHex(creation.GameModeActiveHex)?.AnalyticsString ?? "generic"
            : creation.GetGameEventsCoinCount() < 1 ? "generic" : "levelplay";
        var (photo, coins) = (Convert.ToBase64String(image.Bytes), creation.CoinCount);
        return string.IsNullOrEmpty(creation.ChallengeId)
            ? new SharedPostCreateRequestData { Title = title, CoinScore = coins, ImageFile = photo, PostType = type, PostId = id }
            : new WeeklyChallengePostCreateRequestData
            {
                Title = title,
                CoinScore = coins,
                ImageFile = photo,
                PostType = type,
                PostId = id,
                ChallengeId = creation.ChallengeId,
            };
    }

    private void Keep(UserCreation creation, UserCreationShareData share)
    {
        creation.ShareData = share;
        creations.Save();
    }
}
