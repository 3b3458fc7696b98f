using System.Collections;
using App.AccountService;
using Engine;
using Engine.Objects;
using Engine.Time;
using Foundation.Events;

namespace App.UI.Navigation.Bars;

/// <summary>
/// An invisible bar that tests the internet connection until there is one. While the bar is shown, screens start the test; while it is not,
/// any part of the app that detects a missing connection does.
/// </summary>
[Template("Bars/InternetConnection", Label = NavigationView.NavigationBarTemplateLabel)]
public sealed class NavigationBarCheckConnection : NavigationBarBase
{
    private IConnectionTestUtility connectionTestUtility = null!;
    private Routine? polling;
    private IDisposable? starter;
    private bool hasConnection = true;

    [field: Designed] public float CheckIntervalSeconds { get; set; } = 1;

    public void InjectDependencies(IConnectionTestUtility connectionTestUtility) => this.connectionTestUtility = connectionTestUtility;

    public override void OnTransitionInStart()
    {
        StartConnectionCheck();
        StartAt(NavigationEventBus.OnStartConnectionCheck);
    }

    public override void OnTransitionOutStart()
    {
        StopConnectionCheck();
        StartAt(NavigationEventBus.OnNoInternetConnectionDetected);
    }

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

    protected override void Destroyed()
    {
        StopConnectionCheck();
        starter?.Dispose();
    }

    private void StartAt(Event occasion)
    {
        starter?.Dispose();
        starter = occasion.Subscribe(StartConnectionCheck);
    }

    private IEnumerator Poll()
    {
        yield return Wait.Seconds(CheckIntervalSeconds);
        while (true)
        {
            Check().Unawaited();
            yield return Wait.Seconds(CheckIntervalSeconds);
        }
    }

    private async Task Check()
    {
        var isConnected = await connectionTestUtility.CheckConnection();
        if (!this.Exists()) return;
        var isBack = isConnected && !hasConnection;
        hasConnection = isConnected;
        if (isConnected) StopAndHide(dispatchEvent: isBack);
    }

    private static NavigationBarCheckConnection Make() =>
        SceneObject.NewUi(nameof(NavigationBarCheckConnection))
            .Add<NavigationBarCheckConnection>(bar => bar.BarType = UiNavigationBarType.InternetConnection);
}
