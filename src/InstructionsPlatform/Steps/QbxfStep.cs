using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Steps;

/// <summary>A step of the file within one sub-build, or within one copy of it.</summary>
public sealed class QbxfStep : BiStep
{
    /// <param name="parentMultiBuilds">The copies that contain the step, the innermost first.</param>
    public QbxfStep(SubBuildInfo parent, Step step, IReadOnlyList<MultiBuildInfo> parentMultiBuilds, MultiBuildOptions options)
    {
        Parent = parent;
        Step = step;
        ParentMultiBuilds = parentMultiBuilds;
        ChronologicalIndex = step.ChronologicalIndex;
        ReadFlags();
        MakeViews();
        var suffix = options.HasFlag(MultiBuildOptions.RenameSteps) ? MarkOfCopy : "";
        (Name, Id) = (step.Name + suffix, step.View.PersistentId + suffix);
        foreach (var subBuild in step.SubBuilds) AddSubBuild(subBuild, options);
    }

    /// <summary>The step as it is defined in the file.</summary>
    public Step Step { get; }
    public IReadOnlyList<MultiBuildInfo> ParentMultiBuilds { get; }

    /// <summary>Tells the step of a further copy from the same one of the others; empty in the first copy.</summary>
    public string MarkOfCopy => string.Concat(ParentMultiBuilds.Where(static copy => copy.MultiBuildIndex > 0)
        .Select(static copy => $"_M{copy.MultiBuildIndex}"));

    /// <summary>The main view, the extra views and the closing views.</summary>
    public IReadOnlyList<BiViewInfo> AllMainViews { get; private set; } = [];

    /// <summary>In a further copy, the copy's own bricks that correspond to those of the step.</summary>
    public HashSet<SceneBrick> ActualBricksInMultiBuilds { get; set; } = [];

    /// <summary>
    /// The list is created on first use. In timelines with bags, this happens before visibility ranges show hidden bricks again,
    /// because the builder has those already.
    /// </summary>
    public override IReadOnlyList<SceneBrick> EopBricks => field ??= [.. Bricks, .. ExtraBricks];
    public override bool HasEopContent => !DontShowEop && EopBricks.Count + SubBuilds.Count > 0;

    /// <summary>Returns the innermost copy that contains the step, or null.</summary>
    public SubBuildInfo? FindParentMultiBuild() => ParentMultiBuilds.Count > 0 ? ParentMultiBuilds[0].Master : null;

    /// <summary>Returns −1 if the step is not part of a copy.</summary>
    public int GetFirstAncestorMultiBuildIndex() => FindParentMultiBuild()?.MultibuildIndex ?? -1;

    /// <summary>Whether any of these parts is exploded in the main view.</summary>
    public bool ArePartsExploded(IReadOnlyCollection<Part> parts) => Step.GetExplodedPartsList().Exists(parts.Contains);

    public List<Brick> GetInBricks() => Step.GetBricksFromInBricks();
    public List<Brick> GetSubBuildsBricks() => Step.GetBricksFromSubbuilds();
    public List<Brick> GetMultiBuildsBricks() => Step.GetBricksFromMultibuilds();

    /// <summary>
    /// Returns the bricks of the surrounding copies that correspond to the step's bricks; an empty list if the step is not part
    /// of a copy.
    /// </summary>
    public List<Brick> GetMultiBuildActualBricks()
    {
        if (ParentMultiBuilds.Count == 0) return [];
        var originals = new Dictionary<Brick, Brick>();
        foreach (var copy in ParentMultiBuilds)
            foreach (var (brick, original) in copy.BrickMap) originals.TryAdd(brick, original);
        // If several bricks are mapped to the same original, the first one is used. The search ends at a brick that is mapped to itself.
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
            // The depth is limited to the number of surrounding copies, because an invalid file may contain a cycle.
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

/// <summary>Options for sub-builds that are built several times.</summary>
[Flags]
public enum MultiBuildOptions
{
    None = 0,

    /// <summary>Whether each copy has its own steps; otherwise only the first copy has steps.</summary>
    Expand = 1,

    /// <summary>Whether the names and ids of steps in further copies include the number of the copy.</summary>
    RenameSteps = 2,
}
