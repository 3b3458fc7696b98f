using System.Collections;
using System.Globalization;
using App.AccountService;
using App.Configuration;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Figures.Connecting;
using App.Figures.Updating.Screens;
using App.Play;
using App.Toys;
using App.UI;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using App.Videos;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using Foundation.Versions;
using ServiceSdk.Localization;
using ServiceSdk.Windows;

namespace App.Settings;

/// <summary>Settings for grown-ups: policies, consent, videos, the figures' software, the account, and resetting the progress.</summary>
public sealed class NavigationScreenForGrownUps : NavigationScreenBase
{
    private const double SecondsUntilResetIsTold = 1;
    private const float HelpLimit = 3;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenForGrownUps>();
    private readonly Dictionary<string, DeviceGrownUpsCardView> deviceViews = [];
    private CreationRoom creations = null!;
    private ProgressFiles files = null!;
    private BuildConfiguration buildConfiguration = null!;
    private IConnectionStateManager connectionStateManager = null!;
    private IDownloadManagementSystem downloadManagementSystem = null!;
    private IFigureModelManager figureModelManager = null!;
    private IGameModel gameModel = null!;
    private ILoginUtility idService = null!;
    private IUIManagerFacade uiManagerFacade = null!;
    private OnlineHelpUtility onlineHelp = null!;
    private OwnerQuestions questions = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private bool hasCommunity, isResetting;
    private Policy? shownPolicy;
    private bool isPolicyOpen;
    private Tween? policyFade;

    /// <summary>Ends when the grown-up leaves this screen, however that happens: the app may be a child's from then on.</summary>
    private CancellationTokenSource visit = new();

    [field: Designed] public Button BackButton { get; set; } = null!;
    [field: Designed] public Label AppVersionLabel { get; set; } = null!;

    /// <summary>Contains the cards; those of figures are above the others.</summary>
    [field: Designed] public SceneObject ContentListRectTransform { get; set; } = null!;
    [field: Designed] public Toggle ExperienceDataToggle { get; set; } = null!;
    [field: Designed] public Button ResetProgressButton { get; set; } = null!;
    [field: Designed] public Button RemoveVideosButton { get; set; } = null!;
    [field: Designed] public Label VideosInformationText { get; set; } = null!;
    [field: Designed] public Button OpenAccountButton { get; set; } = null!;
    [field: Designed] public Button BlockedAccountsButton { get; set; } = null!;

    /// <summary>Leads to the page on which a grown-up decides which photos others see.</summary>
    [field: Designed] public Button SharedPhotosButton { get; set; } = null!;
    [field: Designed] public Button HelpButton { get; set; } = null!;
    [field: Designed] public Button IcpButton { get; set; } = null!;
    [field: Designed] public Button RevokeConsentButton { get; set; } = null!;

    /// <summary>In the order of <see cref="Policies"/>.</summary>
    [field: Designed] public List<Button> PolicyButtons { get; set; } = [];
    [field: Designed] public UiGroup DetailView { get; set; } = null!;
    [field: Designed] public Localize DetailTitle { get; set; } = null!;
    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public PolicyDetailElement PolicyDetailElement { get; set; } = null!;

    internal static IReadOnlyList<Policy> Policies { get; } =
    [
        new("MOSK_SETTINGS/Terms of use", new BodyKeySimple("MOSK_SETTINGS/Terms of use text")),
        new("MOSK_SETTINGS/Cookie policy", new BodyKeysWithDescription(
            new("MOSK_SETTINGS/Necessary data", "MOSK_SETTINGS/Necessary data text"),
            new("MOSK_SETTINGS/Anonymous numbers", "MOSK_SETTINGS/Anonymous numbers text"))),
        new("MOSK_SETTINGS/Your privacy", new BodyKeySimple("PrivacyPolicy/Body")),
        new("MOSK_SETTINGS/Sharing guidelines", new BodyKeySimple("MOSK_SETTINGS/Sharing guidelines text")),
    ];

