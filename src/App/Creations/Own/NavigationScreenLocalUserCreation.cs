using App.AccountService;
using App.Creations.Overviews;
using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Own;

/// <summary>One of the child's own creations, which can be shared here, with its moderation state.</summary>
public sealed class NavigationScreenLocalUserCreation : NavigationScreenUserCreation
{
    private const double SecondsBetweenLooks = 5, SecondsBetweenRefreshes = 15;

    /// <summary>The menu's button beside the title, where a white one could not be seen on the card.</summary>
    private static readonly ButtonLook onWhite = new(ColorLibrary.PaleBlue, ColorLibrary.WhiteLip, ColorLibrary.Blue);

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenLocalUserCreation>();
    private GameModeEventDataCollection gameModes = null!;
    private GamePlayEventDataCollection playEvents = null!;
    private ILoginUtility login = null!;
    private OnlineHelpUtility onlineHelp = null!;
    private CreationRoom creations = null!;
    private CreationRemoval removal = null!;
    private OwnerQuestions questions = null!;
    private IImageService? images;
    private ISharingUtility? sharing;
    private ISocialContentService? service;
    private IScreenshotController? screenshots;
    private UserCreation? userCreation;

    /// <summary>Number of the latest status request. A running request with an older number stops.</summary>
    private int question;
    private bool hasRefreshed;
    private SharingState shownState;

    /// <summary>The card that is shared as a picture.</summary>
    [field: Designed] public SceneObject ContentObject { get; set; } = null!;
    [field: Designed] public CreationScorebarManager ScoreBar { get; set; } = null!;
    [field: Designed] public LocalUserCreationSharingView SharingView { get; set; } = null!;
    [field: Designed] public NavigationScreenLocalUserCreationEllipsisMenu EllipsisMenu { get; set; } = null!;

    /// <summary>Covers the photo if it was not approved.</summary>
    [field: Designed] public SceneObject RejectedNotification { get; set; } = null!;

    public void InjectDependencies(GameModeEventDataCollection gameModes, GamePlayEventDataCollection playEvents, ILoginUtility login,
        OnlineHelpUtility onlineHelp, CreationRoom creations, CreationRemoval removal, OwnerQuestions questions,
        IImageService? images = null, ISharingUtility? sharing = null, ISocialContentService? service = null,
        IScreenshotController? screenshots = null)
    {
        this.gameModes = gameModes;
        this.playEvents = playEvents;
        this.login = login;
        this.onlineHelp = onlineHelp;
        this.creations = creations;
        this.removal = removal;
        this.questions = questions;
        this.images = images;
        this.sharing = sharing;
        this.service = service;
        this.screenshots = screenshots;
    }

    /// <summary>Whether the community has the photo.</summary>
    private bool HasArrived => userCreation?.Stage == PhotoStage.Shared;

    public override void OnTransitionInStart() => EllipsisMenu.Prepare();

    public override void OnTransitionInEnd()
    {
        if (userCreation is null) Run(Ask(() => Leave(refreshContent: true))); // the creation was deleted after the way to it was recorded
        else if (sharing?.GetSharingState(userCreation) == SharingState.AccountUpgradeNeeded && login.MayOfferConsent) AskForUpgrade();
    }

    public override void OnCleanUp()
    {
        base.OnCleanUp();
        question++;
        userCreation = null;
    }

    protected override void Open(MoskInspirationContentData shown)
    {
        (userCreation, hasRefreshed) = (creations.GetUserCreation(shown.GetUID()), false);
        logger.Info($"Post ID: {shown.VessaroPostId}\nUser ID: {shown.VessaroUser?.UserId}\nChallenge ID: {shown.VessaroChallengeId}, "
            + $"Begin Upload time: {userCreation?.ShareData?.UploadBeginTime}, "
            + $"Uploaded time: {userCreation?.ShareData?.UploadFinishedTime}");
        // a level that was not saved with a title
        if (TitleLabel.Text.Length == 0) TitleLabel.Text = "MOSK_CREATIONS/Default Creation Title".Localize();
        ShowImage(images?.FetchCreationSprite(shown.InspirationUrl, thumbnail: false));
        // Without a photo the card begins with the title, and the menu stands beside that.
        ShowPhoto(ContentImage.Object.Active);
        var corner = EllipsisMenu.Menu.Corner;
        var above = ScreenBuilding.Edge + CreationCard.Inset + (PhotoButton.Object.Active ? CreationCard.Space : 0);
        corner.Position2 = corner.Position2 with { Y = -above };
        EllipsisMenu.Menu.ButtonEllipsis.Look = PhotoButton.Object.Active ? ButtonLook.Plain : onWhite;
        Loader.Active = false;
        ScoreBar.Object.Active = userCreation?.GetLevelPlayGameEventCollection() is { } record
            && ScoreBar.Setup(record, new(UiScreenType.Community, PlayPortalType: userCreation.PlayPortalType), gameModes, playEvents);
        UpdateSharingState().Unawaited();
    }

