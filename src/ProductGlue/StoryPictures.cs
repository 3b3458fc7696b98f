using Engine.Time;
using InstructionsPlatform.Loading;

namespace ProductGlue;

/// <summary>
/// Loads the pictures of a set's stories from the web. On a slow network a path opens without them: those that have not come yet would hold
/// up whatever else is loaded, so they wait until it is open.
/// </summary>
internal sealed class StoryPictures(SkuAssetAccessor set, CancellationToken visit)
{
    private const double SecondsForPictures = 5;

    private CancellationTokenSource pause = new();
    private Task loading = Task.CompletedTask;

    /// <summary>Completes when all are there, or after some seconds.</summary>
    public async Task LoadAtFirst()
    {
        Load();
        var latest = Clock.RealNow + SecondsForPictures;
        await Frames.Until(() => loading.IsCompleted || Clock.RealNow >= latest, visit);
        Pause();
    }

    public void Pause() => pause.Cancel();

    public void GoOn()
    {
        if (!loading.IsCompletedSuccessfully) Load();
    }

    private void Load()
    {
        pause = CancellationTokenSource.CreateLinkedTokenSource(visit);
        loading = set.LoadStoryPictures(pause.Token);
        loading.Unawaited();
    }
}
