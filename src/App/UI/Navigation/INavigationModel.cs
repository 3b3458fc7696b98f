using App.UI.Navigation.Screens;
using App.UI.SafeAreas;

namespace App.UI.Navigation;

/// <summary>The navigation state. A screen type of 0 means that there is no such screen.</summary>
public interface INavigationModel
{
    /// <summary>Oldest first; the last entry is the current screen.</summary>
    IReadOnlyList<HistoryEntry> ScreenHistory { get; }
    UiScreenType CurrentScreenType { get; }
    UiScreenType PreviousScreenType { get; }
    UiScreenType LastNonPopupScreenType { get; }
    UiScreenType LastMainScreenType { get; }

    /// <summary>The screen that was current when the newest one was requested.</summary>
    UiScreenType EnteredFromScreenType { get; }
    TransitionConfigType CurrentTransitionOutType { get; }
    TransitionConfigType CurrentTransitionInType { get; }
    ScreenParameter? CurrentParameters { get; }

    /// <summary>Provides the callbacks by which an observer subscribes and unsubscribes.</summary>
    void InitObserver(ref Action<INavigationView>? addObserverCallback, ref Action<INavigationView>? removeObserverCallback);

    /// <summary>
    /// Records a screen. If the history has an earlier entry of the same screen, it is cut back to that. Only the old entry goes if
    /// it is a popup's, or if a link has led away from there and the screen is now opened anew: those above it stay.
    /// </summary>
    void AddScreenHistory(UiScreenType targetScreen, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        ScreenParameter? parameters);

    /// <summary>Records a popup below those that are already in the history.</summary>
    void AddPopupHistory(TransitionConfigType transitionOutType, TransitionConfigType transitionInType, ScreenParameter? parameters);
    void AddViewBehindToHistory(UiScreenType uiScreenType, bool isMain, ScreenParameter? screenParameter);

    /// <summary>Keeps the last main screen and the current screen.</summary>
    void ClearHistory();
    bool IsPopupActive();
    void SetIsInTransition(bool isInTransition);
    bool IsInTransition();
    void SetActiveField(bool enabled);
    bool IsFieldActive();
    void SetFieldInputBlock(bool isInputBlocked);
    bool IsFieldInputBlocked();

    /// <summary>Shows or hides the black layer that covers the screens while a deep link is being opened.</summary>
    void SetDeepLinkFadeToBlack(bool enabled);
    bool IsDeepLinkFadeToBlack();
    void SetDeepLinksEnabled(bool enabled);
    void AddSafeAreaElement(MoskSafeAreaElement element);
    void RemoveSafeAreaElement(MoskSafeAreaElement element);
    IReadOnlyList<MoskSafeAreaElement> GetSafeAreaElements();
}
