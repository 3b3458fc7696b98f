using App;
using App.Data;
using App.Instructions;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Time;
using InstructionsPlatform.Moments.Swap;
using ProductGlue.Progress;

namespace Journeys;

public sealed class SwapTests
{
    private static PathProgressSettings Progress =>
        new SkuProgressHelper(BuildingProgress.UserId).GetProgress("81304")!.GetPath("model", "Duck or Boat");

    [Fact]
    public void The_same_bricks_become_a_duck_and_then_a_boat()
    {
        using var journey = new Journey();
        journey.Tap("Intro/Start");
        BuildTests.WaitForField(journey);
        foreach (var model in new[] { "Duck", "Boat" })
        {
            Assert.True(Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.Zorv,
                new ZORVParameters(81304, "model", "Duck or Boat", false, UiScreenType.FieldUi, UiScreenType.FieldUi, null)));
            journey.WaitFor("the choice", () => Engine.Objects.Scenes.FindAny<SwapSelectorPresentation>() is not null);
            HandClock.Advance(2);
            journey.Tap($"Swap_Config_{model}_End");
            HandClock.Advance(5);
            journey.Keep($"swap-{model}");
            journey.Tap("Start");
            journey.WaitFor("the first step", () => BuildTests.IsBuilding && Progress is { savedStepIndex: 0, totalSteps: 3 });
            while (!Progress.IsCompleted())
            {
                journey.Tap("Next");
                HandClock.Advance(3);
            }
            journey.Tap("Next");
            BuildTests.WaitForField(journey);
        }
    }
}
