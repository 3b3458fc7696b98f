using ModelToolkit.Utilities;

namespace ModelToolkit.Assets;

public sealed class RequestOperatorException(IReadOnlyList<Entity> failedEntities) : Exception
{
    /// <summary>The failed entity, or all entities of the failed batch.</summary>
    public IReadOnlyList<Entity> FailedEntities { get; } = failedEntities;

    public override string Message => "Not loaded: "
        + string.Join(", ", FailedEntities.Select(static entity => entity is Asset asset ? asset.Args.FullUrl : entity.GetType().Name));
}

/// <summary>The request operator for callers that await. Cancelling one loading stops all waiting and running work.</summary>
public static class RequestOperatorAsync
{
    private const int Priority = 1;

    public static Task<Entity> LoadEntity(Entity entity, CancellationToken cancellationToken = default)
    {
        var source = new TaskCompletionSource<Entity>();
        RequestOperator.Instance.ScheduleSingle(entity, (status, caller) =>
        {
            if (cancellationToken.IsCancellationRequested || (status & EntityStatus.Cancelled) != 0)
                source.TrySetCanceled(cancellationToken);
            else if (status != EntityStatus.Complete) source.TrySetException(new RequestOperatorException([caller]));
            else source.TrySetResult(caller);
        }, Priority);
        return Await(source.Task, cancellationToken);
    }

    /// <summary>Reports the share of entities that have ended. The first failure stops the others.</summary>
    public static Task<IReadOnlyList<Entity>> LoadEntities(
        IReadOnlyList<Entity> entities, IProgress<float>? progress = null, CancellationToken cancellationToken = default)
    {
        var source = new TaskCompletionSource<IReadOnlyList<Entity>>();
        var ended = 0;
        RequestOperator.Instance.ScheduleMany(entities, (_, _) => progress?.Report(++ended / (float)entities.Count), Priority, status =>
        {
            if (cancellationToken.IsCancellationRequested) source.TrySetCanceled(cancellationToken);
            // This also happens when other code has stopped the batch: then none of its entities counts as failed.
            else if (status != EntityStatus.Complete) source.TrySetException(new RequestOperatorException(entities));
            else source.TrySetResult(entities);
        }, stopAllOnFail: true);
        return Await(source.Task, cancellationToken);
    }

    private static Task<T> Await<T>(Task<T> loading, CancellationToken cancellationToken) =>
        loading.WithCancellation(cancellationToken, () => RequestOperator.Instance.StopDownloads());
}
