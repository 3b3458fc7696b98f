namespace InstructionsPlatform.Steps;

/// <summary>Traverses the tree of sub-builds.</summary>
public static class TimelineDataUtils
{
    /// <summary>Returns all steps in building order: those of a sub-build come before the step that needs it.</summary>
    public static List<QbxfStep> GetAllSteps(SubBuildInfo subBuild)
    {
        var steps = new List<QbxfStep>();
        Add(subBuild);
        return steps;

        void Add(SubBuildInfo at)
        {
            foreach (var step in at.Steps)
            {
                step.SubBuilds.ForEach(Add);
                steps.Add(step);
            }
        }
    }

    /// <summary>Returns the steps of the sub-builds that the step needs, without the step itself.</summary>
    public static List<QbxfStep> GetAllSteps(QbxfStep step) => [.. step.SubBuilds.SelectMany(GetAllSteps)];

    /// <summary>Returns all sub-builds below this one, parents before their children.</summary>
    public static List<SubBuildInfo> GetAllSubBuilds(SubBuildInfo subBuild) => [.. subBuild.Steps.SelectMany(GetAllSubBuilds)];

    public static List<SubBuildInfo> GetAllSubBuilds(BiStep step) =>
        [.. step.SubBuilds.SelectMany(static inner => (IEnumerable<SubBuildInfo>)[inner, .. GetAllSubBuilds(inner)])];

    /// <summary>Whether the sub-build is a path that can be chosen: the root, or a sub-build of one of its steps.</summary>
    public static bool SubBuildIsPath(SubBuildInfo? subBuild) =>
        subBuild is not null && subBuild.Parent?.Parent is null or { IsRootSubBuild: true };
}
