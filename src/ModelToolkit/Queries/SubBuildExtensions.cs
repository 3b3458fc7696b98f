using System.Globalization;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace ModelToolkit.Queries;

/// <summary>Walks through sub-builds and the steps in them.</summary>
public static class SubBuildExtensions
{
    private const string Root = "root";

    /// <summary>In building order: what is built within a step comes before it.</summary>
    public static List<Step> GetSubBuildSteps(this SubBuild? subBuild)
    {
        var steps = new List<Step>();
        Add(subBuild);
        return steps;

        void Add(SubBuild? at)
        {
            foreach (var step in at?.Steps ?? [])
            {
                foreach (var inner in step.SubBuilds) Add(inner);
                steps.Add(step);
            }
        }
    }

    /// <summary>Of all steps in their order; a brick may come more than once.</summary>
    public static List<Brick> GetBricks(this SubBuild? subBuild) => [.. (subBuild?.Steps ?? []).SelectMany(StepExtensions.GetBricks)];

    public static List<Part> GetParts(this SubBuild? subBuild) => [.. subBuild.GetBricks().SelectMany(brick => brick.Parts).Distinct()];

    public static Brick? GetBrickById(this SubBuild? subBuild, string id) =>
        subBuild.GetBricks().Find(brick => brick.Design.Id.ToString(CultureInfo.InvariantCulture) == id);

    /// <summary>The shapes that parts take while they are exploded, in all views of the sub-build and of the step that holds it.</summary>
    public static List<Identifier> GetVariantsInSteps(this SubBuild? subBuild)
    {
        var steps = subBuild.GetSubBuildSteps();
        List<View?> views = [.. steps.SelectMany(step => step.SubBuilds).Append(subBuild)
            .SelectMany(built => built?.StartImageViews ?? []).Select(opening => opening.View)];
        if (subBuild?.Parent is { } holder) steps.Add(holder);
        foreach (var step in steps)
            views.AddRange([step.View, .. step.ExtraViews.Select(extra => extra.View),
                .. step.EndOnHighViews.Select(closing => closing.View), .. step.RealSizeViews.Select(real => real.View)]);
        var parts = new List<ExplodedPart>();
        foreach (var view in views)
            foreach (var explosion in view?.Explosions ?? []) explosion.GetExplodedParts(parts);
        return [.. parts.Select(part => part.Variant).OfType<Identifier>()];
    }

    /// <summary>Among those of the first step.</summary>
    public static SubBuild? GetTopLevelSubBuild(this SubBuild subBuild, string name) =>
        subBuild.Steps[0].SubBuilds.Find(inner => inner.Name == name);

    public static int GetPathIndex(this SubBuild subBuild, string name) =>
        subBuild.Steps[0].SubBuilds.FindIndex(inner => inner.Name == name);

    /// <summary>This sub-build or one inside it. If this one has no id, "root" and an empty or missing id stand for it.</summary>
    public static SubBuild? GetSubBuildById(this SubBuild subBuild, string? id) => Find(subBuild, id, static one => one.PersistentId);

    /// <summary>The same by name.</summary>
    public static SubBuild? GetSubBuildByName(this SubBuild subBuild, string? name) => Find(subBuild, name, static one => one.Name);

    /// <summary>Adds all sub-builds inside this one, each before those inside it.</summary>
    public static void GetAllSubBuilds(this SubBuild subBuild, List<SubBuild> list)
    {
        foreach (var inner in subBuild.Steps.SelectMany(step => step.SubBuilds))
        {
            list.Add(inner);
            inner.GetAllSubBuilds(list);
        }
    }

    private static SubBuild? Find(SubBuild start, string? key, Func<SubBuild, string?> keyOf)
    {
        if (keyOf(start) is { } own ? own == key : key is null or "" or Root) return start;
        var inside = new List<SubBuild>();
        start.GetAllSubBuilds(inside);
        return inside.Find(one => keyOf(one) is { } own && own == key);
    }
}
