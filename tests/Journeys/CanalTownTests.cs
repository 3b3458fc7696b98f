using App.Data;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Moments.Bags;
using ProductGlue.Progress;

namespace Journeys;

public sealed class CanalTownTests
{
    /// <summary>Each child has a device of its own, on which the other half was never built.</summary>
    [Theory]
    [InlineData("tablet", "North Quay", "1 2 3 4")]
    [InlineData("phone", "South Quay", "5 6 7 8 9")]
    public void Two_children_build_a_half_each_and_push_them_together_with_their_own_bags_only(string device, string half, string bags)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        Assert.Equal(bags, string.Join(' ', BagsOpenedFor(journey, half)));
        journey.Keep("half-" + device);
        journey.Tap("TimelineView_CloseButtonId");
        BuildTests.WaitForField(journey);
        Assert.Empty(BagsOpenedFor(journey, "Canal Town"));
        journey.Keep("together-" + device);
    }

    private static List<string> BagsOpenedFor(Journey journey, string path)
    {
        var bags = new List<string>();
        BuildTests.Begin(journey, set: 81501, path: path);
        TestingInterface.Open().ToggleSkipTransitions(true);
        for (var presses = 0; !Kept().IsCompleted(); presses++)
        {
            Assert.True(presses < 400, $"{path} has no end after step {Kept().savedStepIndex}.");
            journey.Tap("Next");
            HandClock.Advance(0.5);
            if (Scenes.FindAny<BagVisualizerPresentation>() is not { } bag || !bag.IsShowing()) continue;
            var number = bag.Object.AllBelow<Label>().Single(static label => int.TryParse(label.Text, out _)).Text;
            if (!bags.Contains(number)) bags.Add(number);
        }
        return bags;

        PathProgressSettings Kept() => new SkuProgressHelper(BuildingProgress.UserId).GetProgress("81501")!.GetPath("model", path);
    }
}
