using System.Collections;
using App.AccountService;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Navigation.Bars;

/// <summary>
/// An invisible bar that tests the internet connection until there is one: from when it is shown, and from when any part of the app detects
/// a missing connection. It also finds out whether that is why a request has failed.
/// </summary>
[Template("Bars/InternetConnection", Label = NavigationView.NavigationBarTemplateLabel)]
public sealed class NavigationBarCheckConnection : NavigationBarBase
{
    private const double SecondsBetweenReturns = 30;

    private IConnectionTestUtility connectionTestUtility = null!;
    private Routine? polling;
    private bool hasConnection = true;
    private double nextReturn;

    [field: Designed] public float CheckIntervalSeconds { get; set; } = 1;

    /// <summary>Begins to listen before the bar is shown for the first time.</summary>
    public void InjectDependencies(IConnectionTestUtility connectionTestUtility)
    {
        this.connectionTestUtility = connectionTestUtility;
        Own(NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(LookForConnection));
        Own(NavigationEventBus.OnAnswerMissing.Subscribe(() => TellReason().Unawaited()));
        Own(NavigationEventBus.OnRequestFailed.Subscribe(failure => TellFailure(failure).Unawaited()));
    }

    public override void OnTransitionInStart() => StartConnectionCheck();

    public void StartConnectionCheck()
    {
        StopConnectionCheck();
        polling = Routine.Start(Poll());
    }

    public void StopConnectionCheck() => polling?.Stop();

    public void StopAndHide(bool dispatchEvent)
    {
        StopConnectionCheck();
        if (dispatchEvent) NavigationEventBus.OnInternetConnectionReturned.Publish(hasConnection);
    }

    protected override void Destroyed() => StopConnectionCheck();

    private async Task TellReason()
    {
        if (await connectionTestUtility.CheckConnectionWithNotification()) TellTrouble();
    }

    private async Task TellFailure(string failure) => TellTrouble(failure,
        await connectionTestUtility.CheckConnection() ? "MOSK_UI/Notification Try Later" : "MOSK_UI/Notification No Internet");

    private void TellTrouble(params string[] terms)
    {
        if (!this.Exists()) return;
        NavigationEventBus.OnNews.Publish(NotificationIdentifier.ServiceUnavailable, terms);
        LookForConnection(); // whoever waits for it asks once more
    }

    /// <summary>
    /// The connection may be back before the first test, which must be told, too. If only a service does not answer, that is not repeated
    /// again and again.
    /// </summary>
    private void LookForConnection()
    {
        if (Clock.RealNow >= nextReturn) hasConnection = false;
        StartConnectionCheck();
    }

    private IEnumerator Poll()
    {
        yield return Wait.Seconds(CheckIntervalSeconds);
        while (true)
        {
            var check = Check();
            check.Unawaited();
            yield return Wait.Seconds(CheckIntervalSeconds);
            yield return Wait.Until(() => check.IsCompleted); // a late answer must not overtake a newer one
        }
    }

    private async Task Check()
    {
        var isConnected = await connectionTestUtility.CheckConnection();
        if (!this.Exists()) return;
        var isBack = isConnected && !hasConnection;
        hasConnection = isConnected;
        if (isBack) nextReturn = Clock.RealNow + SecondsBetweenReturns;
        if (isConnected) StopAndHide(dispatchEvent: isBack);
    }

    private static NavigationBarCheckConnection Make() =>
        SceneObject.NewUi(nameof(NavigationBarCheckConnection))
            .Add<NavigationBarCheckConnection>(bar => bar.BarType = UiNavigationBarType.InternetConnection);
}
