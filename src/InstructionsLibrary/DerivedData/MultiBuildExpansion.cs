using InstructionsLibrary.Cloning;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.DerivedData;

/// <summary>Puts the copies of repeated sub-builds after their masters, each with steps and views of its own.</summary>
internal static class MultiBuildExpansion
{
    /// <summary>Copies of copies multiply: a small file could otherwise fill the memory.</summary>
    private const long MostSteps = 100_000;

    /// <summary>Answers how many steps the sub-build has then, nested ones included.</summary>
    public static long Expand(SubBuild subBuild)
    {
        QbxfLoader.CheckDepth();
        long steps = subBuild.Steps.Count;
        foreach (var step in subBuild.Steps)
        {
            if (step.SubBuilds.Count == 0) continue;
            var expanded = new List<SubBuild>();
            foreach (var master in step.SubBuilds)
            {
                var times = master.Multiplier;
                steps += Expand(master) * times;
                if (steps > MostSteps) throw new FormatException("The repeated sub-builds have too many steps");

                master.MultiBuilds.Clear();
                master.Parent = null; // else the copy would reach the rest of the instruction
                expanded.Add(master);
                for (var i = 1; i < times; i++) expanded.Add(master.DeepClone());
            }
            foreach (var built in expanded) built.Parent = step;
            step.SubBuilds = expanded;
        }
        return steps;
    }
}
