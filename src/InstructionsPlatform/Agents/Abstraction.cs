namespace InstructionsPlatform.Agents;

/// <summary>An agent's data and the services that it uses.</summary>
public class Abstraction : IDisposable
{
    public virtual void Dispose() { }
}
