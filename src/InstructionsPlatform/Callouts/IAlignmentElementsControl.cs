using InstructionsPlatform.Agents;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

/// <summary>A card that shows a part in its real size, to compare it with the part in the hand.</summary>
public interface IAlignmentElementsControl : IControl, IShowHideControl
{
    /// <param name="autoShow">Whether the card opens automatically after the list of parts instead of by a tap.</param>
    void ShowAlignmentElements(AlignmentBrick selectedAlignmentElement, IReadOnlyDictionary<AlignmentBrick, SceneBrick> alignmentElements,
        Action? onClosed, bool autoShow);

    /// <summary>Returns the opposite of what its name says: true while some elements have not been inspected yet.</summary>
    bool HaveAllElementsBeenInspected(int totalElements);
    void ClearInspectedElements();
    void SetAlignmentElementActive(int index);
    void OnNextButtonClicked();
    IEopItemIconSubscriber SetupEopItemSubscriber();
}

public sealed record CreateAlignmentElementsOptions(IImageService? ImageService, FranchiseData FranchiseData);

public sealed class AlignmentElementsEventArgument : EventArgument
{
    public AlignmentBrick? SelectedAlignmentElement { get; init; }

    /// <summary>The elements to show, each with the brick of the step that represents it.</summary>
    public IReadOnlyDictionary<AlignmentBrick, SceneBrick>? AlignmentElementsMapping { get; init; }
}
