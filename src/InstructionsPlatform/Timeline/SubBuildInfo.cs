using System.Globalization;
using System.Runtime.CompilerServices;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>A sub-build of the file, or one copy of it. Making one makes all steps and sub-builds below it.</summary>
public sealed class SubBuildInfo
{
    private readonly SubBuild subBuild;
    private HashSet<SceneBrick>? sceneBricks;

    /// <param name="parent">The step that this is built within; none for a root.</param>
    /// <param name="parentMultiBuilds">The copies around it, the innermost first; this one, if it is one, begins them.</param>
    public SubBuildInfo(QbxfStep? parent, SubBuild subBuild, int multiBuildIndex, IReadOnlyList<MultiBuildInfo> parentMultiBuilds, MultiBuildOptions options)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack(); // files nest as deep as they like
        this.subBuild = subBuild;
        (Parent, MultibuildIndex, Id, Name) = (parent, multiBuildIndex, subBuild.PersistentId, subBuild.Name);
        Steps = [.. subBuild.Steps.Select(step => new QbxfStep(this, step, parentMultiBuilds, options))];
        StartImageViewInfos = [.. subBuild.StartImageViews.Select(static holder => new BiViewInfo(holder.View, ViewType.StartImage))];
    }

    public static SubBuildInfo Root(SubBuild subBuild, MultiBuildOptions options) => new(null, subBuild, 0, [], options);

    /// <summary>The same for every copy, as is <see cref="Name"/>.</summary>
    public string? Id { get; }
    public string? Name { get; }
    public QbxfStep? Parent { get; }
    public IReadOnlyList<QbxfStep> Steps { get; }
    public IReadOnlyList<BiViewInfo> StartImageViewInfos { get; }
    public QbxfStep? FirstBiStep => Steps.FirstOrDefault();
    public QbxfStep? LastBiStep => Steps.LastOrDefault();

    /// <summary>How many times it is built.</summary>
    public int Multiplier => subBuild.Multiplier;
    public bool IsMultiBuild => Multiplier > 1;

    /// <summary>0 for the first copy.</summary>
    public int MultibuildIndex { get; }

    /// <summary>Also for what is built once.</summary>
    public bool IsLastCopy => MultibuildIndex + 1 == Multiplier;
    public bool IsRootSubBuild => Parent is null;
    public List<Part> Parts => subBuild.GetParts();
    public Fitting? SubBuildFitting { get; set; }

    /// <summary>
    /// The name of the step of the root under which this lies, through however many sub-builds; for the root itself, that
    /// of its first step.
    /// </summary>
    public string? RootSubBuildName
    {
        get
        {
            var name = "";
            for (var step = subBuild.Parent; step?.Parent is { } above; step = above.Parent) name = step.Name;
            return string.IsNullOrEmpty(name) ? FirstBiStep?.Name : name;
        }
    }

    public List<string> GetBricksDesignIds() =>
        [.. subBuild.GetBricks().Select(static brick => brick.Design.Id).Distinct().Select(static id => id.ToString(CultureInfo.InvariantCulture))];

    /// <summary>All bricks of its steps. They are collected once, and anew after <see cref="ResetSceneBricks"/>.</summary>
    public IReadOnlySet<SceneBrick> GetSceneBricks() => sceneBricks ??= [.. Steps.SelectMany(NewIn)];

    public void ResetSceneBricks() => sceneBricks = null;

    /// <param name="before">The answer for the step before it in this sub-build; none for the first.</param>
    public HashSet<SceneBrick> GetSceneBricksAlreadyIntroduced(QbxfStep step, HashSet<SceneBrick>? before) => [.. before ?? [], .. NewIn(step)];

    public HashSet<SceneBrick> GetSceneBricksToBeIntroducedFromNowOn(IReadOnlySet<SceneBrick> alreadyIntroduced) =>
        [.. GetSceneBricks().Where(brick => !alreadyIntroduced.Contains(brick))];

    /// <summary>None if the step is of another sub-build, as for <see cref="GetNextSteps"/>.</summary>
    public List<QbxfStep> GetPreviousSteps(QbxfStep step) => step.Parent == this ? [.. Steps.TakeWhile(one => one != step)] : [];

    public List<QbxfStep> GetNextSteps(QbxfStep step) => step.Parent == this ? [.. Steps.SkipWhile(one => one != step).Skip(1)] : [];

    /// <summary>The pictures at the opening of a sub-build show it as it is after its last step.</summary>
    public void ComputeStartImageVisibility(IReadOnlyDictionary<Brick, SceneBrick> bricksMap)
    {
        if (LastBiStep?.MainView is not { } last) return;
        foreach (var view in StartImageViewInfos) view.SetBricksState(last.ActiveBricks, last.InactiveBricks, bricksMap);
    }

    private static IEnumerable<SceneBrick> NewIn(QbxfStep step) => step.Bricks.Concat(step.BricksInSubBuilds).Concat(step.BricksInMultiBuilds);
}
