namespace InstructionsPlatform.StepChanges;

/// <summary>Takes the touches from the model, the bar and the parts panel together. It does not count.</summary>
public interface IInputLocker
{
    void Lock();
    void Unlock();
}
