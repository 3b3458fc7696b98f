using App.AccountService;
using App.Counts;
using Engine;
using Engine.Time;
using ServiceSdk;
using ServiceSdk.Configuration;

namespace App.Tests.AccountService;

public sealed class ConnectionTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ConnectionTestUtility utility = new();
    private readonly List<string> heard = [];

    public ConnectionTests()
    {
        ServiceHosts.Configuration = "";
        ZEKORoot.Initialize(fromSetup: true);
        NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(Tell);
        AnalyticsEventBus.LostInternetConnectionEvent.Subscribe(Count);
    }

    public void Dispose()
    {
        ServiceHosts.Ready = Task.CompletedTask;
        NavigationEventBus.OnNoInternetConnectionDetected.Unsubscribe(Tell);
        AnalyticsEventBus.LostInternetConnectionEvent.Unsubscribe(Count);
        run.Dispose();
    }

    [Fact]
    public void A_cancelled_connection_check_reports_nothing()
    {
        utility.CancelConnectionCheck(); // without a running check
        Assert.Equal("tell, count", Check(utility.CheckConnectionWithNotification));
        Assert.Equal("", Check(utility.CheckConnectionWithNotification, utility.CancelConnectionCheck));
    }

    [Fact]
    public void A_lost_connection_counts_once_until_it_is_back()
    {
        Assert.Equal("count", Check(utility.CheckConnection));
        Assert.Equal("", Check(utility.CheckConnection));
        Assert.Equal("tell", Check(utility.CheckConnectionWithNotification));
        NetworkReachabilityOverride.HasConnectionOverride = true;
        utility.CheckConnection().Unawaited();
        NetworkReachabilityOverride.HasConnectionOverride = null;
        Assert.Equal("tell, count", Check(utility.CheckConnectionWithNotification));
    }

    private string Check(Func<Task<bool>> check, Action? meanwhile = null)
    {
        heard.Clear();
        var hosts = new TaskCompletionSource();
        ServiceHosts.Ready = hosts.Task;
        var answer = check();
        meanwhile?.Invoke();
        hosts.SetResult();
        Assert.True(HandClock.AdvanceUntil(() => answer.IsCompleted));
        Assert.False(answer.Result);
        return string.Join(", ", heard);
    }

    private void Tell() => heard.Add("tell");
    private void Count() => heard.Add("count");
}
