namespace InstructionsPlatform.Agents;

/// <summary>An agent that can be told to take no touches for a while.</summary>
public interface IInputLockable
{
    void EnableInput();
    void DisableInput();
}
