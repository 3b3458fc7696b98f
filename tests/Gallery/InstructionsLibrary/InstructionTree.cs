/*
 * Turns a loaded building experience into a flat list of lines, where depth stands for the
 * nesting. Describe makes a fresh tree, whose constructor reads the names of bricks and colours
 * from the packaged table, and then appends the instructions, the bags and the cameras in that
 * order. The Add overloads call one another downwards, from instruction to sub-build to step to
 * bricks, and write to the one shared list, so the order of the calls is the order of the output.
 */
using System.Text.Json;
using Engine.Content;
using Engine.Maths;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace Gallery.InstructionsLibrary;

/// <summary>One line of the tree.</summary>
/// <param name="Colour">The colour of a brick; null for stickers.</param>
internal sealed record TreeLine(int Depth, string Text, string Details = "", bool IsBrick = false, Color? Colour = null);

/// <summary>The contents of an instruction file, in building order.</summary>
internal sealed class InstructionTree
{
    /// <summary>
    /// Sub-builds contain steps that contain sub-builds, so the recursion needs an end: a sub-build
    /// at depth 20 still gets its own line, then an ellipsis at 21 in place of its steps.
    /// </summary>
    private const int Deepest = 20;

    private readonly JsonElement table = JsonDocument.Parse(File.ReadAllBytes(Packaged.File("bricks.json")!)).RootElement;
    private readonly Dictionary<int, string> kinds;
    private readonly Dictionary<int, (string Name, Color Colour)> colours;
    private readonly List<TreeLine> lines = [];

    private InstructionTree()
    {
        // Bricks and stickers share one dictionary, and ToDictionary throws on a repeated key, so
        // a design number may occur only once across both lists.
        kinds = table.GetProperty("bricks").EnumerateArray().Concat(table.GetProperty("stickers").EnumerateArray())
            .ToDictionary(brick => brick.GetProperty("design").GetInt32(), brick => brick.GetProperty("kind").GetString()!);
        colours = table.GetProperty("colours").EnumerateArray().ToDictionary(colour => colour.GetProperty("id").GetInt32(),
            colour => (colour.GetProperty("name").GetString()!, Color.Hex(colour.GetProperty("hex").GetString()!)));
    }

    public static IReadOnlyList<TreeLine> Describe(BuildingExperience file)
    {
        var tree = new InstructionTree();
        foreach (var instruction in file.BuildingInstructions) tree.Add(instruction);
        tree.Add(file.Bags);
        tree.AddCameras(file);
        return tree.lines;
    }

    private void Add(BuildingInstruction instruction)
    {
        lines.Add(new(0, $"Instruction \"{instruction.Name}\"", Count(instruction.ChronologicalSteps.Count, "step")));
        Add(instruction.RootSubBuild, 1);
        // Ranges follow the whole tree of sub-builds but stand at depth 1, beside the root
        // sub-build.
        foreach (var range in instruction.VisibilityRanges)
            lines.Add(new(1, $"\"{range.Name}\"",
                $"{Count(range.Bricks.Count, "brick")} {range.State.ToString().ToLowerInvariant()} " +
                    $"in steps {Number(range.StartStep)} to {Number(range.EndStep)}"));

        // The index counts from zero and people count from one, so index 0 reads as step 1; a
        // range with an open end shows a question mark.
        static string Number(Step? step) => step is null ? "?" : $"{step.ChronologicalIndex + 1}";
    }

    private void Add(SubBuild subBuild, int depth)
    {
        var times = subBuild.Multiplier > 1 ? $", built {subBuild.Multiplier} times" : "";
        lines.Add(new(depth, $"Sub-build \"{subBuild.Name}\"", Count(subBuild.Steps.Count, "step") + times));
        if (depth == Deepest)
        {
            lines.Add(new(depth + 1, "…"));
            return;
        }
        foreach (var step in subBuild.Steps)
        {
            // Nested sub-builds go before the line of the step that holds them, because they must
            // be finished before that step can use them.
            foreach (var nested in step.SubBuilds) Add(nested, depth + 1);
            lines.Add(new(depth + 1, $"{step.ChronologicalIndex + 1}  {step.Name}", Describe(step)));
            Add(step.InBricks.Select(into => into.Brick), depth + 2);
        }
    }

    private static string Describe(Step step)
    {
        var view = step.View;
        (int Count, string Name)[] extras =
        [
            (step.MultiBuilds.Count, "copy"), (view.Explosions.Count, "explosion"),
            (view.StraightFunctionArrows.Count + view.ArcFunctionArrows.Count + view.BarrelFunctionArrows.Count, "function arrow"),
            (step.ExtraViews.Count + step.RealSizeViews.Count + step.EndOnHighViews.Count, "further view"),
            (step.Behaviors.Count, "behaviour"),
        ];
        // Kinds with a count of zero drop out, while the camera is appended after the filter and
        // so ends the text even when nothing else is left.
        return string.Join(", ", extras.Where(extra => extra.Count > 0).Select(extra => Count(extra.Count, extra.Name))
            .Append(view.Camera.Name ?? "camera"));
    }

    private void Add(BagStructure bags)
    {
        lines.Add(new(0, "Bags"));
        foreach (var bag in bags.Numbered) Add($"Bag {bag.Number}", bag);
        foreach (var bag in bags.ColorSorted) Add($"Colour bag {bag.Number}", bag);
        foreach (var bag in bags.Excluded) Add("Left out", bag);
        Add("Loose", bags.Loose);

        // This local function hides the class's own Add methods by name, so the call inside needs
        // "this." to reach the one for bricks.
        void Add(string name, Bag bag)
        {
            lines.Add(new(1, name, Count(bag.Bricks.Count, "brick")));
            this.Add(bag.Bricks, 2);
        }
    }

    private void AddCameras(BuildingExperience file)
    {
        lines.Add(new(0, "Cameras"));
        var steps = file.BuildingInstructions.SelectMany(instruction => instruction.ChronologicalSteps);
        // Groups keep the order in which cameras first appear, and steps whose camera has no name
        // fall together under a null key.
        foreach (var camera in steps.GroupBy(step => step.View.Camera.Name))
        {
            var first = camera.First().View.Camera;
            var place = first.Transformation.Position.Value;
            lines.Add(new(1, camera.Key ?? "camera", FormattableString.Invariant(
                $"{Count(camera.Count(), "step")}, {first.HorizontalFieldOfView}° wide, first at {place:0.#}")));
        }
    }

    private void Add(IEnumerable<Brick> bricks, int depth)
    {
        // Bricks are the same when design and colour agree; the colour is that of the first
        // surface of the first part, or null for a brick without parts.
        foreach (var same in bricks.GroupBy(brick =>
            (brick.Design.Id, Colour: brick.Parts.FirstOrDefault()?.Surfaces.FirstOrDefault().ColorId)))
        {
            var kind = kinds.GetValueOrDefault(same.Key.Id, $"Design {same.Key.Id}");
            // A null colour is looked up as 0, and a number that the table lacks leaves the line
            // without colour name and colour.
            var known = colours.TryGetValue(same.Key.Colour ?? 0, out var colour);
            lines.Add(new(depth, $"{same.Count()} × {kind}", known ? colour.Name : "", IsBrick: true, known ? colour.Colour : null));
        }
    }

    /// <summary>
    /// One stays singular and zero is plural; a final y becomes "ie" before the s, so 2 and "copy"
    /// give "2 copies".
    /// </summary>
    private static string Count(int count, string name) =>
        count == 1 ? $"1 {name}" : $"{count} {(name.EndsWith('y') ? name[..^1] + "ie" : name)}s";
}