    protected override void Created()
    {
        base.Created();
        SharingView.ShareButton.OnClick(PressSharing).WithTimeLimit(1);
        EllipsisMenu.SetActions(OpenAppealPopup, OpenCustomerServicePopup, DeleteContentSubmission);
    }

    protected override void Enabled()
    {
        login.OnAuthenticationChanged += OnAuthenticationChanged;
        if (sharing is not null) sharing.OnCreationShared += OnCreationShared;
    }

    protected override void Disabled()
    {
        login.OnAuthenticationChanged -= OnAuthenticationChanged;
        if (sharing is not null) sharing.OnCreationShared -= OnCreationShared;
    }

    /// <summary>Without a photo, the title leaves room for the menu's button.</summary>
    private void ShowPhoto(bool isShown)
    {
        PhotoButton.Object.Active = isShown;
        var room = isShown ? 0 : ScreenBuilding.CornerButton + 2 * CreationCard.Space;
        TitleLabel.Rect.Fill(room, 0, room, 0);
    }

    private void OnAuthenticationChanged(bool isAuthenticated) => UpdateSharingState().Unawaited();

    private void OnCreationShared(UserCreation shared, SharingState state)
    {
        if (shared == userCreation) UpdateSharingState().Unawaited();
    }

    /// <summary>Shows the sharing state, and keeps polling while it can change by itself.</summary>
    private async Task UpdateSharingState()
    {
        var asked = ++question;
        for (var isFirst = true; sharing is not null && userCreation is not null; isFirst = false)
        {
            ModerationStatus status = new(sharing.GetSharingState(userCreation));
            if (status.State is not (SharingState.WaitingForBackend or SharingState.AlreadySharedByAnotherAccount)) Show(status);
            else
            {
                if (isFirst) Show(status);
                status = await sharing.GetModerationStatus(userCreation);
                if (asked != question) return;
                Show(status);
            }
            if (status.State == SharingState.AccountUpgradeNeeded)
            {
                // A grown-up may have given consent in the meantime, or may still give it after being asked.
                if (hasRefreshed)
                {
                    if (login.PhotoConsent != Consent.Asked) return;
                    await Frames.Delay(SecondsBetweenRefreshes);
                    if (asked != question) return;
                }
                hasRefreshed = true;
                await login.RefreshLoginSession();
                if (asked != question) return;
                continue;
            }
            if (status.State == SharingState.Unshared && !hasRefreshed)
            {
                hasRefreshed = true;
                if (await sharing.CheckPermission() || asked != question) return;
                continue;
            }
            if (status.State is not (SharingState.AwaitingApproval or SharingState.Uploading or SharingState.SharingFailed)) return;
            await Frames.Delay(SecondsBetweenLooks);
            if (asked != question) return;
        }
    }

    private void Show(ModerationStatus status)
    {
        // Nothing is to be sent again if the service only does not tell what has become of the photo.
        if (status.State == SharingState.SharingFailed && HasArrived) status = new(SharingState.WaitingForBackend);
        shownState = status.State;
        SharingView.Show(status);
        EllipsisMenu.Show(status);
        RejectedNotification.Active = status.State == SharingState.ShareRejected;
        if (status.State == SharingState.ShareAccepted) UpdateLikeCount(Opening).Unawaited();
    }

    private async Task UpdateLikeCount(int opening)
    {
        if (service is null || userCreation?.ShareData is not { Id: { Length: > 0 } post }) return;
        if (await service.GetReactionsCount(post) is { } answer && IsStill(opening)) SharingView.ShowLikes(answer.ReactionsCount);
    }

    private void PressSharing()
    {
        if (userCreation is null || sharing is null) return;
        switch (sharing.GetSharingState(userCreation))
        {
            case SharingState.LoggedOut: login.AttemptLogin().Unawaited(); break;
            case SharingState.AccountUpgradeNeeded: AskForUpgrade(); break;
            case SharingState.Unshared or SharingState.SharingFailed: Share(userCreation); break;
            // the creation is shared, only the service's answer was missing
            case SharingState.WaitingForBackend: UpdateSharingState().Unawaited(); break;
            case var state: logger.Error($"Cannot share User Creation. SharingState: {state}"); break;
        }
    }

