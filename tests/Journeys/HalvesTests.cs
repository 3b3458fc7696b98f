using App;
using App.UI.Navigation;
using App.ZORV;
using Engine.Devices;
using Engine.Injection;
using Engine.Time;
using ProductGlue.DataStorage;

namespace Journeys;

/// <summary>Two children build one half of a town each, on devices of their own, and push the halves together.</summary>
public sealed class HalvesTests
{
    [Theory]
    [InlineData("tablet", "north", "North Quay", "1 2 3 4")]
    [InlineData("phone", "south", "South Quay", "5 6 7 8 9")]
    public void Each_child_opens_only_the_bags_of_its_own_half(string device, string exercise, string path, string bags)
    {
        using var journey = new Journey(DeviceModel.ByName(device), link: $"https://companion.example/go/371/81501/build/{exercise}");
        WaitForSet(journey);
        Build(journey, exercise, path);
        Assert.Equal(bags, OpenedBags());

        Build(journey, "town", "Canal Town");
        Assert.Equal(bags, OpenedBags()); // the other half's bags are open already, on the other device
    }

    private static void Build(Journey journey, string exercise, string path)
    {
        journey.Tap(exercise);
        journey.WaitFor("the first step", static () => BuildTests.IsBuilding);
        for (var presses = 0; !Progress().GetPath("model", path).IsCompleted(); presses++)
        {
            Assert.True(presses < 400, $"{path} has no end after step {Progress().GetPath("model", path).savedStepIndex}.");
            journey.Tap("Next");
            HandClock.Advance(1);
        }
        journey.Tap("TimelineView_CloseButtonId");
        WaitForSet(journey);
    }

    private static SkuProgressSettings Progress() => new SkuProgressHelper(ZORVLauncher.UserId).GetProgress("81501")!;
    private static string OpenedBags() => string.Join(' ', Progress().openedBagsList!.Order());

    private static void WaitForSet(Journey journey) => journey.WaitFor("the set's page", static () =>
        Services.Current?.Find<INavigationController>()?.CurrentScreenType == UiScreenType.TrainingGroup && !Journey.IsChangingScreen);
}
