using InstructionsPlatform.Agents;

namespace ProductGlue.Progress;

/// <summary>The builder has reached another step.</summary>
public sealed class SkuProgressEventArgument : EventArgument
{
    public int Step { get; init; }
    public int TotalSteps { get; init; }
}
