using System.Globalization;
using App.AccountService;
using App.Counts;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Sharing;

/// <summary>Shares creations and provides their sharing states.</summary>
public interface ISharingUtility
{
    /// <summary>Raised once at the end of each attempt.</summary>
    event Action<UserCreation, SharingState>? OnCreationShared;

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

public sealed class SharingUtility : ISharingUtility
{
    private const double UploadTimeout = 15;

    private readonly IMoskLogger logger = new MoskLogger<SharingUtility>();
    private readonly IDataManager dataManager;
    private readonly ILoginUtility loginUtility;
    private readonly GameModeEventDataCollection gameModes;
    private readonly OwnerQuestions questions;
    private readonly ISessionFacade sessionFacade;
    private readonly IProfileServiceFacade profile;
    private readonly IConnectionTestUtility connection;
    private readonly ISocialContentService service;

    /// <summary>The numbers of the creations that are being sent now.</summary>
    private readonly HashSet<int> underWay = [];

    public SharingUtility(IDataManager dataManager, ILoginUtility loginUtility, GameModeEventDataCollection gameModes,
        OwnerQuestions questions, ISessionFacade sessionFacade, IProfileServiceFacade profile,
        IConnectionTestUtility connection, ISocialContentService service)
    {
        this.dataManager = dataManager;
        this.loginUtility = loginUtility;
        this.gameModes = gameModes;
        this.questions = questions;
        this.sessionFacade = sessionFacade;
        this.profile = profile;
        this.connection = connection;
        this.service = service;
    }

    public event Action<UserCreation, SharingState>? OnCreationShared;

    public SharingState GetSharingState(UserCreation userCreation)
    {
        var state = StateOf(userCreation);
        logger.Info($"Sharing state: {state}");
        return state;
    }

    /// <summary>Sends a creation. The attempt always ends, and a creation that could not be sent can be shared again.</summary>
    public async Task TryShare(UserCreation userCreation, UserGeneratedPhoto image)
    {
        if (!IsOwn(userCreation)) return;
        if (!string.IsNullOrEmpty(userCreation.ShareData?.Id) || !underWay.Add(userCreation.GetUID())) return; // shared or being sent
        try { await Share(userCreation, image); }
        finally { underWay.Remove(userCreation.GetUID()); }
    }

    private async Task Share(UserCreation userCreation, UserGeneratedPhoto image)
    {
        // The post belongs to the user who is signed in now, even if they sign out before it has arrived.
        var (userId, userName) = (CurrentUser, profile.HasUserProfile ? profile.DisplayName : "");
        var isSent = userCreation.ShareData is { AttemptId.Length: > 0 } unclear && unclear.UserId == userId;
        var attemptId = isSent ? userCreation.ShareData!.AttemptId : $"{Guid.NewGuid()}";
        Keep(userCreation, new(attemptId, userId, userName, Clock.UtcNow));
        string? postId = null;
        try
        {
            // If another user has signed in meanwhile, or is just doing so, the photo would be published under their name.
            if (userId.Length > 0 && await connection.CheckConnectionWithNotification() && await CheckPermission()
                && userId == CurrentUser)
            {
                logger.Info("Sharing post...");
                isSent = true;
                postId = (await service.SharePost(CreatePost(userCreation, image, attemptId)))?.Data?.Id;
            }
        }
        catch (Exception error) { logger.Error($"Sharing post failed: {error.Message}"); }
        if (!string.IsNullOrEmpty(postId)) HasArrived(userCreation, postId);
        else Keep(userCreation, isSent ? new(attemptId, userId, userName) : new());
        // Also finds the post if only the answer was lost.
        var status = isSent ? await GetModerationStatus(userCreation) : new(SharingState.SharingFailed);
        if (string.IsNullOrEmpty(userCreation.ShareData?.Id))
        {
            logger.Error("Sharing post failed");
            var state = StateOf(userCreation);
            status = new(state is SharingState.LoggedOut or SharingState.MadeByAnotherAccount or SharingState.AccountUpgradeNeeded
                ? state
                : SharingState.SharingFailed);
        }
        OnCreationShared?.Invoke(userCreation, status.State);
    }

    public async Task<bool> CheckPermission()
    {
        var hasConsented = sessionFacade.HasPhotoSharingConsentBeenGiven();
        logger.Info($"Can share: {hasConsented}. Logged in: {loginUtility.IsAuthenticated}. Has consented: {hasConsented}. "
            + "Is unshared: True.");
        if (hasConsented && await service.HasPostPermission()) return true;
        logger.Warning("User cannot share Creation");
        if (hasConsented) await loginUtility.RefreshLoginSession();
        return false;
    }

