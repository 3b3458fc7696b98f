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
}

public sealed class SharingUtility(
    IDataManager dataManager, ILoginUtility loginUtility, GameModeEventDataCollection gameModes, INavigationController navigationController,
    ISessionFacade sessionFacade,
    IProfileServiceFacade profile, IConnectionTestUtility connection, ISocialContentService service) : ISharingUtility
{
    private const double UploadTimeout = 15;

    private readonly IMoskLogger logger = new MoskLogger<SharingUtility>();

    /// <summary>The numbers of the creations that are being sent now.</summary>
    private readonly HashSet<int> underWay = [];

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
        var begun = Clock.UtcNow;
        // The post belongs to the user who is signed in now, even if they sign out before it is sent.
        var (userId, userName) = profile.HasUserProfile ? (profile.UserID, profile.DisplayName) : ("", "");
        Keep(userCreation, new(begun));
        SharedPostResponse? answer = null;
        try
        {
            if (await connection.CheckConnectionWithNotification())
            {
                var hasConsented = sessionFacade.HasPhotoSharingConsentBeenGiven();
                logger.Info($"Can share: {hasConsented}. Logged in: {loginUtility.IsAuthenticated}. Has consented: {hasConsented}. "
                    + "Is unshared: True.");
                if (hasConsented && await service.HasPostPermission())
                {
                    logger.Info("Sharing post...");
                    answer = await service.SharePost(CreatePost(userCreation, image));
                }
                else logger.Warning("User cannot share Creation");
            }
        }
        catch (Exception error) { logger.Error($"Sharing post failed: {error.Message}"); }
        if (answer is not { IsSuccessful: true })
        {
            logger.Error("Sharing post failed");
            Keep(userCreation, new());
            OnCreationShared?.Invoke(userCreation, SharingState.SharingFailed);
            return;
        }
        Keep(userCreation, new(answer.Data!.Id!, userId, userName,
            Clock.UtcNow.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture), begun));
        logger.Info("Shared post");
        AnalyticsEventBus.ShareUserCreationEvent.Publish(new(true, userCreation.Title, userCreation.CoinCount, userCreation.ChallengeId,
            dataManager.GetUserCreationCount(),
            gameModes.GetGameModeEventDataFromActiveHex(userCreation.GameModeActiveHex)?.AnalyticsString));
        OnCreationShared?.Invoke(userCreation, (await GetModerationStatus(userCreation)).State);
    }

    public async Task<ModerationStatus> GetModerationStatus(UserCreation userCreation)
    {
        if (userCreation.ShareData is not { } share) return new(SharingState.Unshared);
        ModerationStatusResponse? answer;
        try { answer = await service.GetPostModerationStatus(share.Id); }
        catch (Exception error)
        {
            logger.Error($"Retrieving moderation status failed: {error.Message}");
            answer = null;
        }
        if (answer is null) return new(SharingState.SharingFailed);
        if (answer.Data is not { Id: not null } status) return new(IsTimedOut(share) ? SharingState.Unshared : SharingState.Uploading);
        return answer.State switch
        {
            ModerationState.ApprovalRejected => new(SharingState.ShareRejected, status.IsAppealed, status.RejectionReasons),
            ModerationState.WaitingOnApproval => new(SharingState.AwaitingApproval, status.IsAppealed),
            ModerationState.ApprovalAccepted => new(SharingState.ShareAccepted, status.IsAppealed),
            _ => new(SharingState.Unshared, status.IsAppealed),
        };
    }

    public void UpgradeAccount(UiScreenType returnScreen, Action? callback) =>
        navigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(returnScreen, PopupIcon.PopupIconType.Heart,
                [new PopupHeaderData("MOSK_UI/Share with your friends"), new PopupBodyData("MOSK_UI/ask your parent")],
                [
                    new()
                    {
                        TextTerm = "MOSK_UI/OK lets go",
                        Action = () => loginUtility.InitiateVpcFlowAsync(callback).Unawaited(),
                        ShouldExecuteBackAction = true,
                        StyleType = ButtonStyle.ButtonStyleType.Primary,
                    },
                    new()
                    {
                        TextTerm = "MOSK_UI/No thanks",
                        ShouldExecuteBackAction = true,
                        StyleType = ButtonStyle.ButtonStyleType.Secondary,
                    },
                ], default, isLineVisible: false, returnScreenParameters: null), usePreviousParameters: true, deactivateOriginScreen: false,
            notificationToShowOnOpen: null);

    private SharingState StateOf(UserCreation userCreation)
    {
        var share = userCreation.ShareData;
        if (!loginUtility.IsAuthenticated) return SharingState.LoggedOut;
        if (!string.IsNullOrEmpty(share?.Id))
            return share.UserId.Length > 0 && profile.HasUserProfile && share.UserId != profile.UserID
                ? SharingState.AlreadySharedByAnotherAccount
                : SharingState.WaitingForBackend;
        if (!IsOwn(userCreation)) return SharingState.MadeByAnotherAccount;
        if (!sessionFacade.HasPhotoSharingConsentBeenGiven()) return SharingState.AccountUpgradeNeeded;
        return underWay.Contains(userCreation.GetUID()) || share is not null && !IsTimedOut(share)
            ? SharingState.Uploading
            : SharingState.Unshared;
    }

    private bool IsOwn(UserCreation creation) => creation.BelongsTo(profile.HasUserProfile ? profile.UserID : "");

    private static bool IsTimedOut(UserCreationShareData share) => (Clock.UtcNow - share.UploadBeginTime).TotalSeconds > UploadTimeout;

    private SharedPostCreateRequestData CreatePost(UserCreation creation, UserGeneratedPhoto image)
    {
        var title = string.IsNullOrEmpty(creation.Title) ? "MOSK_CREATIONS/Default Creation Title".Localize() : creation.Title;
        var type = creation.GameModeActiveHex != 0
            ? gameModes.GetGameModeEventDataFromActiveHex(creation.GameModeActiveHex)?.AnalyticsString ?? "generic"
            : creation.GetGameEventsCoinCount() < 1 ? "generic" : "levelplay";
        var (photo, coins) = (Convert.ToBase64String(image.Bytes), creation.CoinCount);
        return string.IsNullOrEmpty(creation.ChallengeId)
            ? new SharedPostCreateRequestData { Title = title, CoinScore = coins, ImageFile = photo, PostType = type }
            : new WeeklyChallengePostCreateRequestData
            {
                Title = title,
                CoinScore = coins,
                ImageFile = photo,
                PostType = type,
                ChallengeId = creation.ChallengeId,
            };
    }

    private void Keep(UserCreation creation, UserCreationShareData share)
    {
        creation.ShareData = share;
        dataManager.SaveUserCreationDataStore();
    }
}
