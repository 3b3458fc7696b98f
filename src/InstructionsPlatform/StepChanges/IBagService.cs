using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

/// <summary>Knows which bags are open already.</summary>
public interface IBagService
{
    /// <returns>The next one to open before the step; below 1, none.</returns>
    int GetBagIndexToShow(BiStep biStep);
    IReadOnlyList<BrickInfo> GetBricksForBag(int bagNumber);
    void MarkBagAsOpened(int bagNumber);

    /// <summary>Parts out of no bag that are needed as long as the step's bags last.</summary>
    IReadOnlyList<BrickInfo> GetLooseBricks(BiStep biStep);
}
