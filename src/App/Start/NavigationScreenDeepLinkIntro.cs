using App.AccountService;
using App.Audio;
using App.Sets.Links;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Objects;
using Foundation.Logging;
using ServiceSdk.Windows;

namespace App.Start;

/// <summary>The first screen if the app was opened by a deep link. It continues at once, unless a grown-up has to be asked first.</summary>
public sealed class NavigationScreenDeepLinkIntro : NavigationScreenBase
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenDeepLinkIntro>();
    private IDeepLinkingManager? deepLinkingManager;
    private IUIManagerFacade uiManagerFacade = null!;
    private bool isAsking;

    public void InjectDependencies(IUIManagerFacade uiManagerFacade, IDeepLinkingManager? deepLinkingManager) =>
        (this.uiManagerFacade, this.deepLinkingManager) = (uiManagerFacade, deepLinkingManager);

    /// <summary>It would follow the link again.</summary>
    public override bool CanComeBack => false;
    public override bool CanBeInterrupted => !isAsking;

    /// <summary>Later the screen only makes way for a page that follows by itself, which need not be that of the last link.</summary>
    private bool IsFirst => NavigationController.EnteredFromScreenType == 0;

    public override Task PrepareScreenAsync()
    {
        if (!IsFirst) return Task.CompletedTask;
        NavigationController.IsFieldActive = true;
        FeedbackEventBus.EnterMySets.Publish(); // the pages over the home field expect its music to be playing already
        return Task.CompletedTask;
    }

    public override void OnTransitionInEnd()
    {
        if (!IsFirst) return;
        isAsking = uiManagerFacade.GetStatus() == AgeGateStatus.Undecided;
        if (isAsking) uiManagerFacade.OpenWindow(_ => HandleEntry(), closeCurrent: true);
        else HandleEntry();
    }

    private void HandleEntry()
    {
        isAsking = false;
        if (deepLinkingManager is not { DeepLinkActivated: true }) return;
        logger.Info("deepLinkingManager.DeepLinkActivated == True");
        if (deepLinkingManager.DeepLinkContentType == UrlContentType.FigureUpdate) NavigationController.GoToDeviceRoster();
        else NavigationController.GoToTrainingPage(deepLinkingManager.DeepLinkContentId, deepLinkingManager.DeepLinkNavigateToExerciseId);
    }
}

[Template("Screens/DeepLinkIntro", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeepLinkIntroTemplate
{
    internal static NavigationScreenDeepLinkIntro Make()
    {
        var root = ScreenBuilding.New("DeepLinkIntro", "");
        FriendsOnMeadow.Put(root);
        return root.Add<NavigationScreenDeepLinkIntro>(screen =>
        {
            screen.ScreenType = UiScreenType.DeepLinkIntro;
            screen.NavigationAnalyticsEvent = "deep_link_intro";
            screen.DefaultTransitionInType = TransitionConfigType.IntroIn;
        });
    }
}
