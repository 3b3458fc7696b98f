using System.Numerics;
using System.Text.Json;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace SetChecks;

/// <summary>Builds a set from its file, step by step, and reports what would not work with real bricks on a table.</summary>
internal sealed class Checker
{
    private const float Near = 0.03f;

    private readonly BuildingExperience file;
    private readonly Dictionary<Brick, Body> bodies = [];
    private readonly List<string> faults = [];

    public Checker(BuildingExperience file, string table)
    {
        this.file = file;
        var kinds = JsonDocument.Parse(File.ReadAllText(table)).RootElement.GetProperty("bricks").EnumerateArray()
            .ToDictionary(kind => kind.GetProperty("design").GetInt32());
        var bricks = file.Bags.Numbered.Append(file.Bags.Loose).SelectMany(bag => bag.Bricks).ToList();
        foreach (var brick in bricks)
            if (!bodies.TryAdd(brick, new(brick, kinds.GetValueOrDefault(brick.Design.Id))))
                faults.Add($"{brick.PersistentId} is in two bags");
    }

    public Body BodyOf(Brick brick) => bodies[brick];

    public IReadOnlyList<string> Check()
    {
        var built = new HashSet<Brick>();
        foreach (var instruction in file.BuildingInstructions)
        {
            var all = BricksOf(instruction.RootSubBuild).ToList();
            if (all.Distinct().Count() != all.Count) faults.Add($"{instruction.Name}: a brick comes twice");
            built.UnionWith(all);
            var standing = all.Select(brick => bodies[brick]).ToList();
            FindOverlaps(standing);
            Build(instruction.RootSubBuild, [.. standing]);
            CheckRanges(instruction);
        }
        foreach (var brick in bodies.Keys.Where(brick => !built.Contains(brick)))
            faults.Add($"{brick.PersistentId} is in a bag, but never built in");
        if (!file.BuildingInstructions.SelectMany(each => each.ChronologicalSteps).Any(step => step.EndOnHighViews.Count > 0))
            faults.Add("It ends without a closing view");
        return faults;
    }

    public static IEnumerable<Brick> BricksOf(SubBuild subBuild) => subBuild.Steps.SelectMany(BricksOf);

    public static IEnumerable<Brick> BricksOf(Step step) =>
        [.. step.SubBuilds.SelectMany(BricksOf), .. step.InBricks.Select(put => put.Brick),
            .. step.MultiBuilds.SelectMany(copy => copy.Bricks)];

    private void Build(SubBuild subBuild, List<Body> model)
    {
        var standing = new List<Body>();
        var seen = new HashSet<Body>();
        var isAnotherModel = false; // whether the instruction builds another model from the existing bricks
        foreach (var step in subBuild.Steps)
        {
            foreach (var nested in step.SubBuilds) Build(nested, model);
            var where = $"step {step.ChronologicalIndex + 1} \"{step.Name}\"";
            var added = BricksOf(step).Select(brick => bodies[brick]).ToList();
            var before = standing.ToList();
            standing.AddRange(added);
            isAnotherModel |= before.Count > 0 && step.Name is { } name && name.Contains("Swap_Config") && name.Contains("_Start");
            if (isAnotherModel) continue;
            var gone = AwayIn(step).Union(step.View.RemovedBricks!.Select(each => bodies[each.Brick])).ToList();
            if (seen.Overlaps(gone)) faults.Add($"{where}: {gone.Find(seen.Contains)} vanishes from the model");
            seen.UnionWith(standing.Except(gone));
            var isTaken = step.Behaviors.Exists(behavior => behavior.Name == "noEOP");
            var isMoment = step.RightVsWrong || step.Customization || step.RealSizeViews.Count > 0;

            if (step.InBricks.Count > 0 && (step.SubBuilds.Count > 0 || isMoment)) faults.Add($"{where} brings bricks of its own");
            if (added.Count == 0
                && !isMoment
                && step.EndOnHighViews.Count == 0
                && step.View.Explosions.Count == 0
                && step.View.ArcFunctionArrows.Count + step.View.BarrelFunctionArrows.Count + step.View.StraightFunctionArrows.Count == 0)
                faults.Add($"{where} does nothing");
            if (step.InBricks.Count > 12 && !isTaken) faults.Add($"{where} has {step.InBricks.Count} bricks");
            if (step.View.Explosions.Exists(explosion => !HasArrows(explosion))) faults.Add($"{where} moves bricks without an arrow");

            // Before it is mounted, a sub-build stands on the table.
            var turn = step.View.ModelTransformation.ToMatrix();
            var table = standing.Count == 0 ? 0 : standing.Min(body => body.Lowest(turn));
            foreach (var loose in Loose(standing, body => body.Lowest(turn) < table + Near).Where(added.Contains))
                faults.Add($"{where}: nothing holds {loose}");
            if (subBuild.Parent is not null && step.LocalIndex > 0 && Loose(standing, body => body == standing[0]).Any())
                faults.Add($"{where}: \"{subBuild.Name}\" is still in pieces");
            var coming = PiecesOf(step).SelectMany(piece => piece).Concat(step.InBricks.Select(put => bodies[put.Brick])).ToList();
            if (isTaken || isMoment || coming.Count == 0) continue;
            CheckWays(where, step, [.. standing.Except(coming)], table + Near, turn);
            CheckView(where, step, standing, coming);
        }
        if (subBuild.Parent is null || standing.Count == 0) return;
        foreach (var loose in Loose(standing, body => body == standing[0]))
            faults.Add($"\"{subBuild.Name}\" falls apart when lifted: {loose}");
    }

