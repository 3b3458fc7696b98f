namespace InstructionsPlatform.Agents;

/// <summary>An agent whose input can be disabled for a while.</summary>
public interface IInputLockable
{
    void EnableInput();
    void DisableInput();
}
