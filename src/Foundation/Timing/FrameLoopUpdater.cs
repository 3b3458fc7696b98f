using Engine.Time;

namespace Foundation.Timing;

/// <summary>Calls an action once per frame, in a given phase, for objects that are not components.</summary>
public sealed class FrameLoopUpdater : IDisposable
{
    private IDisposable? running;

    /// <summary>Starts with the next occurrence of the phase; replaces an action set before.</summary>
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