    public void InjectDependencies(CreationRoom creations, ProgressFiles files, BuildConfiguration buildConfiguration,
        IConnectionStateManager connectionStateManager, IDownloadManagementSystem downloadManagementSystem,
        IFigureModelManager figureModelManager, IGameModel gameModel, ILoginUtility idService, IUIManagerFacade uiManagerFacade,
        OnlineHelpUtility onlineHelp, OwnerQuestions questions, UserOnboardingManager userOnboardingManager,
        IBlockedUsers? socialContentController)
    {
        hasCommunity = socialContentController is not null;
        (this.creations, this.files) = (creations, files);
        this.buildConfiguration = buildConfiguration;
        this.connectionStateManager = connectionStateManager;
        this.downloadManagementSystem = downloadManagementSystem;
        this.figureModelManager = figureModelManager;
        this.gameModel = gameModel;
        this.idService = idService;
        this.uiManagerFacade = uiManagerFacade;
        this.onlineHelp = onlineHelp;
        this.questions = questions;
        this.userOnboardingManager = userOnboardingManager;
    }

    /// <summary>Only from its parts: whoever is led away by a link may come back as a child.</summary>
    public override bool CanComeBack => false;

    public override void OnTransitionInStart()
    {
        var version = VersionUtil.Load();
        AppVersionLabel.Text = string.Create(CultureInfo.InvariantCulture,
            $"{version} {"MOSK_SETTINGS/Build".Localize()}: {VersionUtil.GetBundleIdentifierCode(version)}");
        UpdateExperienceToggle();
    }

    /// <summary>Closes an open policy first.</summary>
    public override void Return()
    {
        if (isPolicyOpen) FadePolicy(0, MotionStyle.PopOut);
        else Return(TransitionConfigType.Default, TransitionConfigType.None);
    }

