using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Views;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>A step of the file inside one sub-build, or inside one copy of it.</summary>
public sealed class QbxfStep : BiStep
{
    /// <param name="parentMultiBuilds">The copies around it, the innermost first.</param>
    public QbxfStep(SubBuildInfo parent, Step step, IReadOnlyList<MultiBuildInfo> parentMultiBuilds, MultiBuildOptions options)
    {
        (Parent, Step, ParentMultiBuilds, ChronologicalIndex) = (parent, step, parentMultiBuilds, step.ChronologicalIndex);
        ReadFlags();
        MakeViews();
        var suffix = options.HasFlag(MultiBuildOptions.RenameSteps)
            ? string.Concat(parentMultiBuilds.Where(static copy => copy.MultiBuildIndex > 0).Select(static copy => $"_M{copy.MultiBuildIndex}"))
            : "";
        (Name, Id) = (step.Name + suffix, step.View.PersistentId + suffix);
        foreach (var subBuild in step.SubBuilds) AddSubBuild(subBuild, options);
    }

    /// <summary>The step of the file.</summary>
    public Step Step { get; }
    public IReadOnlyList<MultiBuildInfo> ParentMultiBuilds { get; }

    /// <summary>The main view, the extra ones and the closing ones.</summary>
    public IReadOnlyList<BiViewInfo> AllMainViews { get; private set; } = [];

    /// <summary>In a further copy, those of its own bricks that stand for the step's.</summary>
    public HashSet<SceneBrick> ActualBricksInMultiBuilds { get; set; } = [];

    /// <summary>
    /// Collected when first asked for. With bags that is before any range brings bricks back: those lie on the table already.
    /// </summary>
    public override IReadOnlyList<SceneBrick> EopBricks => field ??= [.. Bricks, .. ExtraBricks];
    public override bool HasEopContent => !DontShowEop && Bricks.Count + ExtraBricks.Count + SubBuilds.Count > 0;

    /// <summary>The innermost copy around the step, if it is in any.</summary>
    public SubBuildInfo? FindParentMultiBuild() => ParentMultiBuilds.Count > 0 ? ParentMultiBuilds[0].Master : null;

    /// <summary>−1 outside of all copies.</summary>
    public int GetFirstAncestorMultiBuildIndex() => FindParentMultiBuild()?.MultibuildIndex ?? -1;

    /// <summary>Whether the main view shows any of these parts apart from the model.</summary>
    public bool ArePartsExploded(IReadOnlyCollection<Part> parts) => Step.GetExplodedPartsList().Exists(parts.Contains);

    public List<Brick> GetInBricks() => Step.GetBricksFromInBricks();
    public List<Brick> GetSubBuildsBricks() => Step.GetBricksFromSubbuilds();
    public List<Brick> GetMultiBuildsBricks() => Step.GetBricksFromMultibuilds();

    /// <summary>The bricks of the copies around the step that stand for its bricks; none outside of all copies.</summary>
    public List<Brick> GetMultiBuildActualBricks()
    {
        if (ParentMultiBuilds.Count == 0) return [];
        var originals = new Dictionary<Brick, Brick>();
        foreach (var copy in ParentMultiBuilds)
            foreach (var (brick, original) in copy.BrickMap) originals.TryAdd(brick, original);
        // The first copy of an original counts; a brick that stands for itself ends the search.
        var (any, others) = (new Dictionary<Brick, Brick>(), new Dictionary<Brick, Brick>());
        foreach (var (brick, original) in originals)
        {
            any.TryAdd(original, brick);
            if (brick != original) others.TryAdd(original, brick);
        }
        var actual = new List<Brick>();
        foreach (var sceneBrick in Bricks)
        {
            if (!any.TryGetValue(sceneBrick.Brick, out var brick)) continue;
            // No chain is longer than there are copies around the step, unless the file goes in circles.
            for (var depth = ParentMultiBuilds.Count; depth > 0 && others.TryGetValue(brick, out var inner); depth--) brick = inner;
            actual.Add(brick);
        }
        return actual;
    }

    private void ReadFlags()
    {
        HasClickIcon = Step.Behaviors.Exists(static behavior => behavior.Name.Contains("click", StringComparison.OrdinalIgnoreCase));
        HasDontShootInEye = Step.DontShootInEye;
        HasAlignmentValidation = Step.RealSizeViews.Count > 0;
        HasRightVsWrong = Step.RightVsWrong && Step.ExtraViews.Count > 1;
        HasCustomization = Step.Customization && Step.ExtraViews.Count > 0;
        DontShowEop = Step.DontShowEopStep();
        HasSpecialEop = Step.SpecialEopStep() && Step.ExtraViews.Count > 0;
        IsMiniBuild = Step.MinibuildEopStep();
        HasSticker = Step.StepHasSticker();
        SkipCameraTransition = Step.SkipCameraTransition();
        SkipSubBuildTransition = Step.SkipSubBuildTransition();
        SkipAllTransition = Step.SkipAllTransition();
    }

    private void MakeViews()
    {
        EndOnHighViews = [.. Step.EndOnHighViews.Select(static holder => new BiViewInfo(holder.View, ViewType.EndOnHigh))];
        RealSizeViews = [.. Step.RealSizeViews.Select(static holder => new BiViewInfo(holder.View, ViewType.RealSize))];
        ExtraViews = [.. Step.ExtraViews.Select(static holder => new BiViewInfo(holder.View, ViewType.Extra))];
        MainView = HasAlignmentValidation ? RealSizeViews[0] : new BiViewInfo(Step.View, ViewType.Main);
        CurrentView = MainView;
        AllMainViews = [(BiViewInfo)MainView, .. ExtraViews.Cast<BiViewInfo>(), .. EndOnHighViews.Cast<BiViewInfo>()];
    }

    private void AddSubBuild(SubBuild subBuild, MultiBuildOptions options)
    {
        if (subBuild.Multiplier <= 1)
        {
            SubBuilds.Add(new(this, subBuild, 0, ParentMultiBuilds, options));
            return;
        }
        var count = options.HasFlag(MultiBuildOptions.Expand) ? subBuild.Multiplier : 1;
        for (var index = 0; index < count; index++)
        {
            var copy = index == 0
                ? new MultiBuildInfo(subBuild.GetBricks(), subBuild.Multiplier)
                : new MultiBuildInfo(subBuild.MultiBuilds[index - 1], index, subBuild.Multiplier);
            copy.Master = new(this, subBuild, index, [copy, .. ParentMultiBuilds], options);
            SubBuilds.Add(copy.Master);
        }
    }
}

/// <summary>What becomes of a sub-build that is built several times.</summary>
[Flags]
public enum MultiBuildOptions
{
    None = 0,

    /// <summary>Each copy has steps of its own; otherwise only the first has.</summary>
    Expand = 1,

    /// <summary>The steps of further copies tell in their names and ids to which they belong.</summary>
    RenameSteps = 2,
}
