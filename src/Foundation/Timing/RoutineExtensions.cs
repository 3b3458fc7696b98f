using System.Collections;
using Engine.Time;

namespace Foundation.Timing;

public static class RoutineExtensions
{
    /// <summary>Runs until all routines have ended; they run at the same time.</summary>
    public static IEnumerator WaitForMultipleRoutines(this IReadOnlyCollection<Routine> routines)
    {
        while (routines.Any(routine => routine.IsRunning)) yield return null;
    }
}
