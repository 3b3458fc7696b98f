using App.UI.Debugging;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;

namespace Journeys;

public sealed class DeveloperTests
{
    [Fact]
    public void Developers_open_any_set_from_their_menu_and_children_never_see_it()
    {
        using (var journey = new Journey(isForDevelopers: true))
        {
            journey.Find("Intro/Start");
            Assert.Null(Scenes.FindObject("Developer menu"));
            PressControlD();
            journey.Find("Developer menu");
            journey.Keep("developers");
            journey.Tap("81201");
            journey.WaitFor("the set's page",
                static () => Services.Current!.Get<INavigationController>().CurrentScreenType == UiScreenType.TrainingGroup);
            Assert.Null(Scenes.FindObject("Developer menu"));
        }
        using var child = new Journey();
        child.Find("Intro/Start");
        PressControlD();
        Assert.Null(Scenes.FindAny<DebugMenu>(Inactive.Include));
    }

    private static void PressControlD()
    {
        Hand.Hold(Key.LeftControl);
        Hand.Strike((int)Key.D);
        Hand.LetGo(Key.LeftControl);
    }
}
