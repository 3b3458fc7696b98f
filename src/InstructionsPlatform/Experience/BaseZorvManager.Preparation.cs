using Engine;

namespace InstructionsPlatform.Experience;

// Lets a host that embeds the instructions prepare a visit before its start, and clean up after it.
public abstract partial class BaseZorvManager
{
    private Task? preparation;

    /// <summary>Prepares the visit before its start, which otherwise does so itself. A repeated request prepares it again.</summary>
    /// <param name="onDone">Called with false if the visit is open already, or if the preparation has failed.</param>
    public async Task RequestManagerInitialize(CancellationToken token, Action<bool> onDone)
    {
        if (experience is not null)
        {
            EngineLog.Error("Experience already initialized, cannot initialize again");
            onDone(false);
            return;
        }
        if (preparation is { IsCompleted: true }) preparation = null;
        try { await InitializeAsync(token); }
        catch (Exception error)
        {
            EngineLog.Error(error, nameof(BaseZorvManager));
            onDone(false);
            throw;
        }
        onDone(true);
    }

    /// <summary>Ends the visit if it is still open, and releases what its preparation has made.</summary>
    public async Task RequestCleanupManager(Action<bool> onDone)
    {
        try
        {
            if (experience is not null) await ExperienceExitAsync();
            await CleanupManagerAsync();
        }
        catch (Exception error)
        {
            EngineLog.Error(error, nameof(BaseZorvManager));
            onDone(false);
            return;
        }
        onDone(true);
    }

    /// <summary>Makes what this kind of visit needs before its start.</summary>
    protected virtual Task InitializeManagerAsync(CancellationToken token) => Task.CompletedTask;

    protected virtual Task CleanupManagerAsync() => Task.CompletedTask;

    private async Task InitializeAsync(CancellationToken token)
    {
        // Only the first caller is told of a failure.
        if (preparation is { IsCompleted: false } running)
            await running.WaitAsync(token).ConfigureAwait(
                ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
        else if (preparation is { IsCompletedSuccessfully: true })
            EngineLog.Warning("ZorvManager already initialized, cannot initialize again");
        else await (preparation = InitializeManagerAsync(token));
    }
}
