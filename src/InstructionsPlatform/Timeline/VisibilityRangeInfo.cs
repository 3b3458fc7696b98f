using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Timeline;

/// <summary>A visibility range of the file, bound to the steps and bricks of one timeline.</summary>
public sealed class VisibilityRangeInfo(VisibilityRange visibilityRange, IReadOnlyList<QbxfStep> steps, IReadOnlySet<Brick> bricks)
{
    public string? Name => visibilityRange.Name;
    public VisibilityRange.VisibilityState State => visibilityRange.State;
    public Step? StartStep => visibilityRange.StartStep;
    public Step? EndStep => visibilityRange.EndStep;

    /// <summary>Those of its bricks that the timeline has.</summary>
    public IReadOnlySet<Brick> Bricks => bricks;

    // Of copies only the first is bound when their steps are renamed. A step without an id is no step that could be meant.
    public QbxfStep? StartBiStepInCurrentTimeline { get; } = steps.FirstOrDefault(step => Shows(step, visibilityRange.StartStep));
    public QbxfStep? EndBiStepInCurrentTimeline { get; } = steps.LastOrDefault(step => Shows(step, visibilityRange.EndStep));

    private static bool Shows(QbxfStep step, Step? asked) => asked?.View.PersistentId is { Length: > 0 } id && step.Id == id;
}
