using Engine.Time;

namespace Engine.Storage;

/// <summary>Retries a failed save at regular intervals until it succeeds, for example after a full disk has free space again.</summary>
/// <param name="save">Returns false if saving has failed again.</param>
public sealed class LaterSave(Func<bool> save) : IDisposable
{
    private const double SecondsBetweenTries = 10;

    private readonly CancellationTokenSource end = new();
    private bool isTrying;

    public void Ask()
    {
        if (!isTrying) TryAgain().Unawaited();
    }

    /// <summary>Stops retrying and saves one last time.</summary>
    public void Dispose()
    {
        end.Cancel();
        save();
    }

    private async Task TryAgain()
    {
        isTrying = true;
        try
        {
            do await Frames.RealDelay(SecondsBetweenTries, end.Token);
            while (!save());
        }
        finally { isTrying = false; }
    }
}
