using System.Globalization;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Queries;

namespace InstructionsPlatform.DeveloperTools;

/// <summary>Describes the contents of a loaded set as lines of text for developers. Each level is indented by two spaces.</summary>
public static class SetReport
{
    public static IEnumerable<string> Describe(SkuInfo set)
    {
        yield return $"Set {set.Id}, from {set.Suitability} years on{(set.IsFourPlus ? ", for young builders" : "")}"
            + (set.IsModular ? ", with a film at the end" : "");
        foreach (var subModel in set.SubModels)
        {
            yield return $"  Model \"{subModel.Name}\" {subModel.VxId}, revision {subModel.Revision}, "
                + $"file version {subModel.QbxfVersion.Major}.{subModel.QbxfVersion.Minor}";
            foreach (var path in subModel.Paths) yield return $"    Path \"{path.Name}\"{(path.HasVideoData() ? " with a film" : "")}";
            foreach (var bag in subModel.BuildingExperience.GetBags())
                yield return $"    Bag {bag.Number}: {Count(bag.Bricks.Count, "brick")}";
            if (subModel.BuildingExperience.Bags.Loose.Bricks is { Count: > 0 and var loose })
                yield return $"    Loose: {Count(loose, "brick")}";
            foreach (var story in subModel.EnrichmentData?.Paths ?? [])
                yield return $"    Story of \"{story.Name}\": {string.Join(", ", story.Story.Select(static item => item.GetTrackingId()))}";
        }
    }

    /// <summary>
    /// Describes a path step by step: bags, bricks, special moments, the camera, and the transition from the previous step.
    /// </summary>
    public static IEnumerable<string> Describe(TimelineContext context)
    {
        var root = context.TimelineData.RootSubBuild;
        using var timeline = TimelineFactory.CreateInstructionTimeline(root, new(root.Id, null), context.TimelineData,
            context.StepCameraProcessor);
        var bags = new BagService(context.TimelineData, timeline);
        var selector = SelectorFor(context, timeline, bags);
        SubBuildInfo? around = null;
        foreach (var (at, step) in timeline.Timeline.Index())
        {
            if (step is BiStep { Parent: { } subBuild } && subBuild != around) yield return NameOf(around = subBuild);
            timeline.SetCursor(at);
            yield return $"  {at + 1}. {step.Name}{(step is BiStep shown ? Describe(shown) : "")}; "
                + string.Join(", then ", WaysInto(step).Select(static way => way.GetType().Name));
        }

        IEnumerable<ITransition> WaysInto(TimelineStep step)
        {
            if (step is MediaStep { StoryItem: BagOpeningData { BagNumber: var told } }
                && int.TryParse(told, CultureInfo.InvariantCulture, out var number)) bags.MarkBagAsOpened(number);
            var isContinuation = false;
            while (true)
            {
                var way = selector.SelectTransition(timeline.GetPreviousStep(), step, isContinuation);
                yield return way;
                if (way is BagOpeningTransitionHandler) bags.MarkBagAsOpened(bags.GetBagIndexToShow((BiStep)step));
                else if (way is not GlowInTheDarkTransitionHandler) yield break;
                isContinuation = true;
            }
        }
    }

    private static string Describe(BiStep step)
    {
        var (view, moments) = (step.CurrentView, string.Join(", ", MomentsOf(step)));
        var bags = step.Bags.Count == 0 ? "" : $", bag {string.Join(" + ", step.Bags)}";
        var ghosts = view.GhostableBricks.Count == 0 ? "" : $", {view.GhostableBricks.Count} ghosts";
        var camera = view.CameraData is { } data
            ? string.Create(CultureInfo.InvariantCulture,
                $"; camera at {data.Position:0}, {data.FocusPointDistance:0} away{(data.Orthographic ? ", orthographic" : "")}")
            : "";
        return $"{bags}: {step.Bricks.Count} new, {view.ActiveBricks.Count} visible, {view.InactiveBricks.Count} to come{ghosts}"
            + $"{(moments == "" ? "" : $" ({moments})")}{camera}";
    }

    private static string NameOf(SubBuildInfo subBuild) =>
        $"\"{subBuild.Name}\"{(subBuild.IsMultiBuild ? $", copy {subBuild.MultibuildIndex + 1} of {subBuild.Multiplier}" : "")}";

    /// <summary>Creates the selector that the view uses, without creating the view.</summary>
    private static TransitionSelector SelectorFor(TimelineContext context, IInstructionsTimeline timeline, IBagService bags)
    {
        var tools = new TransitionTools
        {
            TimelineContext = context,
            BagService = bags,
            StepNavigation = StandIn.For<IStepNavigationControl>(),
            StepVisualizer = StandIn.For<IStepVisualizerControl>(),
            ElementOverviewControl = StandIn.For<IElementOverviewControl>(), InputLocker = StandIn.For<IInputLocker>(),
            ElementOverviewTransitionHandler = StandIn.For<IElementOverviewTransitionHandler>(),
            NextButtonLookHandler = StandIn.For<INextButtonLookHandler>(),
            MultiBuildPreviewControl = StandIn.For<IMultiBuildPreviewControl>(),
        };
        return new(new InstructionsTransitionSelector(tools, timeline, static () => { }), new NonBiTransitionSelector(tools));
    }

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

    private static string Count(int count, string name) => $"{count} {name}{(count == 1 ? "" : "s")}";
}
