using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using SetChecks;

namespace InstructionsLibrary.Tests.Samples;

/// <summary>Checks that the sample sets could be built with real bricks, step by step.</summary>
public sealed class SampleTests
{
    private static readonly string folder = Path.Combine(AppContext.BaseDirectory, "content");

    public static TheoryData<string> Files =>
        [.. Directory.GetFiles(Path.Combine(folder, "instructions"), "*.xml").Select(file => Path.GetRelativePath(folder, file))];

    [Theory]
    [MemberData(nameof(Files))]
    public void Every_step_can_be_built(string file)
    {
        var experience = Read(file, out _);
        foreach (var instruction in experience.BuildingInstructions) Build(instruction.RootSubBuild);
    }

    [Theory]
    [MemberData(nameof(Files))]
    public void Every_brick_is_used_once_and_lies_in_one_bag(string file)
    {
        var experience = Read(file, out _);
        var model = ModelFactory.Create(File.OpenRead(Path.Combine(folder, file)));
        var all = model.Bricks.Select(brick => (brick.Design, brick.Parts[0].Bones[0].Transformation)).ToHashSet();
        Assert.Equal(model.Bricks.Count, all.Count);

        foreach (var instruction in experience.BuildingInstructions)
        {
            var steps = instruction.ChronologicalSteps;
            List<Brick> used = [.. steps.SelectMany(step => step.InBricks).Select(into => into.Brick),
                .. steps.SelectMany(step => step.MultiBuilds).SelectMany(copy => copy.Bricks)];
            Assert.Equal(model.Bricks.Count, used.Distinct().Count());
            Assert.Equal(model.Bricks.Count, used.Count);
        }
        var bags = experience.Bags;
        var packed = bags.Numbered.Append(bags.Loose).SelectMany(bag => bag.Bricks).ToList();
        Assert.Equal(model.Bricks.Count, packed.Distinct().Count());
        Assert.Equal(model.Bricks.Count, packed.Count);
    }

    [Theory]
    [MemberData(nameof(Files))]
    public void Bricks_have_designs_and_colours_of_the_table(string file)
    {
        var model = ModelFactory.Create(File.OpenRead(Path.Combine(folder, file)));
        Assert.All(model.Bricks.SelectMany(brick => brick.Parts), part =>
        {
            Assert.Contains(part.Design.Id, part.PartType == Part.Type.Sticker ? BrickTable.Stickers : BrickTable.Kinds.Keys);
            Assert.All(part.Surfaces, surface => Assert.Contains(surface.ColorId, BrickTable.Colours));
        });
    }

    /// <summary>Covers bricks at any angle, nested sub-builds, copies, and several instructions for one model.</summary>
    [Fact]
    public void Sets_can_be_built_as_they_are_told()
    {
        var files = Directory.GetFiles(Path.Combine(folder, "sets"), "*.xml", SearchOption.AllDirectories);
        Assert.NotEmpty(files);
        Assert.All(files, file => Assert.Empty(new Checker(Read(file, out _), Path.Combine(folder, "bricks.json")).Check()));
    }

    [Fact]
    public void The_Pond_House_shows_what_instructions_can_do()
    {
        var experience = Read("sets/81201/81201_model.xml", out var version);
        Assert.Equal((9, 0), version);
        var house = Assert.Single(Assert.Single(experience.BuildingInstructions).RootSubBuild.Steps).SubBuilds[0];
        Assert.Equal(42, house.ChronologicalSteps.Count);
        Assert.Equal([1u, 2u, 3u], experience.Bags.Numbered.Select(bag => bag.Number));
        Assert.Single(experience.Bags.Loose.Bricks);

        var subBuilds = house.ChronologicalSteps.SelectMany(step => step.SubBuilds).ToList();
        Assert.Equal(2, Assert.Single(subBuilds, built => built.Multiplier > 1).Multiplier);
        var views = house.ChronologicalSteps.Select(step => step.View).ToList();
        Assert.Contains(views, view => view.Explosions.Exists(explosion => explosion.ExplodedParts.Exists(part => part.Arrows.Count > 0)));
        Assert.All([views.Sum(view => view.StraightFunctionArrows.Count), views.Sum(view => view.ArcFunctionArrows.Count),
            views.Sum(view => view.BarrelFunctionArrows.Count)],
            arrows => Assert.NotEqual(0, arrows));
        Assert.All(views, view => Assert.False(view.PreferredFitting.IsZero));
    }

    private static BuildingExperience Read(string file, out (int, int) version)
    {
        using var stream = File.OpenRead(Path.Combine(folder, file));
        return BuildingExperienceFactory.Create(stream, out version);
    }

    /// <summary>Builds the steps in their order, as a person would, and returns the bricks that stand on the table at the end.</summary>
    private static List<PlacedBrick> Build(SubBuild subBuild)
    {
        var standing = new List<PlacedBrick>();
        foreach (var step in subBuild.Steps)
        {
            var added = step.SubBuilds.Select(Build).ToList();
            added.AddRange(step.MultiBuilds.Select(copy => copy.Bricks.Select(PlacedBrick.Of).ToList()));
            var (stickers, bricks) = (step.InBricks.Where(IsSticker), step.InBricks.Where(into => !IsSticker(into)));
            added.AddRange(bricks.Select(into => new List<PlacedBrick> { PlacedBrick.Of(into.Brick) }));
            while (added.Count > 0)
            {
                var next = added.Find(piece => CanBePut(piece, standing));
                Assert.True(next is not null,
                    $"\"{subBuild.Name}\", step \"{step.Name}\": {added[0][0].Brick.PersistentId ?? "a brick"} cannot be put in its place");
                added.Remove(next);
                standing.AddRange(next);
            }
            Assert.All(stickers,
                sticker => Assert.Contains(standing, brick => sticker.Brick.Parts[0].Sticker.PartStuckTo == brick.Brick.Parts[0]));
        }
        return standing;

        static bool IsSticker(InBrick into) => into.Brick.Parts[0].PartType == Part.Type.Sticker;
    }

    /// <summary>Whether the piece can be put straight down or up into its place, and is held by the bricks that stand there.</summary>
    private static bool CanBePut(List<PlacedBrick> piece, List<PlacedBrick> standing)
    {
        var near = (from brick in piece from other in standing where brick.IsOverOrUnder(other) select (brick, other)).ToList();
        Assert.All(near,
            pair => Assert.False(pair.brick.Overlaps(pair.other),
                $"{pair.brick.Brick.PersistentId} overlaps {pair.other.Brick.PersistentId}"));
        return standing.Count == 0
            || near.Exists(pair => pair.brick.StandsOn(pair.other)) && near.TrueForAll(pair => pair.brick.Bottom >= pair.other.Top)
            || near.Exists(pair => pair.other.StandsOn(pair.brick)) && near.TrueForAll(pair => pair.brick.Top <= pair.other.Bottom);
    }
}
