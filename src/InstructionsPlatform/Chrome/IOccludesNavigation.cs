namespace InstructionsPlatform.Chrome;

/// <summary>A message that says what now lies in front of the buttons for the previous and the next step.</summary>
public interface IOccludesNavigation
{
    bool PreviousOccluded { get; }
    bool NextOccluded { get; }
}
