using App;
using App.AccountService;
using App.Data;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Hosting;

namespace Journeys;

/// <summary>Somebody else signs in, or leaves, before a question is answered.</summary>
public sealed class QuestionTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    private void WaitFor(UiScreenType screen) =>
        journey.WaitFor($"{screen} is there", () => Screen == screen && !Journey.IsChangingScreen && Pointers.On);

    private void Open(UiScreenType screen)
    {
        Get<INavigationController>().RequestChangeScreen(screen);
        WaitFor(screen);
    }

    private void Answer(string term)
    {
        WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.5);
        Hand.Tap(Scenes.FindObject("Btn" + term.Replace(" ", ""))!.Rect);
    }

    private static bool IsSaid(string text) => Scenes.FindAll<Label>().Exists(label => label.Text.Contains(text, StringComparison.Ordinal));

    [Fact]
    public void A_reset_asks_again_when_somebody_has_signed_in_behind_the_question()
    {
        AccountTests.SignIn(journey);
        var data = Get<IDataManager>();
        data.AddToDigitalCollection("81201");
        HandClock.Advance(2);
        var logout = Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("Mika is logged out", () => logout.IsCompleted);
        journey.Tap("Intro/Start");
        WaitFor(UiScreenType.FieldUi);
        Open(UiScreenType.SettingsForGrownUps);
        journey.Tap("Reset");
        WaitFor(UiScreenType.Popup);
        Assert.True(IsSaid("What belongs to an account stays"));

        AccountTests.SignInHere(journey);
        Answer("MOSK_SETTINGS/Reset popup button");
        HandClock.Advance(3);
        Assert.True(data.IsInDigitalCollection("81201"));
        Assert.True(IsSaid("in your account and on all your devices"));
        Answer("MOSK_SETTINGS/Reset popup button");
        journey.Find("NotificationResetSuccessful(Clone)");
        Assert.False(data.IsInDigitalCollection("81201"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_way_to_the_account_page_ends_when_the_grown_up_leaves_the_settings(bool isSlow)
    {
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        WaitFor(UiScreenType.FieldUi);
        Open(UiScreenType.SettingsForGrownUps);
        var pages = 0;
        Engine.Machine.Host.Browser = _ => pages++;
        using var slow = isSlow ? journey.BackEnd.Faults.On("configuration", "", new Fault.Slow(1.5)) : null;
        journey.Tap("AccountCard/Account");
        if (isSlow)
        {
            HandClock.Advance(0.3);
            journey.Tap("SettingsForGrownUps/Back");
        }
        else
        {
            journey.WaitFor("the page is open", () => pages == 1 && Dialog.IsOpen);
            Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
            WaitFor(UiScreenType.TrainingGroup);
        }
        for (var second = 0; second < 30; second++)
        {
            Assert.False(Dialog.IsOpen);
            HandClock.Advance(1);
        }
        Assert.Equal(isSlow ? 0 : 1, pages);
    }
}
