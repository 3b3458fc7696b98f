using InstructionsPlatform.Agents;

namespace InstructionsPlatform.StepChanges;

public sealed class InputLocker(params IReadOnlyList<IInputLockable> lockables) : IInputLocker
{
    public void Lock()
    {
        foreach (var lockable in lockables) lockable.DisableInput();
    }

    public void Unlock()
    {
        foreach (var lockable in lockables) lockable.EnableInput();
    }
}
