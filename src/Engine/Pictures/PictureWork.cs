namespace Engine.Pictures;

/// <summary>
/// Reads and paints pictures beside the main thread, a few at a time: those of a whole page come together, and on all cores
/// they would hold up the frames in which the page comes in.
/// </summary>
internal static class PictureWork
{
    [OutlivesRun("belongs to the machine")]
    private static readonly TaskFactory few = new(CancellationToken.None, TaskCreationOptions.DenyChildAttach | TaskCreationOptions.HideScheduler, TaskContinuationOptions.None,
        new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(Environment.ProcessorCount / 4, 1)).ConcurrentScheduler);

    public static Task<T> Run<T>(Func<T> work) => few.StartNew(work);
}
