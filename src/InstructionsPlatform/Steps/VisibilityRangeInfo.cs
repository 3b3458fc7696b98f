using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Steps;

/// <summary>A visibility range of the file, connected with the steps and bricks of one timeline.</summary>
public sealed class VisibilityRangeInfo(VisibilityRange visibilityRange, IReadOnlyList<QbxfStep> steps, IReadOnlySet<Brick> bricks)
{
    public string? Name => visibilityRange.Name;
    public VisibilityRange.VisibilityState State => visibilityRange.State;
    public Step? StartStep => visibilityRange.StartStep;
    public Step? EndStep => visibilityRange.EndStep;

    /// <summary>The bricks of the range that exist in the timeline.</summary>
    public IReadOnlySet<Brick> Bricks => bricks;

    // If the steps of copies are renamed, only those of the first copy match. Steps without an id never match.
    public QbxfStep? StartBiStepInCurrentTimeline { get; } = steps.FirstOrDefault(step => Shows(step, visibilityRange.StartStep));
    public QbxfStep? EndBiStepInCurrentTimeline { get; } = steps.LastOrDefault(step => Shows(step, visibilityRange.EndStep));

    private static bool Shows(QbxfStep step, Step? asked) => asked?.View.PersistentId is { Length: > 0 } id && step.Id == id;
}
