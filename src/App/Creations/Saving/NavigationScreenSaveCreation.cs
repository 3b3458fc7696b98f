using System.Globalization;
using App.AccountService;
using App.Audio;
using App.Counts;
using App.Creations.Overviews;
using App.Creations.Own;
using App.Creations.ScoreBar;
using App.Creations.Sharing;
using App.Data.UserCreations;
using App.Play;
using App.Play.Recap;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Saving;

/// <summary>
/// A played level as a card with its photo, title and coins. Here the child saves it, and may share it. The card is also saved whenever the
/// child leaves for another screen.
/// </summary>
public sealed class NavigationScreenSaveCreation : NavigationScreenGeneric<ScreenParameterSaveCreation>
{
    private const float SecondsBetweenSaves = 3;
    private static readonly PlayLoopContext nothing = new(UiScreenType.FieldUi);

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenSaveCreation>();
    private GameModeEventDataCollection gameModes = null!;
    private GamePlayEventDataCollection playEvents = null!;
    private IPlayLauncher launcher = null!;
    private CreationRoom creations = null!;
    private CreationRemoval removal = null!;
    private OwnerQuestions questions = null!;
    private IPermissionsBridgeFacade? permissions;
    private IDialogViewBridgeFacade? dialogs;
    private ISharingUtility? sharing;
    private IScreenshotController? screenshots;
    private ScreenParameterSaveCreation? latestParameters;
    private PlayLoopContext playLoopContext = nothing;
    private UserCreation? userCreation;
    private Texture? photoTexture;
    private ButtonClickRateLimiter buttonClickRateLimiter = null!;
    private IDisposable? levelBegins;
    private bool isEditable, isSaved;
    private int coinCount, creationCount;

    [field: Designed] public SceneObject RaceBackground { get; set; } = null!;

    /// <summary>The card that is shared as a picture.</summary>
    [field: Designed] public SceneObject ContentObject { get; set; } = null!;
    [field: Designed] public SaveCreationHeaderView Header { get; set; } = null!;
    [field: Designed] public TexturePicture Photo { get; set; } = null!;

    /// <summary>Invites the child to take a photo while there is none.</summary>
    [field: Designed] public SceneObject Placeholder { get; set; } = null!;
    [field: Designed] public CreationScorebarManager ScoreBar { get; set; } = null!;
    [field: Designed] public SaveCreationSharingView SharingView { get; set; } = null!;
    [field: Designed] public Button ButtonSave { get; set; } = null!;
    [field: Designed] public Button ButtonCamera { get; set; } = null!;
    [field: Designed] public Button ButtonFullscreen { get; set; } = null!;

    /// <summary>The creation may have been deleted.</summary>
    public override bool CanComeBack =>
        latestParameters is { PlayLoopContext.CreationUid: var uid } && creations.GetUserCreation(uid) is not null;

    public void InjectDependencies(GameModeEventDataCollection gameModes, GamePlayEventDataCollection playEvents, IPlayLauncher launcher,
        CreationRoom creations, CreationRemoval removal, OwnerQuestions questions,
        IPermissionsBridgeFacade? permissions = null, IDialogViewBridgeFacade? dialogs = null, ISharingUtility? sharing = null,
        IScreenshotController? screenshots = null)
    {
        this.gameModes = gameModes;
        this.playEvents = playEvents;
        this.launcher = launcher;
        this.creations = creations;
        this.removal = removal;
        this.questions = questions;
        this.permissions = permissions;
        this.dialogs = dialogs;
        this.sharing = sharing;
        this.screenshots = screenshots;
    }

