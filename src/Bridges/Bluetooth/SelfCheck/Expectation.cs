/*
 * Starts its timer on construction and reports a violation if the time runs out first. The owner
 * asks IsMetBy about arriving events and must call StopTimer after a match.
 */
using System.Collections;
using System.Globalization;
using Engine.Time;
using Foundation.Logging;

namespace Bridges.Bluetooth.SelfCheck;

/// <summary>An event that must arrive within some seconds of app time. It stays pending when it is late.</summary>
internal sealed class Expectation
{
    private static readonly ILog log = LogManager.GetLogger<Expectation>();

    private readonly string description;
    private readonly Func<object, bool> predicate;
    private readonly Routine timer;

    public Expectation(string description, Func<object, bool> predicate, float timeout)
    {
        this.description = description;
        this.predicate = predicate;
        log.Debug($"Expectation {description} timer started ({timeout.ToString(CultureInfo.InvariantCulture)}s)");
        // The runner survives changes of the scene, so loading another scene does not end the
        // wait.
        timer = BleRoutineRunner.GetDefault().Run(Wait());

        IEnumerator Wait()
        {
            yield return Engine.Time.Wait.Seconds(timeout);
            Violation.Report(log, $"Expectation timeout: {description}");
        }
    }

    public bool IsMetBy(object ev)
    {
        // A predicate that throws counts as not met, so the event still reaches the other
        // expectations and its subscribers.
        try { return predicate(ev); }
        catch (Exception error)
        {
            log.Warn($"Expectation predicate threw. description={description}", error);
            return false;
        }
    }

    public void StopTimer()
    {
        timer.Stop();
        log.Debug($"Expectation {description} timer stopped");
    }
}
