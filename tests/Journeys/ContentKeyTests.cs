using App.ZORV;
using Desktop;
using Engine.Devices;
using Engine.Time;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ServiceSdk.Tests;

namespace Journeys;

public sealed class ContentKeyTests
{
    [Fact]
    public void A_log_in_in_the_browser_opens_the_protected_instructions()
    {
        using var program = ProgramRun.Start(new() { IsOffscreen = true }, byHand: true)!;
        Assert.True(HandClock.AdvanceUntil(() => program.Services.Ready.IsCompleted));
        Host.Browser = page =>
        {
            var work = RealWork.Begin();
            Task.Run(async () =>
            {
                using (work)
                {
                    var visitor = new Visitor();
                    await visitor.Open(page.AbsoluteUri);
                    await visitor.Tap("Mika");
                }
            }).Unawaited();
        };
        var keys = new ZorvOstrelService(timeoutSeconds: 30, new ContentKeyRoot());
        Assert.False(Wait(keys.TestValidToken(ServiceBackend.PROTECTED, default)));
        Wait(Retrieve());
        Assert.True(Wait(keys.TestValidToken(ServiceBackend.PROTECTED, default)));

        async Task<bool> Retrieve()
        {
            await keys.RetrieveValidKeychain(ServiceBackend.PROTECTED, default);
            return true;
        }

        static T Wait<T>(Task<T> task)
        {
            Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted));
            return task.GetAwaiter().GetResult();
        }
    }
}
