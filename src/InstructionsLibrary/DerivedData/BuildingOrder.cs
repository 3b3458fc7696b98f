using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.DerivedData;

/// <summary>Numbers the steps as they are built, sub-builds before the step that uses them, and generates the views in that
/// order.</summary>
internal sealed class BuildingOrder(BuildingInstruction instruction, ViewGenerator views)
{
    private readonly List<(SubBuild SubBuild, int Start, int End)> ranges = [];

    public void Generate()
    {
        Visit(instruction.RootSubBuild);

        // The steps of a sub-build lie side by side in the whole order: all share one array.
        var steps = instruction.ChronologicalSteps.ToArray();
        foreach (var (subBuild, start, end) in ranges) subBuild.ChronologicalSteps = new ArraySegment<Step>(steps, start, end - start);
    }

    private void Visit(SubBuild subBuild)
    {
        QbxfLoader.CheckDepth();
        var order = instruction.ChronologicalSteps;
        var start = order.Count;
        foreach (var step in subBuild.Steps)
        {
            foreach (var nested in step.SubBuilds) Visit(nested);
            step.ChronologicalIndex = order.Count;
            order.Add(step);
            views.Generate(step.View);
            foreach (var extra in step.ExtraViews) views.Generate(extra.View);
            foreach (var end in step.EndOnHighViews) views.Generate(end.View);
            foreach (var realSize in step.RealSizeViews) views.Generate(realSize.View);
        }
        foreach (var opening in subBuild.StartImageViews) views.Generate(opening.View);
        ranges.Add((subBuild, start, order.Count));
    }
}
