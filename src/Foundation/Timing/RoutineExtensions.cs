using System.Collections;
using Engine.Time;

namespace Foundation.Timing;

public static class RoutineExtensions
{
    /// <summary>Ends when all of them have; they run side by side.</summary>
    public static IEnumerator WaitForMultipleRoutines(this IReadOnlyCollection<Routine> routines)
    {
        while (routines.Any(routine => routine.IsRunning)) yield return null;
    }
}
