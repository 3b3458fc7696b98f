/*
 * Tests how BagService picks the bag to open for a step, remembers opened bags and chooses the
 * loose parts to lay beside one. Step and Service build a small timeline from numbered bricks, and
 * Service hands back the timeline whose entries the tests pass to the service. The opened list
 * belongs to the caller: the service reads it to skip bags and adds to it in MarkBagAsOpened.
 */
using Engine;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Timeline;
using InstructionsPlatform.Timeline;
using ModelToolkit.Drafts;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Tests.StepChanges;

public sealed class BagTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    /// <summary>
    /// Nine bricks with the ids b1 to b9, so brick number n stands at index n - 1.
    /// </summary>
    private readonly Brick[] bricks = [
        .. SmallModel.Read(
            $"""<Step uuid="1">{string.Concat(Enumerable.Range(1, 9).Select(static n => $"""<In brickRef="b{n}"/>"""))}</Step>""")
            .BuildingInstructions[0].RootSubBuild.GetBricks()];

    public void Dispose() => run.Dispose();

    /// <summary>
    /// The first bag of the step that is not in the opened list wins, and 0 means none: bags 2 and
    /// 3 with 2 opened give 3.
    /// </summary>
    [Theory]
    [InlineData(new int[0], new int[0], 0)]
    [InlineData(new[] { 0 }, new int[0], 0)]
    [InlineData(new[] { 2, 3 }, new[] { 2 }, 3)]
    [InlineData(new[] { 2 }, new[] { 2 }, 0)]
    [InlineData(new[] { 7, 3 }, new int[0], 3)] // the set has no bag 7
    public void A_step_opens_the_first_bag_that_is_closed(int[] bags, int[] opened, int expected) =>
        Assert.Equal(expected, Service([new CustomBiStep(new CustomViewInfo()) { Bags = [.. bags] }], [.. opened], out var steps)
            .GetBagIndexToShow((BiStep)steps.Timeline[0]));

    [Fact]
    public void No_bag_is_opened_for_the_finished_model()
    {
        var service = Service([Step([2], 1), Step([2])], [], out var steps);
        // Both steps name the unopened bag 2, and the second must still give 0.
        steps.Timeline[1].IsLastInCurrentTimeline = true;
        Assert.Equal(2, service.GetBagIndexToShow((BiStep)steps.Timeline[0]));
        Assert.Equal(0, service.GetBagIndexToShow((BiStep)steps.Timeline[1]));
    }

    [Fact]
    public void Opened_bags_stand_once_in_the_builders_own_list()
    {
        var opened = new List<int>();
        var service = Service([Step([1])], opened, out var steps);
        service.MarkBagAsOpened(1);
        service.MarkBagAsOpened(1);
        Assert.Equal([1], opened);
        Assert.Equal(0, service.GetBagIndexToShow((BiStep)steps.Timeline[0]));
    }

    [Fact]
    public void Loose_parts_lie_beside_the_bag_with_which_they_are_used()
    {
        // Two of the loose parts are of the same kind as a brick that is used with the first bag.
        bricks[6].Design = bricks[5].Design = bricks[0].Design;
        (bricks[0].ItemNos, bricks[5].ItemNos, bricks[6].ItemNos) = ("7", "7", "7");
        // Steps 0 and 1 use b1 and b2 with bag 1. For b1 the service takes b6, the first loose
        // part of its kind, and leaves b7, as one is enough. Steps 2 to 4 use b3, b4 and b5 with
        // bag 2.
        var service = Service([Step([1], 1), Step([1], 2), Step([2], 3), Step([2], 4), Step([2], 5)], [], out var steps,
            loose: [6, 7, 2, 3, 4, 5]);
        Assert.Equal(["b6", "b2"], Loose(0));
        Assert.Equal(["b6", "b2"], Loose(1));
        service.MarkBagAsOpened(1);
        Assert.Equal(["b3", "b4"], Loose(2)); // the last step adds no loose parts

        IEnumerable<string?> Loose(int step) =>
            service.GetLooseBricks((BiStep)steps.Timeline[step]).Select(info => info.Brick.PersistentId);
    }

    private CustomBiStep Step(int[] bags, params int[] numbers) =>
        new(new CustomViewInfo())
        {
            Bags = [.. bags],
            Bricks = [.. SmallModel.PutIntoScene(numbers.Select(number => bricks[number - 1])).Values],
        };

    private BagService Service(TimelineStep[] steps, List<int> opened, out IInstructionsTimeline timeline, params int[] loose)
    {
        foreach (var (index, step) in steps.Index()) step.IndexInCurrentTimeline = index;
        timeline = new InstructionsTimeline([.. steps], isShallow: false);
        // Only bags 1 to 3 exist here, with empty brick lists, which makes the 7 in the first test
        // an unknown bag.
        var data = new TimelineData
        {
            BagBricksInfoMap = new[] { 1, 2, 3 }.ToDictionary(bag => bag, _ => new List<BrickInfo>()),
            LooseBricks = [.. loose.Select(number => new BrickInfo(bricks[number - 1], null!))],
        };
        return new(data, timeline, opened);
    }
}
