namespace Engine.Injection;

// A single service that implements one of these hooks is made when the container opens. `IDisposable` is the hook for its end.

/// <summary>Called once, in the order of the bindings, when all services and the scene's objects exist.</summary>
public interface IInitialize
{
    void Initialize();
}

/// <summary>Called in every frame. To be called only for a while, use <see cref="Time.Loop.Every"/> instead.</summary>
public interface IEachFrame
{
    void EachFrame();
}

/// <summary>Called in every frame after all movements.</summary>
public interface ILateFrame
{
    void LateFrame();
}
