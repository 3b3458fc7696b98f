/*
 * Describes one building step: the bricks it adds, its views, the sub-builds made within it and
 * its display settings. Nearly everything is data set from outside; the only logic is the flags,
 * which look up their names in Behaviors.
 */
using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

public sealed class Step
{
    public string? Name { get; set; }
    /// <summary>
    /// Null until assigned, despite its type, so it must be set before the step is used.
    /// </summary>
    public SubBuild Parent { get; set; } = null!;
    public List<InBrick> InBricks { get; set; } = [];
    public List<ExtraView> ExtraViews { get; set; } = [];
    public List<RealSizeView> RealSizeViews { get; set; } = [];
    public List<EndOnHighView> EndOnHighViews { get; set; } = [];

    /// <summary>Built within this step, before it.</summary>
    public List<SubBuild> SubBuilds { get; set; } = [];

    public List<MultiBuild> MultiBuilds { get; set; } = [];
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public View View { get; set; } = null!;
    public int ChronologicalIndex { get; set; }
    public int LocalIndex { get; set; }
    public Arrow.VisualDesign ArrowDesign { get; set; } = new();
    public int? FunctionArrowColorId { get; set; }
    public PreferredFitting? InternalPreferredFitting { get; set; }

    public bool DontShootInEye => Has("dontShootInTheEye");
    public bool RightVsWrong => Has("rightVsWrong");
    public bool Customization => Has("basicCustomization");

    /// <summary>
    /// The match is exact, letter case included: "RightVsWrong" does not set the flag. The list is
    /// searched anew on each read, so later changes to Behaviors show at once.
    /// </summary>
    private bool Has(string behavior) => Behaviors.Exists(b => b.Name == behavior);
}

public sealed class InBrick
{
    public string? Name { get; set; }
    public Brick Brick { get; set; } = null!;
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
}
