using App.UI.Navigation.Screens;
using App.UI.SafeAreas;
using Engine.Time;
using Foundation.Logging;

namespace App.UI.Navigation;

/// <summary>Keeps the current screen, the history that led there, and the observers of both.</summary>
internal sealed class NavigationModel : INavigationModel
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationModel>();
    private readonly List<INavigationView> observerViews = [];
    private readonly List<MoskSafeAreaElement> safeAreaElements = [];
    private readonly List<HistoryEntry> screenHistory = [];
    private bool deepLinkFadeToBlack, deepLinksEnabled, fieldIsActive, fieldIsInputBlocked, isInTransition;

    public IReadOnlyList<HistoryEntry> ScreenHistory => screenHistory;
    public UiScreenType CurrentScreenType => TypeAt(screenHistory.Count - 1);
    public UiScreenType PreviousScreenType => TypeAt(screenHistory.Count - 2);
    public UiScreenType LastNonPopupScreenType =>
        screenHistory.SkipLast(1).LastOrDefault(entry => entry.UiScreenType != UiScreenType.Popup)?.UiScreenType ?? 0;
    public UiScreenType LastMainScreenType => screenHistory.Count < 2 ? 0 : screenHistory.FindLast(IsMain)?.UiScreenType ?? 0;
    public UiScreenType EnteredFromScreenType { get; private set; }
    public TransitionConfigType CurrentTransitionOutType => screenHistory[^1].TransitionOutType;
    public TransitionConfigType CurrentTransitionInType => screenHistory[^1].TransitionInType;
    public ScreenParameter? CurrentParameters => screenHistory[^1].Parameters;

    public void InitObserver(ref Action<INavigationView>? addObserverCallback, ref Action<INavigationView>? removeObserverCallback)
    {
        addObserverCallback = view =>
        {
            observerViews.Add(view);
            view.UpdateModel(this);
        };
        removeObserverCallback = view => observerViews.Remove(view);
    }

    public void AddScreenHistory(UiScreenType targetScreen, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        ScreenParameter? parameters)
    {
        EnteredFromScreenType = CurrentScreenType;
        var earlier = LastIndexOf(targetScreen);
        var isAlone = targetScreen == UiScreenType.Popup || IsNewAfterLink(earlier, parameters);
        if (earlier >= 0) screenHistory.RemoveRange(earlier, isAlone ? 1 : screenHistory.Count - earlier);
        screenHistory.Add(new(targetScreen, transitionOutType, transitionInType, parameters));
        NotifyObservers();
    }

    public void AddPopupHistory(TransitionConfigType transitionOutType, TransitionConfigType transitionInType, ScreenParameter? parameters)
    {
        var oldest = screenHistory.FindIndex(entry => entry.UiScreenType == UiScreenType.Popup);
        screenHistory.Insert(Math.Max(oldest, 0), new(UiScreenType.Popup, transitionOutType, transitionInType, parameters));
        NotifyObservers();
    }

    public void AddViewBehindToHistory(UiScreenType uiScreenType, bool isMain, ScreenParameter? screenParameter)
    {
        // Below the current screen, or below the screen under a popup; never below the oldest one, unless that is the current screen.
        var position = Math.Max(screenHistory.Count - (IsPopupActive() ? 2 : 1), 1);
        position = Math.Clamp(position, 0, Math.Max(screenHistory.Count - 1, 0));
        var entry = new HistoryEntry(uiScreenType, TransitionConfigType.None, TransitionConfigType.None, screenParameter);
        if (isMain)
        {
            screenHistory.Insert(position, entry);
            ClearHistory();
            return;
        }
        var existing = LastIndexOf(uiScreenType);
        if (existing <= 0) screenHistory.Insert(position, entry);
        else if (existing < position) screenHistory.RemoveRange(existing + 1, position - existing - 1);
    }

    public void ClearHistory()
    {
        logger.Verbose("Cleared history.");
        if (screenHistory.Count == 0) return;
        var current = screenHistory[^1];
        var lastMain = screenHistory.FindLast(IsMain);
        screenHistory.Clear();
        if (lastMain is not null && lastMain != current) screenHistory.Add(lastMain);
        screenHistory.Add(current);
    }

    public bool IsPopupActive() => CurrentScreenType == UiScreenType.Popup;

    public void SetIsInTransition(bool isInTransition)
    {
        logger.Verbose($"{CurrentScreenType} set as transitioning: {isInTransition}");
        this.isInTransition = isInTransition;
    }

    public bool IsInTransition() => isInTransition;

    public void SetActiveField(bool enabled)
    {
        if (fieldIsActive == enabled) return;
        fieldIsActive = enabled;
        NotifyObservers();
    }

    public bool IsFieldActive() => fieldIsActive;

    public void SetFieldInputBlock(bool isInputBlocked)
    {
        fieldIsInputBlocked = isInputBlocked;
        NotifyObservers();
    }

    public bool IsFieldInputBlocked() => fieldIsInputBlocked;

    public void SetDeepLinkFadeToBlack(bool enabled)
    {
        deepLinkFadeToBlack = enabled;
        NotifyObservers();
    }

    public bool IsDeepLinkFadeToBlack() => deepLinkFadeToBlack;
    public void SetDeepLinksEnabled(bool enabled) => deepLinksEnabled = enabled;
    public bool IsDeepLinksEnabled() => deepLinksEnabled;

    public void AddSafeAreaElement(MoskSafeAreaElement element)
    {
        if (!safeAreaElements.Contains(element)) safeAreaElements.Add(element);
        NotifyObservers();
    }

    public void RemoveSafeAreaElement(MoskSafeAreaElement element)
    {
        safeAreaElements.Remove(element);
        NotifyObservers();
    }

    public IReadOnlyList<MoskSafeAreaElement> GetSafeAreaElements() => safeAreaElements;

    internal static bool IsMain(UiScreenType type) => type is UiScreenType.Community or UiScreenType.FieldUi or UiScreenType.PlayCenter;

    private static bool IsMain(HistoryEntry entry) => IsMain(entry.UiScreenType);

    /// <summary>
    /// Whether a screen that a link has led away from is opened anew, which its own parameters tell. Going back to it keeps the old ones.
    /// </summary>
    private bool IsNewAfterLink(int earlier, ScreenParameter? parameters) =>
        earlier >= 0 && parameters is { IsFromLink: false } && parameters != screenHistory[earlier].Parameters
        && screenHistory.FindLastIndex(static entry => entry.Parameters is { IsFromLink: true }) > earlier;

    private UiScreenType TypeAt(int index) => index < 0 ? 0 : screenHistory[index].UiScreenType;

    private int LastIndexOf(UiScreenType type) => screenHistory.FindLastIndex(entry => entry.UiScreenType == type);

    private void NotifyObservers()
    {
        // An observer may unsubscribe while it is being notified.
        foreach (var view in observerViews.ToArray()) Guard.Run(view.UpdateModel, (INavigationModel)this, view);
    }
}
