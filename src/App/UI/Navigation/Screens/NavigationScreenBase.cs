using System.Collections;
using App.Audio;
using App.Data;
using App.UI.Notifications;
using Engine;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens;

/// <summary>
/// A screen of the app. It is made once, at the start, and from then on only moved between the layers and switched on
/// and off. During a change the calls come in this order, O being the screen that leaves and T the one that arrives:
/// T.SetParameters, O.OnTransitionOutStart, its animation, O.CleanUpScreenAsync, O.OnTransitionOutEnd,
/// T.PrepareScreenAsync, T.PrepareAudio, T.OnTransitionInStart, its animation, O.OnCleanUp unless it stays behind,
/// T.OnTransitionInEnd. A change without animations neither prepares T nor cleans O up asynchronously.
/// </summary>
public abstract class NavigationScreenBase : Component
{
    private bool isInitialOpening = true;
    private NotificationBehaviour? createdNotification;

    [field: Designed] public UiScreenType ScreenType { get; set; }

    /// <summary>Reported once the screen has come in; empty for none.</summary>
    [field: Designed] public string NavigationAnalyticsEvent { get; set; } = "";
    [field: Designed] public UiScreenDisplayLayer ScreenDisplayLayer { get; set; }

    /// <summary>An overlay opened over one of lower priority keeps that one visible behind it.</summary>
    [field: Designed] public int ScreenOverlayLayerPriority { get; set; }

    /// <summary>The bars that are shown with this screen. One that has any needs a way to come in.</summary>
    [field: Designed] public IReadOnlyList<UiNavigationBarType> NavigationBarType { get; set; } = [];
    [field: Designed] public TransitionConfigType DefaultTransitionInType { get; set; } = TransitionConfigType.None;
    [field: Designed] public TransitionConfigType DefaultTransitionOutType { get; set; } = TransitionConfigType.None;

    /// <summary>Where banners come, if the middle of the top edge is needed for something else.</summary>
    [field: Designed] public SceneObject? NotificationPlace { get; set; }

    protected INavigationController NavigationController { get; private set; } = null!;
    protected NotificationProvider NotificationProvider { get; private set; } = null!;
    protected IDataManager DataManager { get; private set; } = null!;
    protected UiGroup ScreenGroup { get; private set; } = null!;

    public void InjectDependencies(INavigationController navigationController, NotificationProvider notificationProvider, IDataManager dataManager) =>
        (NavigationController, NotificationProvider, DataManager) = (navigationController, notificationProvider, dataManager);

    /// <summary>Called once, right after the screen was made.</summary>
    public void Init() => ScreenGroup = Object.GetOrAdd<UiGroup>();

    /// <summary>What was asked for; none if nothing was.</summary>
    public virtual void SetParameters(ScreenParameter? parameter) { }

    /// <summary>The back key, also during a change. A screen that does nothing here stays.</summary>
    public virtual void Return() { }

    /// <summary>The screen comes in when this is done, also if it failed.</summary>
    public virtual Task PrepareScreenAsync() => Task.CompletedTask;
    public virtual void OnTransitionInStart() { }

    /// <summary>The first time only, just before <see cref="OnTransitionInStart"/>.</summary>
    public virtual void OnInitialTransitionInStart() { }

    public virtual void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToLow.Publish();
        FeedbackEventBus.MusicChangeToLow.Publish();
    }

    public virtual string GetNavigationAnalyticsEvent() => NavigationAnalyticsEvent;
    public virtual void OnTransitionInEnd() { }
    public virtual void OnTransitionOutStart() { }
    public virtual void OnTransitionOutEnd() { }

    /// <summary>The change goes on when this is done.</summary>
    public virtual Task CleanUpScreenAsync() => Task.CompletedTask;

    /// <summary>The screen is hidden, and not only behind another.</summary>
    public virtual void OnCleanUp() { }

    /// <summary>Off while the screen waits behind another.</summary>
    public void SetInteractable(bool interactable) => ScreenGroup.Usable = interactable;

    public void OnTransitionInStartBase()
    {
        if (isInitialOpening) OnInitialTransitionInStart();
        isInitialOpening = false;
        OnTransitionInStart();
    }

    /// <summary>Shows a banner on this screen, in place of the one that it shows already.</summary>
    public void ShowNotification(NotificationIdentifier notificationIdentifier)
    {
        CleanNotification();
        createdNotification = NotificationProvider.GetNotificationTemplate(notificationIdentifier).Copy<NotificationBehaviour>(NotificationPlace ?? Object);
        createdNotification.Show(createdNotification.DelayOnNewScreen);
    }

    public void CleanNotification()
    {
        if (createdNotification.Exists()) createdNotification.Object.Destroy();
        createdNotification = null;
    }

    /// <summary>The frame refuses while another change runs: makes a request in each frame, until it has been granted or is no longer wanted.</summary>
    internal static IEnumerator Ask(Func<bool> request)
    {
        while (!request()) yield return null;
    }

    /// <summary>For a screen that leads on by itself: waits for a popup that lies over it, and gives up when somebody has left it.</summary>
    protected IEnumerator AskFromHere(Func<bool> request) => Ask(() => NavigationController.CurrentScreenType != UiScreenType.Popup
        && (NavigationController.CurrentScreenType != ScreenType || request()));

    /// <summary>What a screen's own <see cref="Return()"/> calls to go back.</summary>
    protected bool Return(TransitionConfigType outConfig, TransitionConfigType inConfig, ScreenParameter? parameters, bool deactivateOriginScreen) =>
        NavigationController.RequestPreviousScreen(outConfig, inConfig, parameters, deactivateOriginScreen);
}
