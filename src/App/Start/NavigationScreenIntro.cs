using App.AccountService;
using App.Audio;
using App.Data;
using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using ServiceSdk.Windows;

namespace App.Start;

/// <summary>
/// The start screen: the figures on their meadow, and a button to start playing. Before that a grown-up is asked for the child's age and
/// for consent to analytics; on the first start a video leads into the app.
/// </summary>
public sealed class NavigationScreenIntro : NavigationScreenBase
{
    private ILoginUtility loginUtility = null!;
    private ISyncController syncController = null!;
    private IUIManagerFacade uiManagerFacade = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private bool isAsking;

    [field: Designed] public Button StartButton { get; set; } = null!;

    /// <summary>The two contents of the start button.</summary>
    [field: Designed] public SceneObject ButtonLabel { get; set; } = null!;
    [field: Designed] public SceneObject ButtonLoader { get; set; } = null!;
    [field: Designed] public string VideoAddress { get; set; } = "";
    [field: Designed] public string AnalyticsIdentifier { get; set; } = "";

    public void InjectDependencies(ILoginUtility loginUtility, ISyncController syncController, IUIManagerFacade uiManagerFacade,
        UserOnboardingManager userOnboardingManager)
    {
        this.loginUtility = loginUtility;
        this.syncController = syncController;
        this.uiManagerFacade = uiManagerFacade;
        this.userOnboardingManager = userOnboardingManager;
    }

    /// <summary>It still has to show the video.</summary>
    public override bool CanComeBack => !userOnboardingManager.HasSeenIntroVideo;

    /// <summary>No link skips the question for the age.</summary>
    public override bool CanBeInterrupted => !isAsking;

    public override void OnTransitionInStart()
    {
        SetStateSyncView(syncController.SyncState);
        isAsking = uiManagerFacade.GetStatus() == AgeGateStatus.Undecided;
        if (isAsking) uiManagerFacade.OpenWindow(_ => Welcome(), closeCurrent: true);
        else Welcome();
    }

    public override void OnTransitionOutStart() => FeedbackEventBus.IntroScreenClose.Publish();

    public override void OnTransitionOutEnd()
    {
        // A link leads past the home field, whose music its pages only turn down. After the video that is the video's task.
        if (NavigationController.CurrentScreenType is not (UiScreenType.FieldUi or UiScreenType.VideoContent))
            FeedbackEventBus.EnterMySets.Publish();
    }

    protected override void Created() => StartButton.Clicked += ButtonPressedStart;
    protected override void Enabled() => NavigationEventBus.OnSyncUpdated.Subscribe(SetStateSyncView);
    protected override void Disabled() => NavigationEventBus.OnSyncUpdated.Unsubscribe(SetStateSyncView);

    private void Welcome()
    {
        isAsking = false;
        FeedbackEventBus.IntroPortalAppear.Publish();
        FeedbackEventBus.IntroScreenOpen.Publish();
    }

    private void SetStateSyncView(SyncState sync)
    {
        ButtonLoader.Active = loginUtility.IsAuthenticated && sync.State is not (SyncResult.Success or SyncResult.Failure);
        ButtonLabel.Active = !ButtonLoader.Active;
    }

    private void ButtonPressedStart()
    {
        if (syncController.SyncState.State == SyncResult.InProgress) return;
        if (!userOnboardingManager.HasSeenIntroVideo)
        {
            NavigationController.RequestChangeScreen(UiScreenType.VideoContent, UiScreenType.Intro, TransitionConfigType.FadeToBlackFast,
                TransitionConfigType.FadeFromBlackFast,
                new ScreenParameterVideoPlayer(isLocalVideo: true, VideoAddress, UiScreenType.FieldUi)
                {
                    NextTransitionIn = TransitionConfigType.FadeFromBlackFast, NextTransitionOut = TransitionConfigType.FadeToBlackFast,
                    IsIntroVideo = true, AnalyticsIdentifier = AnalyticsIdentifier,
                });
            return;
        }
        var (leave, arrive) = userOnboardingManager.HasUserBeenPreparedForNewBiomeScroller
            ? (TransitionConfigType.FadeToBlack, TransitionConfigType.FadeFromBlack)
            : (TransitionConfigType.None, TransitionConfigType.None);
        NavigationController.RequestChangeScreen(UiScreenType.FieldUi, leave, arrive);
    }
}

[Template("Screens/Intro", Label = NavigationView.ScreenTemplateLabel)]
internal static class IntroTemplate
{
    internal static NavigationScreenIntro Make()
    {
        var root = ScreenBuilding.New("Intro", "");
        FriendsOnMeadow.Put(root);
        IntroAccountPanel.Put(root);

        var (width, height) = Device.IsTablet ? (304, 80) : (232, 60);
        var start = root.PutTextButton("Start", "MOSK_UI/Start", ButtonLook.Main, LineIcon.Play);
        start.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.StartAppButton;
        start.Face!.Corners = height * 0.35f;
        start.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 48 : 20), new(width, height));
        // Both contents have the same place.
        var label = new SceneObject("Label", start.Content);
        label.Rect.Fill();
        label.Add<Row>(row => (row.Spacing, row.Align) = (12, Align.Middle));
        foreach (var part in (SceneObject[])[start.Content!.Child("Icon")!, start.Label().Object]) part.MoveUnder(label);
        start.Content.Get<Row>()!.On = false;
        (start.Label().Size, start.Label().SmallestSize) = Device.IsTablet ? (32, 20) : (24, 16);
        var loader = start.Object.PutWaitingRing("Loader", height * 0.6f, ColorLibrary.AlmostBlack);

        return root.Add<NavigationScreenIntro>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent, screen.StartButton) = (UiScreenType.Intro, "intro", start);
            (screen.ButtonLabel, screen.ButtonLoader) = (label, loader);
            (screen.VideoAddress, screen.AnalyticsIdentifier) = ("videos/intro", "intro_video");
            screen.DefaultTransitionInType = TransitionConfigType.IntroIn;
        });
    }
}
