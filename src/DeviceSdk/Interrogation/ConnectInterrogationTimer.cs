using System.Collections;
using DeviceSdk.Devices;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.Interrogation;

/// <summary>
/// Decides when an interrogation is over. Nobody tells how much there is to ask, so it ends well when everything asked
/// is answered and nothing new has come for a while, or the full time has passed.
/// </summary>
internal sealed class ConnectInterrogationTimer
{
    public const double MINIMUM_INTERROGATION_TIME = 8;
    public const double MAX_TIME_TO_WAIT_FOR_NEXT_PACKAGE_DURING_INTERROGATION = 2.5;

    private static readonly ILog log = LogManager.GetLogger<ConnectInterrogationTimer>();

    private readonly Func<bool> servicesAreFullyKnown;
    private readonly Action<bool> onCompletion;
    private readonly IZEKODeviceConfig config;

    private bool gotHubAlerts, gotHubProperties, minimumTimePassed, done;
    private double globalEnd, idleEnd;
    private Routine? watch;

    public ConnectInterrogationTimer(Func<bool> servicesAreFullyKnown, Action<bool> onCompletion, IZEKODeviceConfig config)
    {
        (this.servicesAreFullyKnown, this.onCompletion, this.config) = (servicesAreFullyKnown, onCompletion, config);
        log.Debug("ConnectInterrogationTimer created");
        Restart();
    }

    /// <summary>Starts a new round; what is known stays known.</summary>
    public void Restart()
    {
        minimumTimePassed = done = false;
        globalEnd = Clock.Now + MINIMUM_INTERROGATION_TIME;
        idleEnd = double.PositiveInfinity; // runs from the first progress on
        watch?.Stop();
        watch = Routine.Start(Watch());
    }

    public void GotHubAlerts()
    {
        gotHubAlerts = true;
        MajorProgressTick();
    }

    public void GotHubProperties()
    {
        gotHubProperties = true;
        MajorProgressTick();
    }

    public void MinorProgressTick() => idleEnd = Clock.Now + MAX_TIME_TO_WAIT_FOR_NEXT_PACKAGE_DURING_INTERROGATION;

    public void MajorProgressTick()
    {
        if (done) return;
        if (minimumTimePassed && gotHubAlerts && gotHubProperties && servicesAreFullyKnown())
        {
            log.Info("Interrogation completed.");
            Terminate(true);
        }
        else MinorProgressTick();
    }

    public void Cancel() => AbortInterrogation("Cancelled");

    private IEnumerator Watch()
    {
        while (!done)
        {
            yield return null;
            if (!done && Clock.Now >= globalEnd && !minimumTimePassed) GlobalTimeIsUp();
            if (!done && Clock.Now >= idleEnd) IdleTimeIsUp();
        }
    }

    private void GlobalTimeIsUp()
    {
        minimumTimePassed = true;
        if (!gotHubAlerts) AbortInterrogation("Hub alerts missing at global timeout");
        else if (!gotHubProperties) AbortInterrogation("Hub properties missing at global timeout");
        else MajorProgressTick();
    }

    private void IdleTimeIsUp()
    {
        minimumTimePassed = true;
        MajorProgressTick();
        if (!done) AbortInterrogation("Idle timeout.");
    }

    private void AbortInterrogation(string reason)
    {
        log.Warn($"Interrogation aborted: {reason}");
        Terminate(false);
    }

    private void Terminate(bool success)
    {
        done = true;
        onCompletion(success || config.IgnoreFailedInterrogationEvents);
    }
}
