using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>What is built as a whole: the root of an instruction, or an assembly made within a step.</summary>
public sealed class SubBuild
{
    /// <summary>The step within which this is built; null for a root.</summary>
    public Step? Parent { get; set; }

    public string? Name { get; set; }
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public List<Step> Steps { get; set; } = [];

    /// <summary>The steps of this sub-build and of all nested ones, in building order.</summary>
    public IReadOnlyList<Step> ChronologicalSteps { get; set; } = [];

    public string? PersistentId { get; set; }
    public List<StartImageView> StartImageViews { get; set; } = [];
    public Box VisibleElementsCameraFitting { get; set; }
    public BICamera BICamera { get; set; } = null!;
    public BIOrientation Orientation { get; set; } = null!;
    public BIOrientationReference OrientationReference { get; set; } = new(inherit: false);
    public Arrow.VisualDesign ArrowDesign { get; set; } = new();

    /// <summary>The further copies of this sub-build.</summary>
    public List<MultiBuild> MultiBuilds { get; } = [];

    public int? FunctionArrowColorId { get; set; }
    public PreferredFitting? InternalPreferredFitting { get; set; }

    /// <summary>How many times it is built.</summary>
    public int Multiplier => MultiBuilds.Count + 1;
}