    private void Share(UserCreation creation)
    {
        if (screenshots is null) return;
        // The shared picture has the same shape with and without a photo.
        var hasPhoto = PhotoButton.Object.Active;
        ShowPhoto(true);
        ContentObject.Rect.LayoutNow();
        var picture = screenshots.CreateScreenshot(ContentObject);
        ShowPhoto(hasPhoto);
        sharing!.TryShare(creation, picture).Unawaited();
        UpdateSharingState().Unawaited();
    }

    private void AskForUpgrade()
    {
        var opening = Opening;
        sharing!.UpgradeAccount(UiScreenType.LocalUserCreationContent, () =>
        {
            if (IsStill(opening)) UpdateSharingState().Unawaited();
        });
    }

    private void OpenAppealPopup() => OpenPopup(PopupIcon.PopupIconType.Exclamation, "MOSK_UI/Do you want to appeal",
        "MOSK_UI/Your creation was not approved Do you want to appeal the decision",
        PopupAnswers.Make(ButtonStyle.ButtonStyleType.Primary, "MOSK_UI/Appeal", () => Appeal().Unawaited()));

    private void OpenCustomerServicePopup() => OpenPopup(PopupIcon.PopupIconType.Exclamation, "MOSK_UI/Customer Service",
        "MOSK_UI/Your creation was not approved For more information visit Customer Service",
        PopupAnswers.Make(ButtonStyle.ButtonStyleType.Primary, "MOSK_UI/Customer Service",
            () => onlineHelp.OpenUrlWithParentalGate(HelpUrlIdentifier.customerservice_link), icon: ButtonIcon.ButtonIconType.Link));

    private void DeleteContentSubmission() => questions.Ask(() =>
    {
        if (userCreation is null) return null;
        var uid = userCreation.GetUID();
        var isShared = userCreation.Stage is PhotoStage.Sent or PhotoStage.Shared
            && shownState is not (SharingState.ShareRejected or SharingState.AccountUpgradeNeeded or SharingState.Unshared);
        return Popup(PopupIcon.PopupIconType.Delete,
            [
                new PopupHeaderData("MOSK_CREATIONS/Delete Title"),
                new PopupFreeTextBodyData(removal.TellMaker(uid)),
                new PopupBodyData(isShared ? "MOSK_CREATIONS/Delete Shared" : null),
            ], removal.Answers(uid, LeaveDeleted));
    });

    private void OpenPopup(PopupIcon.PopupIconType icon, string header, string body, ButtonData[] buttons) =>
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            Popup(icon, [new PopupHeaderData(header), new PopupBodyData(body)], buttons));

    private static ScreenParameterPopup Popup(PopupIcon.PopupIconType icon, IPopupContentData[] content, ButtonData[] buttons) =>
        new(UiScreenType.LocalUserCreationContent, icon, content, buttons);

    private async Task Appeal()
    {
        if (service is null || sharing is null || userCreation is not { ShareData: { } share } creation) return;
        if (await service.AppealPost(share.Id) is not null) logger.Info($"Post {share.Id} was appealed.");
        else
        {
            logger.Error($"Appeal for post {share.Id} was failed.");
            // Only its answer may have been lost, or a grown-up may have approved the photo meanwhile.
            if (await sharing.GetModerationStatus(creation) is { State: SharingState.SharingFailed }
                or { State: SharingState.ShareRejected, IsAppealed: false })
            {
                if (login.IsAuthenticated) NavigationEventBus.OnAnswerMissing.Publish();
                return;
            }
        }
        if (userCreation == creation) await UpdateSharingState();
    }

    private void LeaveDeleted()
    {
        userCreation = null;
        if (NavigationController.CurrentScreenType != ScreenType) return; // a link may have led away meanwhile
        if (ReturnScreen is UiScreenType.WeeklyChallenge or UiScreenType.Community)
        {
            Leave(refreshContent: true);
            return;
        }
        var parameters = new ScreenParameterContentOverview(refreshContent: true);
        NavigationController.ActivateViewBehind(UiScreenType.LocalUserCreationOverview, parameters);
        NavigationController.RequestChangeScreen(UiScreenType.LocalUserCreationOverview, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.None, parameters);
    }
}
