namespace InstructionsPlatform.Chrome;

/// <summary>A message that tells which elements now cover the buttons for the previous and the next step.</summary>
public interface IOccludesNavigation
{
    bool PreviousOccluded { get; }
    bool NextOccluded { get; }
}
