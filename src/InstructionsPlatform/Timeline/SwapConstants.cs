using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>The names of the steps that mark where the instructions of each model begin and end.</summary>
public static class SwapConstants
{
    public const string SWAP_CONFIG_START_IDENTIFIER = "Swap_Config", SWAP_CONFIG_END_IDENTIFIER = "_End",
        START_OF_SWAP_CONFIG_STEP_RANGE_IDENTIFIER = "_Start";

    public static bool IsSwapConfigStep(this TimelineStep step) => IsNamed(step, SWAP_CONFIG_END_IDENTIFIER);
    public static bool IsSwapRangeStartStep(this TimelineStep step) => IsNamed(step, START_OF_SWAP_CONFIG_STEP_RANGE_IDENTIFIER);

    private static bool IsNamed(TimelineStep step, string mark) =>
        step.Name is { } name && name.Contains(SWAP_CONFIG_START_IDENTIFIER) && name.Contains(mark);
}
