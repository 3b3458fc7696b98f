using System.Runtime.CompilerServices;

namespace Engine.Objects;

/// <summary>A scene that is being loaded. It can be awaited; a routine waits for its <see cref="Task"/>.</summary>
public sealed class SceneLoad
{
    private readonly TaskCompletionSource<Scene> done = new();

    public Task<Scene> Task => done.Task;
    public bool IsDone => done.Task.IsCompleted;

    /// <summary>0 while the scene is being loaded, 1 when it is ready.</summary>
    public float Progress => done.Task.IsCompletedSuccessfully ? 1 : 0;

    public TaskAwaiter<Scene> GetAwaiter() => done.Task.GetAwaiter();

    internal void Finish(Scene scene) => done.SetResult(scene);

    internal void Fail(Exception error)
    {
        done.SetException(error);
        _ = done.Task.Exception; // marks the exception as observed: it is logged already
    }
}