    public override void PrepareAudio()
    {
        if (playLoopContext.PostGameLoopTargetScreen is UiScreenType.Community or UiScreenType.LocalUserCreationOverview)
        {
            base.PrepareAudio();
            return;
        }
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override string GetNavigationAnalyticsEvent()
    {
        var mode = isEditable ? "edit" : "view";
        if (playLoopContext.CreationType == CreationType.WeeklyChallenge) return "inspiration_creation_" + mode;
        return isEditable && playLoopContext.RecapOrigin == RecapOrigin.LevelPlay ? "levelplay_creation_edit" : "creation_" + mode;
    }

    /// <summary>
    /// Allows new levels only if this screen was not opened by a level: the figure's next level would be taken for a part of that one.
    /// </summary>
    public override void OnTransitionInStart()
    {
        if (playLoopContext.RecapOrigin != RecapOrigin.LevelPlay)
            launcher.Activate(isEditable
                ? playLoopContext with { IsPlayFromCreation = true, IsRace = false }
                : new(UiScreenType.Community));
    }

    /// <summary>Keeps a title that is being typed, also if a link opens another screen.</summary>
    public override void OnTransitionOutStart()
    {
        StoreTitle();
        if (playLoopContext.RecapOrigin != RecapOrigin.LevelPlay) launcher.Deactivate();
    }

    /// <summary>Asks whether to keep an edited creation. Whoever only closes the question stays here.</summary>
    public override void Return()
    {
        if (!isEditable || userCreation is null)
        {
            Leave(isNewCreation: false);
            return;
        }
        StoreTitle();
        var asked = playLoopContext;
        questions.Ask(() => new(UiScreenType.SaveCreation, PopupIcon.PopupIconType.Delete,
            [
                new PopupHeaderData("MOSK_CREATIONS/Unsaved Title"),
                removal.TellMaker(asked.CreationUid) is { } maker
                    ? new PopupFreeTextBodyData(maker)
                    : new PopupBodyData("MOSK_CREATIONS/Unsaved Body"),
            ], removal.Answers(asked.CreationUid, () => LeaveDeleted(asked), () => KeepAndLeave(asked.CreationUid)),
            returnScreenParameters: latestParameters));
    }

    public override void OnCleanUp()
    {
        (playLoopContext, userCreation, coinCount) = (nothing, null, 0);
        Header.CreationTitleInput.SetSilently("");
        ForgetPhoto();
    }

    /// <summary>Enlarges the photo, or opens the camera if there is none.</summary>
    public void Enlarge()
    {
        if (photoTexture is null)
        {
            AskForCamera();
            return;
        }
        StoreTitle();
        NavigationController.RequestChangeScreen(UiScreenType.MyCreationPhotoFullScreen, TransitionConfigType.None,
            TransitionConfigType.FullScreenPhotoIn,
            new ScreenParameterCreationPhotoFullscreen
            {
                Texture = photoTexture,
                PlayLoopContext = playLoopContext,
                IsEditable = isEditable,
                ReturnScreenType = UiScreenType.SaveCreation,
            });
    }

    protected override void SetSpecificParameters(ScreenParameterSaveCreation? parameters)
    {
        if (parameters is null) return;
        latestParameters = parameters;
        // The photo of the same creation may still be in use on another screen.
        if (playLoopContext.CreationUid != parameters.PlayLoopContext.CreationUid) ForgetPhoto();
        (playLoopContext, isEditable) = (parameters.PlayLoopContext, parameters.IsEditable);
        userCreation = creations.GetUserCreation(playLoopContext.CreationUid);
        RaceBackground.Active = playLoopContext.IsRace;
        ButtonSave.Object.Active = isEditable;
        if (userCreation is not null) Fill(userCreation);
        ButtonFullscreen.Object.Active = photoTexture is not null;
        ButtonCamera.Object.Active = isEditable && photoTexture is not null; // without a photo, the whole picture area opens the camera
        SharingView.Show(userCreation, photoTexture is not null, isEditable);
    }

    protected override void Created()
    {
        buttonClickRateLimiter = new(ButtonSave, SecondsBetweenSaves);
        ButtonSave.Clicked += SaveAndLeave;
        ButtonCamera.Clicked += AskForCamera;
        ButtonFullscreen.Clicked += Enlarge;
        Header.CreationTitleInput.Deselected += KeepTitle;
    }

    protected override void Enabled() => levelBegins = FeedbackEventBus.OnBeginLevelPlay.Subscribe(Save);
    protected override void Disabled() => levelBegins?.Dispose();

    private static string Key(int uid) => uid.ToString(CultureInfo.InvariantCulture);

    private void Fill(UserCreation creation)
    {
        creationCount = creations.GetUserCreations().Count;
        Header.UpdateHeaderAppearance(creation.GameModeActiveHex);
        var record = creation.GetLevelPlayGameEventCollection();
        coinCount = record.TotalCoins;
        ScoreBar.Object.Active = ScoreBar.Setup(record, playLoopContext, gameModes, playEvents);
        var proposal = playLoopContext.CreationType == CreationType.WeeklyChallenge ? playLoopContext.ChallengeData?.Title : null;
        if (string.IsNullOrEmpty(proposal)) proposal = DefaultTitle;
        Header.CreationTitleInput.Proposal = proposal;
        Header.Show(string.IsNullOrEmpty(creation.Title) ? proposal : creation.Title, isEditable);
        creation.ChallengeId = playLoopContext.ChallengeData?.Id ?? creation.ChallengeId ?? "";
        LoadPhoto(creation);
        if (photoTexture is not null) Photo.Object.Get<KeepAspect>()!.Ratio = (float)photoTexture.Width / photoTexture.Height;
        (Photo.Texture, Photo.Object.Active, Placeholder.Active) = (photoTexture, photoTexture is not null, photoTexture is null);
    }

    private static string DefaultTitle => "MOSK_CREATIONS/Default Creation Title".Localize();

    private void LoadPhoto(UserCreation creation)
    {
        if (creations.FindPhoto(Key(creation.GetUID())) is { } photo && (photoTexture ??= new(4, 4)).Load(photo.Bytes))
            return;
        ForgetPhoto();
    }

    private void ForgetPhoto()
    {
        Photo.Texture = null;
        photoTexture?.Dispose();
        photoTexture = null;
    }

    private void StoreTitle()
    {
        if (userCreation is null || !isEditable) return;
        var title = Header.CreationTitleInput;
        title.Deselect();
        if (string.IsNullOrWhiteSpace(title.Text)) title.Text = DefaultTitle;
        KeepTitle(title.Text);
    }

    /// <summary>Writes a title as soon as it is typed: the program may end before the child saves.</summary>
    private void KeepTitle(string title)
    {
        if (userCreation is null || !isEditable || string.IsNullOrWhiteSpace(title)) return;
        if (title == DefaultTitle) title = ""; // each language has its own
        if (title == (userCreation.Title ?? "") || creations.GetUserCreation(userCreation.GetUID()) is not { } kept) return;
        kept.Title = title;
        creations.Save();
    }

    private void AskForCamera()
    {
        if (!isEditable || userCreation is null) return;
        if (permissions is null) OpenCamera();
        else permissions.CheckCameraPermissions(OpenCamera, () => dialogs?.ShowCameraPermissionFailDialog());
    }

    private void OpenCamera()
    {
        StoreTitle();
        NavigationController.RequestChangeScreen(UiScreenType.TakePhoto, TransitionConfigType.None, TransitionConfigType.TakePhotoIn,
            new ScreenParameterTakePhoto { PlayLoopContext = playLoopContext, ReturnScreen = UiScreenType.LocalUserCreationOverview });
    }

    private void SaveAndLeave()
    {
        if (!buttonClickRateLimiter.RegisterClick()) return;
        Save();
        // Shares only after a tap by the child, not if a figure has started a level.
        if (userCreation is not null && isEditable && SharingView.IsSharingWished && sharing is not null && screenshots is not null)
            sharing.TryShare(userCreation, screenshots.CreateScreenshot(ContentObject)).Unawaited();
        Leave(isNewCreation: true);
    }

    private void KeepAndLeave(int uid)
    {
        if (NavigationController.CurrentScreenType != ScreenType || userCreation?.GetUID() != uid) return; // a link may have led away
        Save();
        Leave(isNewCreation: true);
    }

    /// <summary>Also called if a figure starts a level here, which opens another screen.</summary>
    private void Save()
    {
        if (userCreation is null || !isEditable) return;
        AnalyticsEventBus.SaveUserCreationEvent.Publish(new(photoTexture is not null, Header.CreationTitleInput.Text, coinCount,
            playLoopContext.ChallengeData?.Id ?? "null", creationCount,
            gameModes.GetGameModeEventDataFromActiveHex(playLoopContext.GameModeActiveHex)?.AnalyticsString));
        StoreTitle();
        isSaved = creations.Save();
        NavigationEventBus.OnCreationCreated.Publish(Key(userCreation.GetUID()));
    }

    private void Leave(bool isNewCreation)
    {
        playLoopContext.OnComplete?.Invoke();
        var target = playLoopContext.PostGameLoopTargetScreen;
        var isKept = isNewCreation && playLoopContext.CreationType == CreationType.Regular;
        var back = BackTo(playLoopContext);
        if (!isKept && target is not (UiScreenType.TrainingGroup or UiScreenType.LocalUserCreationOverview))
            logger.Info($"Missing unique transition for {target}");
        if (isKept || target == UiScreenType.TrainingGroup) NavigationController.ActivateViewBehind(target, back);
        NavigationController.RequestChangeScreen(target, TransitionConfigType.SlideOutToBottom,
            isKept ? TransitionConfigType.None : target switch
            {
                UiScreenType.LocalUserCreationOverview => TransitionConfigType.SlideInFromBottom,
                UiScreenType.TrainingGroup => TransitionConfigType.Stay,
                _ => TransitionConfigType.None,
            },
            back,
            notificationToShowOnOpen: isKept && isSaved && playLoopContext.RecapOrigin == RecapOrigin.LevelPlay
                ? NotificationIdentifier.CreationHasBeenSaved
                : null);
    }

    /// <summary>A page with creations must be refreshed, as one was added or removed.</summary>
    private static ScreenParameter? BackTo(PlayLoopContext context) => context.BackParams ?? (context.PostGameLoopTargetScreen
        is UiScreenType.Community or UiScreenType.LocalUserCreationOverview or UiScreenType.WeeklyChallenge
        ? new ScreenParameterContentOverview(refreshContent: true)
        : null);

    private void LeaveDeleted(PlayLoopContext deleted)
    {
        userCreation = null; // prevents saving from here on
        if (NavigationController.CurrentScreenType != ScreenType) return; // a link may have led away meanwhile
        var target = deleted.PostGameLoopTargetScreen;
        if (target == UiScreenType.SaveCreation)
        {
            NavigationController.GoToMainScreen();
            return;
        }
        NavigationController.ActivateViewBehind(target, BackTo(deleted));
        NavigationController.RequestChangeScreen(target, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, BackTo(deleted),
            deactivateOriginScreen: true);
    }
}
