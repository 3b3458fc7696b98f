using InstructionsLibrary.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ModelToolkit.Drafts;
using ModelToolkit.Queries;

namespace InstructionsPlatform.StepChanges;

/// <param name="openedBags">The list to which each opened bag is added. Pass the list of the stored progress to keep it.</param>
public sealed class BagService(TimelineData data, IInstructionsTimeline timeline, List<int>? openedBags = null) : IBagService
{
    private readonly List<int> openedBags = openedBags ?? [];

    /// <remarks>The last step only shows the finished model. A builder who has skipped a bag needs it no more there.</remarks>
    public int GetBagIndexToShow(BiStep biStep) => biStep is { IsLastInCurrentTimeline: true, HasEopContent: false }
        ? 0
        : biStep.Bags.Find(bag => bag > 0 && !openedBags.Contains(bag) && data.BagBricksInfoMap.ContainsKey(bag));

    public IReadOnlyList<BrickInfo> GetBricksForBag(int bagNumber) => data.BagBricksInfoMap.GetValueOrDefault(bagNumber) ?? [];

    public void MarkBagAsOpened(int bagNumber)
    {
        if (!openedBags.Contains(bagNumber)) openedBags.Add(bagNumber);
    }

    public IReadOnlyList<BrickInfo> GetLooseBricks(BiStep biStep)
    {
        if (data.LooseBricks.Count == 0) return [];
        var steps = timeline.Timeline;
        var closed = data.BagBricksInfoMap.Keys.Except(openedBags).Except(biStep.Bags).ToHashSet();
        var start = Math.Max(0, IndexOf(0, biStep.Bags));
        var end = IndexOf(biStep.IndexInCurrentTimeline, closed);
        // The last step only shows the finished model.
        var used = steps.Take(end < 0 ? steps.Count - 1 : end).Skip(start).OfType<BiStep>().SelectMany(static step => step.Bricks)
            .Select(static brick => brick.Brick).ToList();
        return [.. data.LooseBricks.Where(loose => used.FindIndex(brick => IsSame(brick, loose.Brick)) is var at && at >= 0 && Take(at))];

        bool Take(int at)
        {
            used.RemoveAt(at);
            return true;
        }

        int IndexOf(int from, ICollection<int> bags)
        {
            for (var at = from; at < steps.Count; at++)
                if (steps[at] is BiStep step && step.Bags.Exists(bags.Contains)) return at;
            return -1;
        }
    }

    /// <summary>Whether the two bricks are indistinguishable for the builder.</summary>
    private static bool IsSame(Brick a, Brick b) => a.Design.Id == b.Design.Id
        && (a == b || !string.IsNullOrEmpty(a.ItemNos) && a.ItemNos == b.ItemNos || a.UniqueEOPTag() == b.UniqueEOPTag());
}