    private static bool HasArrows(Explode explosion) =>
        explosion.ExplodedParts.Exists(part => part.Arrows.Count > 0) || explosion.Explosions.Exists(HasArrows);

    private static IEnumerable<Body> Loose(List<Body> standing, Func<Body, bool> isHeld)
    {
        var there = standing.ToHashSet();
        var held = new HashSet<Body>(standing.Where(isHeld));
        var next = new Stack<Body>(held);
        while (next.TryPop(out var body))
            foreach (var neighbour in body.Neighbours)
                if (there.Contains(neighbour) && held.Add(neighbour)) next.Push(neighbour);
        return standing.Where(body => !held.Contains(body));
    }

    /// <summary>Reports bricks that overlap, and records which bricks hold each other.</summary>
    private void FindOverlaps(List<Body> all)
    {
        var sockets = all.SelectMany(body => body.Sockets.Select(socket => (body, socket))).ToLookup(each => Cell(each.socket.Position, 0));
        var cells = new Dictionary<(int, int, int), List<Body>>();
        foreach (var body in all)
            foreach (var cell in body.Cells)
                if (cells.TryGetValue(cell, out var there)) there.Add(body);
                else cells[cell] = [body];

        foreach (var body in all) body.Neighbours.Clear();
        foreach (var body in all)
        {
            if (body.Below is { } below && bodies.TryGetValue(below, out var carrier)) Join(body, carrier);
            foreach (var knob in body.Knobs)
            {
                var isIn = new HashSet<Body>();
                for (var i = 0; i < 8; i++)
                    foreach (var (other, socket) in sockets[Cell(knob.Position, i)])
                        if (other != body && Vector3.Distance(socket.Position, knob.Position) < Near
                            && Vector3.Dot(socket.Up, knob.Up) > 0.999f && isIn.Add(other)) Join(body, other);
                var tip = knob.Position + knob.Up * 0.1f;
                foreach (var other in cells.GetValueOrDefault(Body.CellOf(tip)) ?? [])
                    if (other != body && !isIn.Contains(other) && other.Holds(tip)) faults.Add($"A knob of {body} is within {other}");
            }
        }
        foreach (var (a, b) in cells.Values.SelectMany(there => there.SelectMany((a, i) => there.Skip(i + 1).Select(b => (a, b))))
            .Distinct())
            if (a.Overlaps(b)) faults.Add($"{a} and {b} overlap");

        static void Join(Body a, Body b)
        {
            a.Neighbours.Add(b);
            b.Neighbours.Add(a);
        }

        // The cell that contains a place, or one of the seven other cells nearest to it.
        static (int, int, int) Cell(Vector3 at, int corner)
        {
            return (Along(at.X, corner & 1), Along(at.Y, corner >> 1 & 1), Along(at.Z, corner >> 2));
            static int Along(float at, int next)
            {
                var cell = MathF.Floor(at * 5);
                return (int)cell + next * (at * 5 - cell < 0.5f ? -1 : 1);
            }
        }
    }

