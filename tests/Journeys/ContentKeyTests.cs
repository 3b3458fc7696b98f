using App;
using App.Configuration;
using App.Instructions;
using App.UI.Navigation;
using Desktop;
using Engine.Injection;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ModelToolkit.Settings;
using ServiceSdk.Tests;

namespace Journeys;

public sealed class ContentKeyTests
{
    [Fact]
    public void A_log_in_in_the_browser_opens_the_protected_instructions()
    {
        using var program = ProgramRun.Start(new() { IsOffscreen = true }, byHand: true)!;
        Assert.True(HandClock.AdvanceUntil(() => program.Services.Ready.IsCompleted));
        Host.Browser = LogIn;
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

    [Fact]
    public void Developers_can_open_protected_instructions_after_logging_in()
    {
        using var journey = new Journey(isForDevelopers: true);
        DeveloperMode.IsContentProtected = true;
        journey.Tap("Intro/Start");
        Host.Browser = LogIn;
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Services.Current!.Get<INavigationController>().RequestChangeScreen(
            UiScreenType.Zorv, new ZORVParameters(81201, "model", "Pond House", false, UiScreenType.FieldUi, UiScreenType.FieldUi, null)));
        journey.WaitFor("the first step", static () => Scenes.FindAny<TimelineViewPresentation>() is not null, seconds: 90);
        journey.Find("TogglePanelButton");
    }

    private static void LogIn(Uri page)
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
    }
}