    protected override void Created()
    {
        Own(NavigationEventBus.OnScreenChanging.Subscribe(OnScreenChanging));
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        BackButton.Clicked += Return;
        ExperienceDataToggle.Changed += OnExperienceToggleValueChanged;
        ResetProgressButton.Clicked += OnResetProgress;
        RemoveVideosButton.Clicked += RemoveVideos;
        OpenAccountButton.Clicked += () => idService.AttemptEditProfile(visit.Token);
        BlockedAccountsButton.Clicked += () => NavigationController.RequestChangeScreen(UiScreenType.BlockedAccounts);
        RevokeConsentButton.Clicked += RevokeConsent;
        LeadOut(SharedPhotosButton, HelpUrlIdentifier.photos_link);
        LeadOut(HelpButton, HelpUrlIdentifier.faq_link);
        LeadOut(IcpButton, HelpUrlIdentifier.icp_link);
        for (var i = 0; i < PolicyButtons.Count; i++)
        {
            var policy = Policies[i];
            PolicyButtons[i].Clicked += () => ShowPolicyDetails(policy);
        }
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    protected override void Enabled()
    {
        policyFade?.Kill();
        (isPolicyOpen, DetailView.Object.Active, DetailView.Opacity) = (false, false, 0);
        SetupRemoveVideoOption();
        var isChinese = buildConfiguration.IsChineseAppStore();
        (RevokeConsentButton.Object.Active, IcpButton.Object.Active, HelpButton.Object.Active) = (isChinese, isChinese, !isChinese);
        BlockedAccountsButton.Object.Active = SharedPhotosButton.Object.Active = hasCommunity;
        idService.OnAuthenticationChanged += ShowAccount;
        ShowAccount(idService.IsAuthenticated);
        figureModelManager.ConnectedSubscription.Subscribe(OnFigureConnected);
    }

    protected override void Disabled()
    {
        idService.OnAuthenticationChanged -= ShowAccount;
        figureModelManager.ConnectedSubscription.Unsubscribe(OnFigureConnected);
        foreach (var id in deviceViews.Keys.ToArray()) RemoveCard(id);
    }

    /// <summary>Questions, and the pages that belong to this one, are a part of the visit.</summary>
    private void OnScreenChanging(UiScreenType next)
    {
        if (next == ScreenType || next == UiScreenType.Popup || NavigationController.CanComeBackTo(ScreenType)) return;
        visit.Cancel();
        visit = new();
    }

    /// <summary>Shows the way to the account's page only while there is an account: it can be deleted there.</summary>
    private void ShowAccount(bool isSignedIn)
    {
        OpenAccountButton.Object.Active = isSignedIn;
        ListRows.ShowBorders(OpenAccountButton.Object.Parent!);
    }

    /// <summary>Opens a web page behind the parental gate, and limits repeated taps.</summary>
    private void LeadOut(Button button, HelpUrlIdentifier link)
    {
        var limiter = new ButtonClickRateLimiter(button, HelpLimit);
        button.Clicked += () => onlineHelp.OpenUrlWithParentalGate(link, limiter);
    }

    private void OnLanguageChanged(Locale locale)
    {
        if (shownPolicy is not null) PolicyDetailElement.SetContent(shownPolicy.BodyKey.GetText());
    }

    private void ShowPolicyDetails(Policy policy)
    {
        shownPolicy = policy;
        DetailTitle.SetTerm(policy.TitleKey);
        PolicyDetailElement.SetContent(policy.BodyKey.GetText());
        ScrollRect.Position = System.Numerics.Vector2.UnitY;
        FadePolicy(1, MotionStyle.PopIn);
    }

    private void FadePolicy(float opacity, double seconds)
    {
        isPolicyOpen = DetailView.CatchesTouches = opacity > 0;
        DetailView.Object.Active = true; // until it has faded
        policyFade?.Kill();
        policyFade = Tween.To(() => DetailView.Opacity, value => DetailView.Opacity = value, opacity, seconds).On(this)
            .WhenCompleted(() => DetailView.Object.Active = isPolicyOpen);
    }

    private void UpdateExperienceToggle() =>
        ExperienceDataToggle.SetSilently(uiManagerFacade.GetStatus() == AgeGateStatus.Adult && uiManagerFacade.HasTrackingConsent());

    private void OnExperienceToggleValueChanged(bool isOn)
    {
        switch (uiManagerFacade.GetStatus())
        {
            case AgeGateStatus.Adult:
                if (uiManagerFacade.HasTrackingConsent()) uiManagerFacade.RevokeTrackingConsent();
                else uiManagerFacade.GrantTrackingConsent();
                UpdateExperienceToggle();
                break;
            default: // a child, or no user any more: the answer that stays after signing out may be too old
                UpdateExperienceToggle(); // reverts the switch until a grown-up has answered
                uiManagerFacade.OfferWindow(_ => UpdateExperienceToggle(), closeCurrent: true);
                break;
        }
    }

    private void RevokeConsent()
    {
        userOnboardingManager.UpdatePrivacyPolicyAccepted(false);
        uiManagerFacade.RevokeTrackingConsent();
        logger.Info("Consent revoked. Closing app");
        Host.Quit();
    }

    private void SetupRemoveVideoOption()
    {
        var count = downloadManagementSystem.TotalVideoCount();
        var size = string.Create(CultureInfo.InvariantCulture, $"{downloadManagementSystem.TotalVideosMegaBytes()}");
        VideosInformationText.ShowComposed(() => "MOSK_TRAINING/Number Of Videos".LocalizeAndReplacePlaceholders($"{count}",
                (LocalizationManagerFacade.CurrentLocale.IsSingular(count) ? "MOSK_TRAINING/Video" : "MOSK_TRAINING/Videos").Localize())
            + (count > 0 ? " - " + "MOSK_LANGUAGES/MB".LocalizeAndReplacePlaceholders(size.LocalizeNumber()) : ""));
        RemoveVideosButton.Tint(count > 0 ? ColorLibrary.DarkRed : ColorLibrary.LightGrey);
        RemoveVideosButton.Usable = count > 0;
    }

    private void RemoveVideos()
    {
        downloadManagementSystem.DeleteAllVideos();
        SetupRemoveVideoOption();
    }

    private void OnFigureConnected(string deviceId, FigureConnectedState state)
    {
        if (!state.IsConnected) RemoveCard(deviceId);
        else if (!deviceViews.ContainsKey(deviceId)
            && figureModelManager.FigureModels.FirstOrDefault(figure => figure.DeviceID == deviceId) is { } figure)
        {
            var card = deviceViews[deviceId] = Templates.Copy<DeviceGrownUpsCardView>(ContentListRectTransform);
            card.Object.ChildIndex = deviceViews.Count - 1;
            card.SetupView(figure);
            card.AddRestoreDeviceButtonAction(() => OnRestoreDevice(figure));
        }
    }

    private void RemoveCard(string deviceId)
    {
        if (deviceViews.Remove(deviceId, out var card)) card.Object.Destroy();
    }

    private void OnRestoreDevice(IFigureModel figure)
    {
        if (!figureModelManager.IsFigureConnected) return;
        var labels = figure.FigureConstants.FigureLabels.RestoreLabels;
        var question = Question(labels.ConfirmFigureRestore, labels.DoNotTurnFigureOff, "MOSK_DEVICE_UPDATE/Restore", () =>
        {
            if (figureModelManager.IsDeviceConnected(figure.DeviceID)) Routine.Start(RestoreDevice(figure));
        });
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, question);
    }

