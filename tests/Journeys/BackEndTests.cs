using Desktop;
using Engine;
using Engine.Storage;
using Engine.Time;
using Engine.Web;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;
using ServiceSdk.Configuration;

namespace Journeys;

public sealed class BackEndTests
{
    [Fact]
    public async Task The_program_starts_its_services_and_stops_them_when_it_ends()
    {
        string configuration;
        using (var program = ProgramRun.Start(new() { IsOffscreen = true }, byHand: true)!)
        {
            Assert.True(HandClock.AdvanceUntil(() => program.Services.Ready.IsCompleted));
            configuration = ContentHosts.Live + "/go/313/2/android";
            var call = WebCall.Get(configuration);
            call.Send().Unawaited();
            Assert.True(HandClock.AdvanceUntil(() => call.IsDone));
            Assert.Contains("zorvservices", call.Text);
            bool? isReachable = null;
            Routine.Start(Utils.NetCheckerCo(answer => isReachable = answer));
            Assert.True(HandClock.AdvanceUntil(() => isReachable == true));
        }
        using var client = new HttpClient();
        await Assert.ThrowsAsync<HttpRequestException>(() => client.GetStringAsync(configuration));
    }

    [Fact]
    public async Task Services_that_could_not_start_are_started_later()
    {
        using var run = EngineRun.StartByHand();
        var folder = Path.Combine(Folders.User, "services");
        File.WriteAllText(folder, "a file in the way");
        using var services = new BackEnd(folder);
        Assert.True(HandClock.AdvanceUntil(() => services.Ready.IsCompleted));
        Assert.Equal((null, ""), (await services.Ready, ServiceHosts.Configuration));
        Assert.Contains("The services cannot start", Assert.Single(LoggedErrors.Take()).Text);
        File.Delete(folder);
        Assert.True(SpinWait.SpinUntil(static () => ServiceHosts.Configuration.Length > 0, TimeSpan.FromSeconds(20)));
    }
}
