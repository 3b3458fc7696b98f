using System.Collections;
using App.AccountService;
using App.Data;
using App.UI.Navigation.Screens;
using App.UI.SafeAreas;
using Engine.Time;
using Foundation.Logging;

namespace App.UI.Navigation;

/// <summary>
/// Decides whether a screen change is allowed, records it and passes it to the view. A refused request has no effect: nothing is hidden,
/// recorded or queued.
/// </summary>
internal sealed class NavigationController : INavigationController, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationController>();
    private INavigationModel navigationModel = null!;
    private NavigationView navigationView = null!;
    private ScreenHistoryModel screenHistoryModel = null!;
    private IUIManagerFacade windows = null!;
    private Routine? redirectRoutine;

    public void InjectDependencies(INavigationModel navigationModel, NavigationView navigationView, IUIManagerFacade windows)
    {
        (this.navigationModel, this.navigationView, this.windows) = (navigationModel, navigationView, windows);
        screenHistoryModel = new(navigationModel);
    }

    public void Dispose() => redirectRoutine?.Stop();

    public UiScreenType CurrentScreenType => navigationModel.CurrentScreenType;
    public UiScreenType EnteredFromScreenType => navigationModel.EnteredFromScreenType;
    public UiScreenType PreviousScreenType => navigationModel.PreviousScreenType;
    public UiScreenType ScreenInFront => Page.InFront(navigationModel).Screen;
    public UiScreenType WayBack =>
        navigationModel.ScreenHistory.SkipLast(1).LastOrDefault(entry => CanComeBackTo(entry.UiScreenType))?.UiScreenType
            ?? (navigationModel.ScreenHistory.Count > 1 ? UiScreenType.FieldUi : 0);

    public bool IsFieldActive { get => navigationModel.IsFieldActive(); set => navigationModel.SetActiveField(value); }

    public bool CanComeBackTo(UiScreenType type) => navigationView.GetScreenFromType(type).CanComeBack
        || navigationView.HasScreen(CurrentScreenType) && navigationView.GetScreenFromType(CurrentScreenType).PartOf == type;

    public bool CanChangeScreen(UiScreenType newScreenType)
    {
        if (newScreenType == navigationModel.CurrentScreenType)
        {
            logger.Info("Target screen is identical to current active screen. Cannot change screen.");
            return false;
        }
        if (!navigationModel.IsInTransition() && !(navigationModel.IsFieldInputBlocked() && navigationModel.IsFieldActive())) return true;
        logger.Verbose("Screen is already in transition. Cannot change screen.");
        return false;
    }

    public bool RequestChangeScreen(UiScreenType newScreenType) => RequestChangeScreen<ScreenParameter>(newScreenType, null);

    public bool RequestChangeScreen<T>(UiScreenType newScreenType, T? parameters) where T : ScreenParameter =>
        RequestChangeScreen(newScreenType, TransitionConfigType.Default, TransitionConfigType.Default, parameters, true, false, null);

    public bool RequestChangeScreen<T>(UiScreenType newScreenType, UiScreenType originScreenType, TransitionConfigType transitionOutType,
        TransitionConfigType transitionInType, T? parameters) where T : ScreenParameter =>
        navigationModel.CurrentScreenType == originScreenType
        && RequestChangeScreen(newScreenType, transitionOutType, transitionInType, parameters, true, false, null);

    public bool RequestChangeScreen(UiScreenType newScreenType, TransitionConfigType transitionOutType,
        TransitionConfigType transitionInType, bool deactivateOriginScreen) =>
        RequestChangeScreen<ScreenParameter>(newScreenType, transitionOutType, transitionInType, null, true, deactivateOriginScreen, null);

    public bool RequestChangeScreen<T>(UiScreenType newScreenType, TransitionConfigType transitionOutType,
        TransitionConfigType transitionInType,
        T? parameters, bool usePreviousParameters, bool deactivateOriginScreen, NotificationIdentifier? notificationToShowOnOpen)
        where T : ScreenParameter
    {
        if (!CanChangeScreen(newScreenType)) return false;
        if (!navigationView.HasScreen(newScreenType))
        {
            logger.Error($"There is no screen {newScreenType}.");
            return false;
        }
        if (usePreviousParameters)
            parameters ??= navigationModel.ScreenHistory.LastOrDefault(entry => entry.UiScreenType == newScreenType)?.Parameters as T;
        screenHistoryModel.AddHistory(newScreenType, transitionOutType, transitionInType, parameters);

        logger.Info($"Changing Screen: {newScreenType}.");
        navigationView.ChangeScreen(newScreenType, navigationModel.IsInTransition(), navigationModel.CurrentTransitionOutType,
            navigationModel.CurrentTransitionInType, deactivateOriginScreen, parameters, notificationToShowOnOpen);
        logger.Verbose($"Screen history: {screenHistoryModel.GetScreenHistory()}.");
        return true;
    }

    public bool RequestPreviousScreen(TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        ScreenParameter? parameter, bool deactivateOriginScreen)
    {
        var target = WayBack;
        if (target == 0 || !CanChangeScreen(target)) return false;
        if (PreviousScreenType == UiScreenType.Popup)
        {
            DeactivateView(target);
            (transitionOutType, transitionInType) = (TransitionConfigType.SlideOutToBottom, TransitionConfigType.SlideInFromBottom);
            deactivateOriginScreen = true;
        }
        else if (target != PreviousScreenType) ActivateViewBehind(target, null); // as if it had been waiting there
        return RequestChangeScreen(target, transitionOutType, transitionInType, parameter, true, deactivateOriginScreen, null);
    }

    public void GoToMainScreen()
    {
        var target = navigationModel.LastMainScreenType;
        if (target == 0 || !CanChangeScreen(target)) return;
        screenHistoryModel.DeactivateScreensInHistory(navigationModel.CurrentScreenType, navigationView);
        RequestChangeScreen(target, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, false);
    }

    public void GoToDeviceRoster()
    {
        redirectRoutine?.Stop();
        redirectRoutine = Routine.Start(RedirectToDeviceRoster());
    }

    public void GoToTrainingPage(string skuNumber, string? navigateToExerciseId)
    {
        redirectRoutine?.Stop();
        redirectRoutine = Routine.Start(RedirectToTrainingPage(skuNumber, navigateToExerciseId));
    }

    public void SetIsInTransition(bool isInTransition) => navigationModel.SetIsInTransition(isInTransition);
    public void ClearHistory() => navigationModel.ClearHistory();
    public void SetDeepLinksEnabled(bool enabled) => navigationModel.SetDeepLinksEnabled(enabled);
    public void SetFieldInputBlock(bool isInputBlocked) => navigationModel.SetFieldInputBlock(isInputBlocked);
    public void SetDeepLinkFadeToBlack(bool enabled) => navigationModel.SetDeepLinkFadeToBlack(enabled);
    public void AddSafeAreaElement(MoskSafeAreaElement element) => navigationModel.AddSafeAreaElement(element);
    public void RemoveSafeAreaElement(MoskSafeAreaElement element) => navigationModel.RemoveSafeAreaElement(element);
    public void DeactivateView(UiScreenType uiScreenType) => navigationView.DeactivateScreen(uiScreenType);
    public void ActivateView(UiScreenType uiScreenType) => navigationView.ActivateScreen(uiScreenType);
    public void EnableTouchInput(bool enable) => navigationView.EnableTouchInput(enable);

    public void ActivateViewBehind(UiScreenType uiScreenType, ScreenParameter? screenParameter)
    {
        var isMain = NavigationModel.IsMain(uiScreenType);
        navigationModel.AddViewBehindToHistory(uiScreenType, isMain, screenParameter);
        navigationView.ActivateScreenBehind(uiScreenType, isMain);
    }

    private IEnumerator RedirectToDeviceRoster()
    {
        logger.Info("Going to Device Roster.");
        while (CurrentScreenType != UiScreenType.DeviceRoster && !MakeWay(UiScreenType.DeviceRoster)) yield return null;
        if (CurrentScreenType != UiScreenType.DeviceRoster)
            RequestChangeScreen(UiScreenType.DeviceRoster, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom,
                new ScreenParameterDevicePairing
                {
                    IsFromLink = true,
                    ReturnScreenType = UiScreenType.FieldUi,
                    ReturnTargetTransitionOut = TransitionConfigType.FadeToBlack,
                    ReturnTargetTransitionIn = TransitionConfigType.FadeFromBlack,
                }, true, false, null);
        CloseQuestions();
    }

    private IEnumerator RedirectToTrainingPage(string skuNumber, string? navigateToExerciseId)
    {
        if (CurrentScreenType == UiScreenType.TrainingGroup)
            logger.Info("We're already on a training page. Going to Deep Link Intro.", nameof(GoToTrainingPage));
        while (!MakeWay(UiScreenType.TrainingGroup)) yield return null;
        logger.Info($"Going to Training Page for {skuNumber}", nameof(GoToTrainingPage));
        RequestChangeScreen(UiScreenType.TrainingGroup, CurrentScreenType == UiScreenType.Popup
            ? TransitionConfigType.PopupOut
            : TransitionConfigType.None, TransitionConfigType.TrainingGroupIn,
            new ScreenParameterTrainingGroup
            {
                IsFromLink = true,
                ContentId = new ContentIdDeepLink(skuNumber, navigateToExerciseId),
                ReturnScreenType = UiScreenType.FieldUi,
            }, true, false, null);
        CloseQuestions();
    }

    /// <summary>Questions for grown-ups belong to the screen that the link has left: a child could answer them now.</summary>
    private void CloseQuestions() => windows.CloseWindows();

    /// <summary>
    /// Whether a deep link's screen can open now; the link may arrive during a change. Another screen is opened first if that screen is
    /// open already, as it cannot follow itself.
    /// </summary>
    private bool MakeWay(UiScreenType target)
    {
        if (!navigationView.CanBeInterrupted) return false;
        if (CurrentScreenType != target) return CanChangeScreen(target);
        RequestChangeScreen(UiScreenType.DeepLinkIntro);
        return false;
    }
}
