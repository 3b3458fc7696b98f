using Engine.Time;

namespace App.Data.Serialization;

/// <summary>Tries again what could not be saved: a child does not know that the disk is full, nor that something waits for room.</summary>
/// <param name="save">False while it still does not go.</param>
internal sealed class LaterSave(Func<bool> save) : IDisposable
{
    private const double SecondsBetweenTries = 10;

    private readonly CancellationTokenSource end = new();
    private bool isTrying;

    public void Ask()
    {
        if (!isTrying) TryAgain().Unawaited();
    }

    /// <summary>The last try.</summary>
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
