namespace Engine.Pictures;

/// <summary>
/// Reads and renders pictures off the main thread, a few at a time: the pictures of a whole page are requested together, and on all cores
/// they would delay the frames in which the page appears.
/// </summary>
internal static class PictureWork
{
    [OutlivesRun("belongs to the machine")]
    private static readonly TaskFactory few = new(CancellationToken.None,
        TaskCreationOptions.DenyChildAttach | TaskCreationOptions.HideScheduler, TaskContinuationOptions.None,
        new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(Environment.ProcessorCount / 4, 1)).ConcurrentScheduler);

    public static Task<T> Run<T>(Func<T> work) => few.StartNew(work);
}
