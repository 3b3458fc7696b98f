namespace InstructionsPlatform.Timeline;

/// <summary>Walks through the tree of sub-builds.</summary>
public static class TimelineDataUtils
{
    /// <summary>In building order: those of a sub-build before the step that needs it.</summary>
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

    /// <summary>Those of the sub-builds that the step needs, without the step.</summary>
    public static List<QbxfStep> GetAllSteps(QbxfStep step) => [.. step.SubBuilds.SelectMany(GetAllSteps)];

    /// <summary>All below this one, each before those inside it.</summary>
    public static List<SubBuildInfo> GetAllSubBuilds(SubBuildInfo subBuild) => [.. subBuild.Steps.SelectMany(GetAllSubBuilds)];

    public static List<SubBuildInfo> GetAllSubBuilds(BiStep step) => [.. step.SubBuilds.SelectMany(static inner => (IEnumerable<SubBuildInfo>)[inner, .. GetAllSubBuilds(inner)])];

    /// <summary>The root, and what its steps need, are paths that one can choose.</summary>
    public static bool SubBuildIsPath(SubBuildInfo? subBuild) => subBuild is not null && subBuild.Parent?.Parent is null or { IsRootSubBuild: true };
}
