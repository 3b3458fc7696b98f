namespace InstructionsPlatform.StepChanges;

/// <summary>Disables and enables the input of the model, the bar and the parts panel together. Calls are not counted.</summary>
public interface IInputLocker
{
    void Lock();
    void Unlock();
}
