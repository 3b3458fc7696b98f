using App.UI.Navigation.Screens;
using App.UI.SafeAreas;

namespace App.UI.Navigation;

/// <summary>
/// Screens and services request a change of screen here. A request that returns false was refused and has changed nothing. Without new
/// parameters a screen gets its last ones again.
/// </summary>
public interface INavigationController
{
    UiScreenType CurrentScreenType { get; }
    UiScreenType EnteredFromScreenType { get; }
    UiScreenType PreviousScreenType { get; }

    /// <summary>The screen that the user sees, perhaps behind a popup.</summary>
    UiScreenType ScreenInFront { get; }

    /// <summary>The screen that Back opens: the last one to which the user can come back. 0 if nothing was open before this one.</summary>
    UiScreenType WayBack { get; }
    bool IsFieldActive { get; set; }

    /// <summary>Whether that screen is not over. Ask this before a screen is opened only because it was open earlier.</summary>
    bool CanComeBackTo(UiScreenType type);

    /// <summary>False for the current screen, during a change, and while the home field blocks input.</summary>
    bool CanChangeScreen(UiScreenType newScreenType);
    bool RequestChangeScreen(UiScreenType newScreenType);
    bool RequestChangeScreen<T>(UiScreenType newScreenType, T? parameters) where T : ScreenParameter;

    /// <summary>Refused unless <paramref name="originScreenType"/> is the current screen.</summary>
    bool RequestChangeScreen<T>(UiScreenType newScreenType, UiScreenType originScreenType, TransitionConfigType transitionOutType,
        TransitionConfigType transitionInType, T? parameters) where T : ScreenParameter;

    bool RequestChangeScreen<T>(UiScreenType newScreenType, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        T? parameters, bool usePreviousParameters = true, bool deactivateOriginScreen = false,
        NotificationIdentifier? notificationToShowOnOpen = null) where T : ScreenParameter;

    bool RequestChangeScreen(UiScreenType newScreenType, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        bool deactivateOriginScreen = false);

    /// <summary>Opens <see cref="WayBack"/>.</summary>
    bool RequestPreviousScreen(TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        ScreenParameter? parameter = null, bool deactivateOriginScreen = false);
    void SetIsInTransition(bool isInTransition);
    void ClearHistory();
    void GoToMainScreen();
    void GoToDeviceRoster();

    /// <summary>Opens a set's training page as soon as no other change is running.</summary>
    void GoToTrainingPage(string skuNumber, string? navigateToExerciseId);
    void SetDeepLinksEnabled(bool enabled);
    void AddSafeAreaElement(MoskSafeAreaElement element);
    void RemoveSafeAreaElement(MoskSafeAreaElement element);

    /// <summary>Switches a screen's object off; the history stays unchanged.</summary>
    void DeactivateView(UiScreenType uiScreenType);
    void ActivateView(UiScreenType uiScreenType);

    /// <summary>Shows a screen behind the current one and records it below the current entry.</summary>
    void ActivateViewBehind(UiScreenType uiScreenType, ScreenParameter? screenParameter);
    void EnableTouchInput(bool enable);
}
