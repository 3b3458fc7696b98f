using System.Collections;
using App.Audio;
using App.UI.Notifications;
using Engine;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens;

/// <summary>
/// A screen of the app. It is created once, at the start, and then only moved between the layers and switched on and off. During a change
/// from screen O to screen T the calls come in this order: T.SetParameters, O.OnTransitionOutStart, its animation, O.CleanUpScreenAsync,
/// O.OnTransitionOutEnd, T.PrepareScreenAsync, T.PrepareAudio, T.OnTransitionInStart, its animation, O.OnCleanUp unless O stays behind T,
/// T.OnTransitionInEnd, O.OnReplaced. A change without animations skips O.CleanUpScreenAsync, T.PrepareScreenAsync and T.PrepareAudio.
/// </summary>
public abstract class NavigationScreenBase : Component
{
    private bool isInitialOpening = true;
    private NotificationBehaviour? createdNotification;

    [field: Designed] public UiScreenType ScreenType { get; set; }

    /// <summary>Reported to analytics once the screen has arrived; empty for no report.</summary>
    [field: Designed] public string NavigationAnalyticsEvent { get; set; } = "";
    [field: Designed] public UiScreenDisplayLayer ScreenDisplayLayer { get; set; }

    /// <summary>If an overlay opens over one of lower priority, that one stays visible behind it.</summary>
    [field: Designed] public int ScreenOverlayLayerPriority { get; set; }

    /// <summary>The bars that are shown with this screen. A screen with bars needs an arriving transition.</summary>
    [field: Designed] public IReadOnlyList<UiNavigationBarType> NavigationBarType { get; set; } = [];
    [field: Designed] public TransitionConfigType DefaultTransitionInType { get; set; } = TransitionConfigType.None;
    [field: Designed] public TransitionConfigType DefaultTransitionOutType { get; set; } = TransitionConfigType.None;

    /// <summary>The place for banners, if the screen uses the middle of the top edge itself.</summary>
    [field: Designed] public SceneObject? NotificationPlace { get; set; }

    protected INavigationController NavigationController { get; private set; } = null!;
    protected NotificationProvider NotificationProvider { get; private set; } = null!;
    protected UiGroup ScreenGroup { get; private set; } = null!;

    /// <summary>
    /// Whether the user can come back to this screen now. False as soon as that is over for which it was opened: Back then leads to the
    /// screen before it. A popup that closes leads to the screen below it in any case.
    /// </summary>
    public virtual bool CanComeBack => true;

    /// <summary>The screen to which this one belongs: Back leads there, even if the user cannot come back to it from any other.</summary>
    public virtual UiScreenType? PartOf => null;

    /// <summary>Whether this screen dissolves into the next one, which is in its place by then, however it was to arrive.</summary>
    public virtual bool DissolvesIntoNext => false;

    /// <summary>Whether a link may lead away from this screen now; if not, it waits.</summary>
    public virtual bool CanBeInterrupted => true;

    public void InjectDependencies(INavigationController navigationController, NotificationProvider notificationProvider) =>
        (NavigationController, NotificationProvider) = (navigationController, notificationProvider);

    /// <summary>Called once, right after the screen was created.</summary>
    public void Init() => ScreenGroup = Object.GetOrAdd<UiGroup>();

    /// <summary>Receives the parameters of the request; null if it had none.</summary>
    public virtual void SetParameters(ScreenParameter? parameter) { }

    /// <summary>Leads away from the screen, also during a change. The base class stays.</summary>
    public virtual void Return() { }

    /// <summary>Handles the back key: closes what lies open over the page, or leaves the page.</summary>
    internal void CloseOrReturn()
    {
        if (Object.AllBelow<IOpenOverPage>().Find(static one => one.IsOpen) is { } open) open.Close();
        else Return();
    }

    /// <summary>The screen arrives when the task has ended, also if it failed.</summary>
    public virtual Task PrepareScreenAsync() => Task.CompletedTask;
    public virtual void OnTransitionInStart() { }

    /// <summary>Called only the first time, just before <see cref="OnTransitionInStart"/>.</summary>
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

    /// <summary>The change continues when the task has ended.</summary>
    public virtual Task CleanUpScreenAsync() => Task.CompletedTask;

    /// <summary>Called when the screen is hidden, but not when it stays behind another one.</summary>
    public virtual void OnCleanUp() { }

    /// <summary>Called when the next screen is in its place.</summary>
    public virtual void OnReplaced() { }

    /// <summary>False while the screen is behind another one.</summary>
    public void SetInteractable(bool interactable) => ScreenGroup.Usable = interactable;

    public void OnTransitionInStartBase()
    {
        if (isInitialOpening) OnInitialTransitionInStart();
        isInitialOpening = false;
        OnTransitionInStart();
    }

    /// <summary>Shows a banner on this screen and replaces the current one.</summary>
    public void ShowNotification(NotificationIdentifier notificationIdentifier) => ShowNotification(notificationIdentifier, []);

    /// <param name="terms">Its texts, for a banner that has no fixed ones.</param>
    /// <inheritdoc cref="ShowNotification(NotificationIdentifier)"/>
    protected void ShowNotification(NotificationIdentifier notificationIdentifier, params string[] terms)
    {
        CleanNotification();
        createdNotification = NotificationProvider.GetNotificationTemplate(notificationIdentifier)
            .Copy<NotificationBehaviour>(NotificationPlace ?? Object);
        if (terms.Length > 0) createdNotification.SetLocalizationTexts(terms);
        createdNotification.Show(createdNotification.DelayOnNewScreen);
    }

    public void CleanNotification()
    {
        if (createdNotification.Exists()) createdNotification.Object.Destroy();
        createdNotification = null;
    }

    /// <summary>
    /// Requests are refused while another change is running: repeats <paramref name="request"/> each frame until it returns true, because
    /// it was granted or is no longer wanted.
    /// </summary>
    internal static IEnumerator Ask(Func<bool> request)
    {
        while (!request()) yield return null;
    }

    /// <summary>
    /// For a screen that continues by itself: waits until a popup over it is closed, and stops if the user has left the screen.
    /// </summary>
    protected IEnumerator AskFromHere(Func<bool> request) => Ask(() => NavigationController.CurrentScreenType != UiScreenType.Popup
        && (NavigationController.CurrentScreenType != ScreenType || request()));

    /// <summary>Goes back one step. Called by the screen's own <see cref="Return()"/>.</summary>
    protected bool Return(TransitionConfigType outConfig, TransitionConfigType inConfig, ScreenParameter? parameters = null,
        bool deactivateOriginScreen = false) =>
        NavigationController.RequestPreviousScreen(outConfig, inConfig, parameters, deactivateOriginScreen);
}
