using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

/// <summary>A card that shows a part in its real size, to lay one's own upon.</summary>
public interface IAlignmentElementsControl : IControl, IShowHideControl
{
    /// <param name="autoShow">By itself after the list of parts; the builder has not asked.</param>
    void ShowAlignmentElements(AlignmentBrick selectedAlignmentElement, IReadOnlyDictionary<AlignmentBrick, SceneBrick> alignmentElements, Action? onClosed, bool autoShow);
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

    /// <summary>Those to show, each with a brick of the step that stands for it.</summary>
    public IReadOnlyDictionary<AlignmentBrick, SceneBrick>? AlignmentElementsMapping { get; init; }
}
