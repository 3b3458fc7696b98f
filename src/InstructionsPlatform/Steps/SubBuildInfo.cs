using System.Globalization;
using System.Runtime.CompilerServices;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Steps;

/// <summary>A sub-build of the file, or one copy of it. The constructor also creates all steps and sub-builds below it.</summary>
public sealed class SubBuildInfo
{
    private readonly SubBuild subBuild;
    private HashSet<SceneBrick>? sceneBricks;

    /// <param name="parent">The step in which this is built; null for a root.</param>
    /// <param name="parentMultiBuilds">
    /// The copies that contain this one, the innermost first. If this is a copy itself, it is the first one.
    /// </param>
    public SubBuildInfo(QbxfStep? parent, SubBuild subBuild, int multiBuildIndex, IReadOnlyList<MultiBuildInfo> parentMultiBuilds,
        MultiBuildOptions options)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack(); // files can be nested without limit
        this.subBuild = subBuild;
        Parent = parent;
        MultibuildIndex = multiBuildIndex;
        Id = subBuild.PersistentId;
        Name = subBuild.Name;
        Steps = [.. subBuild.Steps.Select(step => new QbxfStep(this, step, parentMultiBuilds, options))];
        StartImageViewInfos = [.. subBuild.StartImageViews.Select(static holder => new BiViewInfo(holder.View, ViewType.StartImage))];
    }

    public static SubBuildInfo Root(SubBuild subBuild, MultiBuildOptions options) => new(null, subBuild, 0, [], options);

    /// <summary>The id, which is the same for all copies, like <see cref="Name"/>.</summary>
    public string? Id { get; }
    public string? Name { get; }
    public QbxfStep? Parent { get; }
    public IReadOnlyList<QbxfStep> Steps { get; }
    public IReadOnlyList<BiViewInfo> StartImageViewInfos { get; }
    public QbxfStep? FirstBiStep => Steps.FirstOrDefault();
    public QbxfStep? LastBiStep => Steps.LastOrDefault();

    /// <summary>The number of copies.</summary>
    public int Multiplier => subBuild.Multiplier;
    public bool IsMultiBuild => Multiplier > 1;

    /// <summary>0 for the first copy.</summary>
    public int MultibuildIndex { get; }

    /// <summary>Whether this is the last copy; also true if there is only one.</summary>
    public bool IsLastCopy => MultibuildIndex + 1 == Multiplier;
    public bool IsRootSubBuild => Parent is null;
    public List<Part> Parts => subBuild.GetParts();
    public Fitting? SubBuildFitting { get; set; }

    /// <summary>
    /// The name of the root's step that contains this sub-build at any depth; for the root itself, the name of its first step.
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
        [.. subBuild.GetBricks().Select(static brick => brick.Design.Id).Distinct()
            .Select(static id => id.ToString(CultureInfo.InvariantCulture))];

    /// <summary>Returns all bricks of the steps. The result is cached until <see cref="ResetSceneBricks"/> is called.</summary>
    public IReadOnlySet<SceneBrick> GetSceneBricks() => sceneBricks ??= [.. Steps.SelectMany(NewIn)];

    public void ResetSceneBricks() => sceneBricks = null;

    /// <param name="before">The result for the previous step in this sub-build; null for the first step.</param>
    public HashSet<SceneBrick> GetSceneBricksAlreadyIntroduced(QbxfStep step, HashSet<SceneBrick>? before) =>
        [.. before ?? [], .. NewIn(step)];

    public HashSet<SceneBrick> GetSceneBricksToBeIntroducedFromNowOn(IReadOnlySet<SceneBrick> alreadyIntroduced) =>
        [.. GetSceneBricks().Where(brick => !alreadyIntroduced.Contains(brick))];

    /// <summary>Returns an empty list if the step belongs to another sub-build, like <see cref="GetNextSteps"/>.</summary>
    public List<QbxfStep> GetPreviousSteps(QbxfStep step) => step.Parent == this ? [.. Steps.TakeWhile(one => one != step)] : [];

    public List<QbxfStep> GetNextSteps(QbxfStep step) => step.Parent == this ? [.. Steps.SkipWhile(one => one != step).Skip(1)] : [];

    /// <summary>
    /// Sets the visible bricks of the pictures that introduce a sub-build: they show it in its state after the last step.
    /// </summary>
    public void ComputeStartImageVisibility(IReadOnlyDictionary<Brick, SceneBrick> bricksMap)
    {
        if (LastBiStep?.MainView is not { } last) return;
        foreach (var view in StartImageViewInfos) view.SetBricksState(last.ActiveBricks, last.InactiveBricks, bricksMap);
    }

    private static IEnumerable<SceneBrick> NewIn(QbxfStep step) =>
        step.Bricks.Concat(step.BricksInSubBuilds).Concat(step.BricksInMultiBuilds);
}
