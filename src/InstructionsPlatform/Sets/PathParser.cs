namespace InstructionsPlatform.Sets;

/// <summary>Finds the paths of a sub-model in its instruction file.</summary>
public static class PathParser
{
    /// <summary>The first file version whose graph is used.</summary>
    private const int FirstVersionWithGraph = 8;

    /// <inheritdoc cref="SubModelInfo.DeserializeBuildingExperience"/>
    public static void PopulatePaths(SubModelInfo subModel)
    {
        if (IsGraphValid(subModel)) ParseBasedOnGraph(subModel);
        else ParseByNestedSubBuilds(subModel);
    }

    public static bool IsGraphValid(SubModelInfo subModel) =>
        subModel.QbxfVersion.Major >= FirstVersionWithGraph && subModel.BuildingExperience.Graph.IsGraphValid();

    /// <summary>Creates a path for each instruction, except for a closing one that only shows the whole model.</summary>
    private static void ParseBasedOnGraph(SubModelInfo subModel)
    {
        var experience = subModel.BuildingExperience;
        subModel.Paths.RemoveAll(path => !experience.BuildingInstructions.Exists(instruction => instruction.Name == path.Name));
        foreach (var node in experience.Graph.GetAllBINodes())
        {
            if (node.BI is not { } instruction || instruction.ChronologicalSteps is [{ EndOnHighViews.Count: > 0 }]) continue;
            subModel.Paths.Add(new() { Name = instruction.Name ?? "", Id = instruction.RootSubBuild.PersistentId });
        }
    }

    /// <summary>Creates a path for each sub-build of the first step, unless the recipe names the paths.</summary>
    private static void ParseByNestedSubBuilds(SubModelInfo subModel)
    {
        if (subModel.Paths.Count > 0 || subModel.BuildingInstruction is not { } instruction) return;
        foreach (var subBuild in instruction.RootSubBuild.Steps.First().SubBuilds)
            if (!subModel.Paths.Exists(path => path.Name == subBuild.Name))
                subModel.Paths.Add(new() { Name = subBuild.Name ?? "", Id = subBuild.PersistentId });
    }
}
