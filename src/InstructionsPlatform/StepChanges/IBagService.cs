using InstructionsPlatform.Steps;
using ModelToolkit.Drafts;

namespace InstructionsPlatform.StepChanges;

/// <summary>Knows which bags have been opened.</summary>
public interface IBagService
{
    /// <returns>The next bag to open before the step, or a number below 1 if there is none.</returns>
    int GetBagIndexToShow(BiStep biStep);
    IReadOnlyList<BrickInfo> GetBricksForBag(int bagNumber);
    void MarkBagAsOpened(int bagNumber);

    /// <summary>Returns the parts without a bag that are needed until the next bag is opened.</summary>
    IReadOnlyList<BrickInfo> GetLooseBricks(BiStep biStep);
}
