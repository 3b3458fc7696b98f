using Engine.Time;

namespace Foundation.Timing;

/// <summary>Calls an action once in each frame, at one of its steps, for things that are no components.</summary>
public sealed class FrameLoopUpdater : IDisposable
{
    private IDisposable? running;

    /// <summary>Starts with the next such step; an action from before is dropped.</summary>
    public void StartUpdating(Action updateAction, Phase updateTiming)
    {
        StopUpdating();
        running = Loop.Every(updateTiming, updateAction);
    }

    public void StopUpdating()
    {
        running?.Dispose();
        running = null;
    }

    public void Dispose() => StopUpdating();
}