    /// <summary>
    /// Checks that each brick, and each sub-build as a whole, can be moved straight along its knobs, with room for two fingers.
    /// </summary>
    private void CheckWays(string where, Step step, List<Body> before, float table, Matrix4x4 turn)
    {
        var away = AwayIn(step);
        var standing = before.Where(body => !away.Contains(body)).ToList();
        List<List<Body>> coming = [.. step.InBricks.Select(put => new List<Body> { bodies[put.Brick] }), .. PiecesOf(step)];
        coming.RemoveAll(group => group[0].Below is not null);
        while (coming.Count > 0)
        {
            var next = coming.Find(CanCome);
            if (next is null)
            {
                faults.Add($"{where}: no way in for {coming[0][0]}");
                return;
            }
            coming.Remove(next);
            standing.AddRange(next);
        }

        bool CanCome(List<Body> group)
        {
            var isHeld = standing.Count == 0 || group.Exists(body => body.Neighbours.Overlaps(standing))
                || group.Exists(body => body.Lowest(turn) < table);
            return isHeld && (IsFree(group[0].Up) || IsFree(-group[0].Up));
            bool IsFree(Vector3 way) =>
                Enumerable.Range(1, 8).All(i => !group.Exists(body => standing.Exists(other => body.Overlaps(other, way * i * 0.3f))));
        }
    }

    /// <summary>The sub-builds that the step mounts, copies among them. Some have waited beside the model since they were built.</summary>
    private IEnumerable<List<Body>> PiecesOf(Step step)
    {
        var away = AwayIn(step);
        return step.SubBuilds.Select(BricksOf).Concat(step.MultiBuilds.Select(copy => copy.Bricks))
            .Concat(file.BuildingInstructions.SelectMany(each => each.VisibilityRanges)
                .Where(range => range.State == VisibilityRange.VisibilityState.Out && range.EndStep == step).Select(range => range.Bricks))
            .Select(piece => piece.Select(brick => bodies[brick]).ToList()).Where(piece => !away.Overlaps(piece));
    }

    private HashSet<Body> AwayIn(Step step) => [.. file.BuildingInstructions.SelectMany(each => each.VisibilityRanges)
        .Where(range => range.StartStep!.ChronologicalIndex <= step.ChronologicalIndex
            && step.ChronologicalIndex < range.EndStep!.ChronologicalIndex)
        .SelectMany(range => range.Bricks).Select(brick => bodies[brick])];

    private void CheckView(string where, Step step, List<Body> standing, List<Body> added)
    {
        var hidden = step.View.RemovedBricks!.Select(each => each.Brick).Concat(step.View.GhostedBricks!.Select(each => each.Brick))
            .Select(brick => bodies[brick]).ToHashSet();
        hidden.UnionWith(AwayIn(step));
        var screen = new Screen(step.View);
        var seen = screen.Count(standing.Where(body => !hidden.Contains(body)), added);
        var alone = screen.Count(added, added);
        var share = (float)seen.Values.Sum() / alone.Values.Sum();
        if (share < 0.4f) faults.Add($"{where}: {share:P0} of what is new is in sight");
        foreach (var piece in PiecesOf(step).Where(piece => piece.Sum(body => seen[body]) < 0.12f * piece.Sum(body => alone[body])))
            faults.Add($"{where}: the sub-build with {piece[0]} is out of sight");
        var old = standing.Where(body => !hidden.Contains(body) && !added.Contains(body)).ToList();
        foreach (var body in step.InBricks.Select(put => bodies[put.Brick]).Where(body => seen[body] == 0))
            faults.Add(screen.Count([.. old, body], [body])[body] < 0.12f * screen.Count([body], [body])[body]
                ? $"{where}: {body} is out of sight"
                : $"{where}: {body} vanishes below what comes with it");
    }

    private void CheckRanges(BuildingInstruction instruction)
    {
        foreach (var range in instruction.VisibilityRanges)
            if (range.Bricks.Count == 0
                || range.StartStep is null
                || range.EndStep?.ChronologicalIndex <= range.StartStep.ChronologicalIndex)
                faults.Add($"The range \"{range.Name}\" is empty");
    }
}
