/*
 * Turns a set, or the timeline of one sub-build, into indented lines of text. Both Describe
 * methods are iterators, so the model is read only while the caller enumerates, and a change made
 * in between shows up in the lines. The timeline version calls itself for nested sub-builds and
 * passes the depth on, from which Indent makes the leading blanks.
 */
using InstructionsPlatform.Sets;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Testing;

/// <summary>What a loaded set holds, as lines for a developer. Two blanks stand for each level.</summary>
public static class SetReport
{
    public static IEnumerable<string> Describe(SkuInfo set)
    {
        yield return $"Set {set.Id}, from {set.Suitability} years on{(set.IsFourPlus ? ", for young builders" : "")}{(set.IsModular ? ", with a film at the end" : "")}";
        foreach (var subModel in set.SubModels)
        {
            yield return $"  Model \"{subModel.Name}\" {subModel.VxId}, revision {subModel.Revision}, file version {subModel.QbxfVersion.Major}.{subModel.QbxfVersion.Minor}";
            foreach (var path in subModel.Paths) yield return $"    Path \"{path.Name}\"{(path.HasVideoData() ? " with a film" : "")}";
            foreach (var bag in subModel.BuildingExperience.GetBags()) yield return $"    Bag {bag.Number}: {Count(bag.Bricks.Count, "brick")}";
            // The pattern both tests the count and names it, so a set without loose bricks gets no
            // line.
            if (subModel.BuildingExperience.Bags.Loose.Bricks is { Count: > 0 and var loose }) yield return $"    Loose: {Count(loose, "brick")}";
            foreach (var story in subModel.EnrichmentData?.Paths ?? [])
                yield return $"    Story of \"{story.Name}\": {string.Join(", ", story.Story.Select(static item => item.GetTrackingId()))}";
        }
    }

    /// <summary>All steps of a timeline in the order of building, each with its bags, its bricks, what it shows, and its special moments.</summary>
    public static IEnumerable<string> Describe(SubBuildInfo subBuild, int depth = 0)
    {
        // The index counts from zero: index 0 with a multiplier of 2 reads "copy 1 of 2".
        var copy = subBuild.IsMultiBuild ? $", copy {subBuild.MultibuildIndex + 1} of {subBuild.Multiplier}" : "";
        yield return $"{Indent(depth)}\"{subBuild.Name}\"{copy}";
        foreach (var step in subBuild.Steps)
        {
            // Nested sub-builds come before the step that holds them. From depth 0, the inner name
            // is indented by 2 blanks, its steps by 4, and the holding step by 2 again.
            foreach (var line in step.SubBuilds.SelectMany(inner => Describe(inner, depth + 1))) yield return line;
            var (view, moments) = (step.MainView, string.Join(", ", MomentsOf(step)));
            var bags = step.Bags.Count == 0 ? "" : $", bag {string.Join(" + ", step.Bags)}";
            yield return $"{Indent(depth + 1)}{step.ChronologicalIndex + 1}. {step.Name}{bags}: {step.Bricks.Count} new, {view.ActiveBricks.Count} visible, {view.InactiveBricks.Count} to come"
                + $"{(view.GhostableBricks.Count == 0 ? "" : $", {view.GhostableBricks.Count} ghosts")}{(moments == "" ? "" : $" ({moments})")}";
        }
    }

    /// <summary>
    /// A step can have several moments, joined in the order of these tests; with none, the caller
    /// leaves out the brackets. The three skip flags share one entry, so the report doesn't tell
    /// which of them is set.
    /// </summary>
    private static IEnumerable<string> MomentsOf(BiStep step)
    {
        if (step.HasClickIcon) yield return "clicks";
        if (step.HasSticker) yield return "sticker";
        if (step.HasAlignmentValidation) yield return "real size";
        if (step.HasRightVsWrong) yield return "right and wrong";
        if (step.HasCustomization) yield return "own choice";
        if (step.IsMiniBuild) yield return "small model";
        if (step.DontShowEop) yield return "no parts panel";
        if (step.HasSpecialEop) yield return "special parts panel";
        if (step.HasDontShootInEye) yield return "not at eyes";
        if (step.SkipAllTransition || step.SkipCameraTransition || step.SkipSubBuildTransition) yield return "without a transition";
        if (step.EndOnHighViews.Count > 0) yield return "closing view";
    }

    /// <summary>
    /// Only a count of 1 stays singular, so 0 gives "0 bricks". The name must form its plural with
    /// an "s".
    /// </summary>
    private static string Count(int count, string name) => $"{count} {name}{(count == 1 ? "" : "s")}";
    private static string Indent(int depth) => new(' ', 2 * depth);
}
