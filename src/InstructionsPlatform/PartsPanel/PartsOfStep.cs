using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.PartsPanel;

/// <summary>The list of parts for a step, and the view that shows them if they are already assembled.</summary>
internal readonly record struct PartsOfStep(IReadOnlyList<ElementOverviewGroupEntry> Entries, ViewInfo? View)
{
    /// <param name="countsBricks">Whether equal bricks are combined into one entry with their number.</param>
    public static PartsOfStep Of(BiStep step, bool countsBricks)
    {
        var (entries, view) = (new List<ElementOverviewGroupEntry>(), (ViewInfo?)null);
        SceneBrick[] bricks = [.. step.EopBricks.Where(brick => !step.DisabledBricks.Contains(brick) && !brick.IsGone)];
        if (!step.IsMiniBuild)
            entries.AddRange(countsBricks
                ? bricks.GroupBy(SceneBrickExtensions.GetGroupKey)
                    .Select(same => new ElementOverviewGroupEntry(step, same.First(), same.Count()))
                : bricks.Select(brick => new ElementOverviewGroupEntry(step, brick, 1)));

        // Copies of the same sub-build are combined into one entry.
        foreach (var one in step.SubBuilds.Where(static one => !one.IsMultiBuild)) Add(one, 1, ElementOverviewGroupType.SimpleBuild);
        foreach (var one in step.SubBuilds.Where(static one => one.IsMultiBuild).DistinctBy(static one => one.Id ?? one.Name))
            Add(one, one.Multiplier, ElementOverviewGroupType.MultiBuild);

        if (step.IsMiniBuild)
        {
            if (step is { HasSpecialEop: true, ExtraViews: [var special, ..] }) view = special;
            if (bricks.Length > 0) entries.Add(new(step, bricks, 1, ElementOverviewGroupType.MiniBuild));
        }
        return new(entries, view ?? step.MainView);

        void Add(SubBuildInfo built, int count, ElementOverviewGroupType type)
        {
            if (built.LastBiStep is not { } last) return;
            var here = step.CurrentView.ActiveBricks.ToHashSet();
            SceneBrick[] shared = [.. last.CurrentView.ActiveBricks.Where(here.Contains)];
            if (shared.Length == 0) return;
            view = last is { HasSpecialEop: true, ExtraViews: [var special, ..] } ? special : step.MainView;
            entries.Add(new(step, shared, count, type));
        }
    }
}
