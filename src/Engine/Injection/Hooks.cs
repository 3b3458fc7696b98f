namespace Engine.Injection;

// A single service with one of these hooks is made when the container opens. `IDisposable` is the hook for its end.

/// <summary>Called once, in the order of the bindings, when all services and the scene's objects are there.</summary>
public interface IInitialize
{
    void Initialize();
}

/// <summary>Called in every frame; for a while only, join the loop with <see cref="Time.Loop.Every"/>.</summary>
public interface IEachFrame
{
    void EachFrame();
}

/// <summary>Called in every frame after everything has moved.</summary>
public interface ILateFrame
{
    void LateFrame();
}
