using InstructionsLibrary.Cloning;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.DerivedData;

/// <summary>Puts the copies of repeated sub-builds after their masters, each with steps and views of its own.</summary>
internal sealed class MultiBuildExpansion
{
    /// <summary>Copies of copies multiply: a small file could otherwise fill the memory.</summary>
    private const long MostSteps = 100_000;

    /// <summary>Objects, and places in lists, that all copies may take together: a few steps can hold thousands of bricks.</summary>
    private long room = 2_000_000;

    /// <summary>The multi-builds met so far. Those of a sub-build lie side by side.</summary>
    private readonly List<MultiBuild> declared = [];

    /// <summary>Answers how many steps the sub-build has then, nested ones included.</summary>
    public long Expand(SubBuild subBuild)
    {
        QbxfLoader.CheckDepth();
        long steps = subBuild.Steps.Count;
        foreach (var step in subBuild.Steps)
        {
            declared.AddRange(step.MultiBuilds);
            if (step.SubBuilds.Count == 0) continue;
            var expanded = new List<SubBuild>();
            foreach (var master in step.SubBuilds)
            {
                var (times, first) = (master.Multiplier, declared.Count);
                steps += Expand(master) * times;
                if (steps > MostSteps) throw new FormatException("The repeated sub-builds have too many steps");
                master.MultiBuilds.Clear();
                expanded.Add(master);
                if (times == 1) continue;
                // Upwards and through the masters of other repeated sub-builds, the copy would reach the rest of the instruction.
                master.Parent = null;
                object[] outside = [.. declared.Skip(first).Select(copy => copy.Master).Distinct()
                    .Where(other => !IsWithin(other, master))];
                for (var i = 1; i < times; i++) expanded.Add(master.DeepClone(outside, ref room));
            }
            foreach (var built in expanded) built.Parent = step;
            step.SubBuilds = expanded;
        }
        return steps;
    }

    private static bool IsWithin(SubBuild? subBuild, SubBuild outer)
    {
        while (subBuild is not null && subBuild != outer) subBuild = subBuild.Parent?.Parent;
        return subBuild is not null;
    }
}