    private IEnumerator RestoreDevice(IFigureModel figure)
    {
        // waits until the popup has closed
        yield return Wait.Until(() => NavigationController.CanChangeScreen(UiScreenType.DeviceFlashBegin));
        logger.Info($"Screen type is: {NavigationController.CurrentScreenType}");
        if (NavigationController.CurrentScreenType != ScreenType) yield break;
        yield return Ask(() => NavigationController.RequestChangeScreen(UiScreenType.DeviceFlashBegin, TransitionConfigType.None,
            TransitionConfigType.FadeInUiGroup,
            new ScreenParameterDeviceFlashBegin(ScreenType, Object, shouldDisconnectDeviceOnCancel: false)));
        connectionStateManager.RestoreDevice(figure);
    }

    private void OnResetProgress() => questions.Ask(() => Question("MOSK_SETTINGS/Reset popup title",
        idService.IsAuthenticated ? "MOSK_SETTINGS/Reset popup body" : "MOSK_SETTINGS/Reset popup body logged out",
        "MOSK_SETTINGS/Reset popup button", () => ResetProgress().Unawaited()));

    /// <summary>Describes a popup over this screen, to which both answers return.</summary>
    private ScreenParameterPopup Question(string header, string body, string action, Action confirmed) =>
        new(ScreenType, PopupIcon.PopupIconType.Restore,
            [new PopupHeaderData(header), new PopupBodyData(body)],
            PopupAnswers.Make(ButtonStyle.ButtonStyleType.Alert, action, confirmed),
            (null, ReplacesReturn: false));

    /// <summary>
    /// Deletes the progress in the account first: otherwise the next sync would restore it. "Done" is shown only after that.
    /// </summary>
    private async Task ResetProgress()
    {
        if (isResetting) return;
        SetResetting(true);
        logger.Info("Resetting all progress");
        var begun = Clock.Now;
        var toDelete = creations.GetUserCreations().Keys.ToHashSet(); // a photo that is taken during a slow reset stays
        ResetResult result;
        try
        {
            result = files.Save() ? await gameModel.ResetProgress() : ResetResult.NotWritable;
            if (result == ResetResult.Done) ForgetEverything(toDelete);
        }
        catch (Exception error)
        {
            logger.Error("The progress could not be reset", error);
            result = ResetResult.Unclear;
        }
        SetResetting(false);
        await Frames.Delay(Math.Max(0, begun + SecondsUntilResetIsTold - Clock.Now));
        if (result == ResetResult.Done) logger.Info("All progress reset");
        else logger.Error($"The progress was not reset: {result}");
        Tell(result);
    }

    /// <summary>Whoever has left this page meanwhile must not believe that everything is deleted.</summary>
    private static void Tell(ResetResult result)
    {
        const string nothing = "MOSK_UI/Notification Nothing Reset";
        switch (result)
        {
            case ResetResult.Done: NavigationEventBus.OnNews.Publish(NotificationIdentifier.ResetSuccessful, []); break;
            case ResetResult.NotReached: NavigationEventBus.OnRequestFailed.Publish(nothing); break;
            case ResetResult.NotWritable:
                NavigationEventBus.OnNews.Publish(NotificationIdentifier.ResetFailed, [nothing, "MOSK_UI/Notification Try Later"]);
                break;
            default: NavigationEventBus.OnNews.Publish(NotificationIdentifier.ResetFailed, []); break;
        }
    }

    /// <summary>Blocks the button meanwhile, as the request may take long.</summary>
    private void SetResetting(bool value)
    {
        isResetting = value;
        ResetProgressButton.Usable = !value;
        ResetProgressButton.Tint(value ? ColorLibrary.LightGrey : ColorLibrary.DarkRed);
    }

    private void ForgetEverything(IReadOnlySet<int> creationsToDelete)
    {
        files.Reset(creationsToDelete);
        userOnboardingManager.UpdatePrivacyPolicyAccepted(true);
        RemoveVideos();
        NavigationEventBus.OnResetProgress.Publish();
        BuildingProgress.ResetAll();
    }
}
