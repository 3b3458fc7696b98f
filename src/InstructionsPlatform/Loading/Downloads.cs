using Engine.Time;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Loading;

/// <summary>Loads assets and reports their progress. A cancelled load ends at once.</summary>
internal static class Downloads
{
    private const double SecondsBetweenReports = 0.1;

    /// <summary>The progress at the end of the downloads; the rest is left for the processing after them.</summary>
    private const float MostProgress = 0.9f;

    /// <summary>Loads pictures that are shown later into the disk cache. One that fails is left out.</summary>
    public static async Task Store(IEnumerable<Asset?> pictures, IProgress<float>? progress, CancellationToken cancellationToken)
    {
        TextureAsset[] missing = [.. pictures.OfType<TextureAsset>().Where(static one => !one.IsCached)
            .DistinctBy(static one => one.Args.FullUrl)];
        foreach (var picture in missing) picture.WithSaveToDisk(true).Optional = true;
        await Load(missing, progress, cancellationToken);
        foreach (var picture in missing) picture.UnloadResources();
    }

    /// <exception cref="RequestOperatorException">Required assets have failed; the exception names them.</exception>
    public static Task Load(Entity? entity, CancellationToken cancellationToken) => Load([entity], null, cancellationToken);

    /// <inheritdoc cref="Load(Entity?, CancellationToken)"/>
    /// <param name="progress">Reports changes only, from 0 to 0.9.</param>
    public static async Task Load(IReadOnlyList<Entity?> entities, IProgress<float>? progress, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        Entity[] wanted = [.. entities.OfType<Entity>().Distinct()];
        var loading = RequestOperatorAsync.LoadEntities(wanted, null, cancellationToken);
        var reported = 0f;
        while (!loading.IsCompleted)
        {
            var current = Math.Min(RequestOperator.GetNormalizedEntityProgress(wanted), MostProgress);
            if (current > reported) progress?.Report(reported = current);
            await Task.WhenAny(loading, Frames.RealDelay(SecondsBetweenReports, CancellationToken.None));
        }
        try { await loading; }
        catch (RequestOperatorException)
        {
            throw new RequestOperatorException([.. wanted.Where(static one => !one.Optional && one.IsFailed())]);
        }
    }
}
