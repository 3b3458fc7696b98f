using App.UI.Navigation;
using Engine;

namespace App.Tests.UI.Navigation;

public sealed class HistoryTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly NavigationModel model = new();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData("FieldUi TrainingGroup VideoContent", "go TrainingGroup", "FieldUi TrainingGroup+")]
    [InlineData("FieldUi Popup TrainingGroup VideoContent", "go Popup", "FieldUi TrainingGroup VideoContent Popup+")]
    [InlineData("FieldUi TrainingGroup VideoContent", "clear", "FieldUi VideoContent")]
    [InlineData("Intro", "clear", "Intro")]
    [InlineData("Community FieldUi", "clear", "FieldUi")]
    [InlineData("", "clear", "")]
    [InlineData("FieldUi TrainingGroup TakePhoto", "behind SaveCreation", "FieldUi TrainingGroup SaveCreation+ TakePhoto")]
    [InlineData("FieldUi TrainingGroup SaveCreation TakePhoto", "behind TrainingGroup", "FieldUi TrainingGroup TakePhoto")]
    [InlineData("FieldUi TrainingGroup Popup", "behind VideoContent", "FieldUi VideoContent+ TrainingGroup Popup")]
    [InlineData("FieldUi TrainingGroup", "behind TrainingGroup", "FieldUi TrainingGroup")]
    [InlineData("LocalUserCreationOverview", "behind SaveCreation", "SaveCreation+ LocalUserCreationOverview")]
    [InlineData("FieldUi WeeklyChallenge LocalUserCreationOverview", "main Community", "Community+ LocalUserCreationOverview")]
    [InlineData("FieldUi Popup", "popup", "FieldUi Popup+ Popup")]
    public void Screens_are_put_in_the_right_place_of_the_history(string before, string step, string after)
    {
        foreach (var type in Types(before)) model.AddScreenHistory(type, TransitionConfigType.None, TransitionConfigType.None, null);
        var (verb, screen) = step.Split(' ') is [var first, var name] ? (first, Enum.Parse<UiScreenType>(name)) : (step, default);
        var marked = new TestScreen.Parameters();
        switch (verb)
        {
            case "go": model.AddScreenHistory(screen, TransitionConfigType.None, TransitionConfigType.None, marked); break;
            case "behind": model.AddViewBehindToHistory(screen, false, marked); break;
            case "main": model.AddViewBehindToHistory(screen, true, marked); break;
            case "popup": model.AddPopupHistory(TransitionConfigType.None, TransitionConfigType.None, marked); break;
            default: model.ClearHistory(); break;
        }
        Assert.Equal(after, string.Join(' ',
            model.ScreenHistory.Select(entry => entry.UiScreenType + (entry.Parameters == marked ? "+" : ""))));
    }

    [Theory]
    [InlineData("", 0, 0, 0, 0)]
    [InlineData("FieldUi", UiScreenType.FieldUi, 0, 0, 0)]
    [InlineData("FieldUi TrainingGroup", UiScreenType.TrainingGroup, UiScreenType.FieldUi, UiScreenType.FieldUi, UiScreenType.FieldUi)]
    [InlineData("Community PlayCenter", UiScreenType.PlayCenter, UiScreenType.Community, UiScreenType.Community, UiScreenType.PlayCenter)]
    [InlineData("FieldUi Popup TakePhoto", UiScreenType.TakePhoto, UiScreenType.Popup, UiScreenType.FieldUi, UiScreenType.FieldUi)]
    public void Current_and_previous_screens_are_found_in_any_history(string history, UiScreenType current, UiScreenType previous,
        UiScreenType lastNonPopup, UiScreenType lastMain)
    {
        foreach (var type in Types(history)) model.AddScreenHistory(type, TransitionConfigType.None, TransitionConfigType.None, null);
        Assert.Equal((current, previous, lastNonPopup, lastMain),
            (model.CurrentScreenType, model.PreviousScreenType, model.LastNonPopupScreenType, model.LastMainScreenType));
        Assert.Equal(previous, model.EnteredFromScreenType);
    }

    [Fact]
    public void A_screen_that_a_link_has_led_away_from_is_opened_anew_above_the_link()
    {
        TestScreen.Parameters link = new() { IsFromLink = true }, anew = new();
        Go(UiScreenType.FieldUi, null);
        Go(UiScreenType.DeviceRoster, new());
        Go(UiScreenType.TrainingGroup, link);
        Go(UiScreenType.DeviceRoster, anew);
        Assert.Equal(Types("FieldUi TrainingGroup DeviceRoster"), model.ScreenHistory.Select(entry => entry.UiScreenType));
        Go(UiScreenType.TrainingGroup, link); // back
        Assert.Equal(Types("FieldUi TrainingGroup"), model.ScreenHistory.Select(entry => entry.UiScreenType));

        void Go(UiScreenType screen, TestScreen.Parameters? parameters) =>
            model.AddScreenHistory(screen, TransitionConfigType.None, TransitionConfigType.None, parameters);
    }

    [Fact]
    public void Observers_are_notified_of_changes_and_may_leave_during_a_notification()
    {
        Action<INavigationView>? add = null, remove = null;
        model.InitObserver(ref add, ref remove);
        var (leaving, staying) = (new Observer(), new Observer());
        leaving.Then = () => remove!(leaving);
        add!(leaving);
        leaving.Heard = 0;
        add(leaving);
        add(staying);

        model.SetActiveField(true);
        model.SetActiveField(true);
        model.SetFieldInputBlock(true);
        model.SetFieldInputBlock(true);
        model.SetIsInTransition(true);
        Assert.Equal(1 + 3, staying.Heard); // 1 for joining, 1 for the active field, 2 for its input block
        Assert.Equal(1, leaving.Heard);
    }

    private static IEnumerable<UiScreenType> Types(string names) =>
        names.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Enum.Parse<UiScreenType>);

    private sealed class Observer : INavigationView
    {
        public int Heard;
        public Action? Then;

        public void UpdateModel(INavigationModel navigationModel)
        {
            Heard++;
            Then?.Invoke();
        }
    }
}