    public async Task<ModerationStatus> GetModerationStatus(UserCreation userCreation)
    {
        if (userCreation.ShareData is not { } share) return new(SharingState.Unshared);
        if ((share.Id.Length > 0 ? share.Id : share.AttemptId) is not { Length: > 0 } postId) return NotThere();
        var isOthers = share.Id.Length > 0 && IsOthers(share);
        ModerationStatusResponse? answer;
        try { answer = await service.GetPostModerationStatus(postId); }
        catch (Exception error)
        {
            logger.Error($"Retrieving moderation status failed: {error.Message}");
            answer = null;
        }
        if (answer is null) return new(isOthers ? SharingState.AlreadySharedByAnotherAccount : SharingState.SharingFailed);
        if (answer.Data is not { Id: { } id } status)
        {
            if (answer.IsGone && share.Id.Length > 0 && userCreation.ShareData == share) Free(userCreation, share);
            else if (isOthers) return new(SharingState.AlreadySharedByAnotherAccount);
            return NotThere();
        }
        if (share.Id.Length == 0 && userCreation.ShareData == share) HasArrived(userCreation, id);
        return answer.State switch
        {
            ModerationState.ApprovalRejected => new(SharingState.ShareRejected, status.IsAppealed, status.RejectionReasons),
            ModerationState.WaitingOnApproval => new(SharingState.AwaitingApproval, status.IsAppealed),
            ModerationState.ApprovalAccepted => new(SharingState.ShareAccepted, status.IsAppealed),
            _ => new(IsOthers(share) ? SharingState.AlreadySharedByAnotherAccount : SharingState.Unshared, status.IsAppealed),
        };

        ModerationStatus NotThere() => new(IsTimedOut(share) ? SharingState.Unshared : SharingState.Uploading);
    }

    public void UpgradeAccount(UiScreenType returnScreen, Action? callback) => questions.Ask(() =>
    {
        if (!loginUtility.IsAuthenticated || sessionFacade.HasPhotoSharingConsentBeenGiven()) return null;
        loginUtility.NoteConsentOffer();
        return new(returnScreen, PopupIcon.PopupIconType.Heart,
            [new PopupHeaderData("MOSK_UI/Share with your friends"), new PopupBodyData("MOSK_UI/ask your parent")],
            PopupAnswers.Make(ButtonStyle.ButtonStyleType.Primary, "MOSK_UI/OK lets go",
                () => loginUtility.InitiateVpcFlowAsync(callback).Unawaited(), "MOSK_UI/No thanks"),
            default, isLineVisible: false, returnScreenParameters: null);
    });

    private SharingState StateOf(UserCreation userCreation)
    {
        var share = userCreation.ShareData;
        if (!loginUtility.IsAuthenticated) return SharingState.LoggedOut;
        if (!string.IsNullOrEmpty(share?.Id))
            return IsOthers(share) ? SharingState.AlreadySharedByAnotherAccount : SharingState.WaitingForBackend;
        if (!IsOwn(userCreation)) return SharingState.MadeByAnotherAccount;
        if (!sessionFacade.HasPhotoSharingConsentBeenGiven()) return SharingState.AccountUpgradeNeeded;
        return underWay.Contains(userCreation.GetUID()) || share is not null && !IsTimedOut(share)
            ? SharingState.Uploading
            : share is { AttemptId.Length: > 0 } ? SharingState.WaitingForBackend : SharingState.Unshared;
    }

    private string CurrentUser => profile.HasUserProfile ? profile.UserID : "";
    private bool IsOwn(UserCreation creation) => creation.BelongsTo(CurrentUser);
    private bool IsOthers(UserCreationShareData share) =>
        share.UserId.Length > 0 && profile.HasUserProfile && share.UserId != profile.UserID;

    /// <summary>Also true if the upload seems to begin later than now, because the clock was set back.</summary>
    private static bool IsTimedOut(UserCreationShareData share) =>
        (Clock.UtcNow - share.UploadBeginTime).TotalSeconds is < 0 or > UploadTimeout;

    /// <summary>
    /// Posts only disappear together with their account. What was made in it belongs to nobody any more, and can be shared again.
    /// </summary>
    private void Free(UserCreation creation, UserCreationShareData share)
    {
        if (IsOthers(share))
            foreach (var theirs in dataManager.GetUserCreations().Values) theirs.Release(share.UserId);
        Keep(creation, new());
    }

    /// <summary>Keeps the post's id with the user of the attempt.</summary>
    private void HasArrived(UserCreation creation, string postId)
    {
        var attempt = creation.ShareData!;
        Keep(creation, new(postId, attempt.UserId, attempt.Username,
            Clock.UtcNow.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture), attempt.UploadBeginTime));
        logger.Info("Shared post");
        AnalyticsEventBus.ShareUserCreationEvent.Publish(new(true, creation.Title, creation.CoinCount, creation.ChallengeId,
            dataManager.GetUserCreationCount(),
            gameModes.GetGameModeEventDataFromActiveHex(creation.GameModeActiveHex)?.AnalyticsString));
    }

    private SharedPostCreateRequestData CreatePost(UserCreation creation, UserGeneratedPhoto image, string id)
    {
        var title = string.IsNullOrEmpty(creation.Title) ? "MOSK_CREATIONS/Default Creation Title".Localize() : creation.Title;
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
        dataManager.SaveUserCreationDataStore();
    }
}
