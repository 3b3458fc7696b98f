using System.Collections;
using DeviceSdk.Devices;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// Decides when an interrogation is over. Hubs do not say how much there is to ask, so it ends well when everything asked is
/// answered and nothing new has come for a while, or the full time has passed.
/// </summary>
internal sealed class ConnectInterrogationTimer
{
    public const double MINIMUM_INTERROGATION_TIME = 8;
    public const double MAX_TIME_TO_WAIT_FOR_NEXT_PACKAGE_DURING_INTERROGATION = 2.5;

    private static readonly ILog log = LogManager.GetLogger<ConnectInterrogationTimer>();

    private readonly Func<bool> servicesAreFullyKnown;
    private readonly Action<bool> onCompletion;
    private readonly IZEKODeviceConfig config;

    private bool gotHubAlerts, gotHubProperties, minimumTimePassed;
    private double globalEnd, idleEnd;
    private Routine? watch;

    public ConnectInterrogationTimer(Func<bool> servicesAreFullyKnown, Action<bool> onCompletion, IZEKODeviceConfig config)
    {
        (this.servicesAreFullyKnown, this.onCompletion, this.config) = (servicesAreFullyKnown, onCompletion, config);
        log.Debug("ConnectInterrogationTimer created");
        Restart();
    }

    public enum InterrogationState { InProgress, Complete, Failed }

    public InterrogationState CurrentState { get; private set; }
    private bool IsDone => CurrentState != InterrogationState.InProgress;

    /// <summary>Starts a new round; what is known stays known.</summary>
    public void Restart()
    {
        minimumTimePassed = false;
        CurrentState = InterrogationState.InProgress;
        StopTimers();
        StartGlobalTimer();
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

    public void MinorProgressTick() => RestartLocalTimer();

    public void MajorProgressTick()
    {
        if (IsDone) return;
        if (minimumTimePassed && gotHubAlerts && gotHubProperties && servicesAreFullyKnown())
        {
            log.Info("Interrogation completed.");
            Terminate(true);
        }
        else RestartLocalTimer();
    }

    public void Cancel() => AbortInterrogation("Cancelled");

    private void StartGlobalTimer()
    {
        globalEnd = Clock.Now + MINIMUM_INTERROGATION_TIME;
        watch = Routine.Start(Watch());
    }

    private void RestartLocalTimer() => idleEnd = Clock.Now + MAX_TIME_TO_WAIT_FOR_NEXT_PACKAGE_DURING_INTERROGATION;

    private void StopTimers()
    {
        watch?.Stop();
        idleEnd = double.PositiveInfinity; // runs from the first progress on
    }

    private IEnumerator Watch()
    {
        while (!IsDone)
        {
            yield return null;
            if (!IsDone && Clock.Now >= globalEnd && !minimumTimePassed) GlobalTimeIsUp();
            if (!IsDone && Clock.Now >= idleEnd) IdleTimeIsUp();
        }
    }

    private void GlobalTimeIsUp()
    {
        log.Debug("Interrogation minimum-timer triggered");
        minimumTimePassed = true;
        if (!gotHubAlerts) AbortInterrogation("Hub alerts missing at global timeout");
        else if (!gotHubProperties) AbortInterrogation("Hub properties missing at global timeout");
        else MajorProgressTick();
    }

    private void IdleTimeIsUp()
    {
        log.Debug("Interrogation idle-timer triggered");
        minimumTimePassed = true;
        MajorProgressTick();
        if (!IsDone) AbortInterrogation("Idle timeout.");
    }

    private void AbortInterrogation(string reason)
    {
        log.Warn($"Interrogation aborted: {reason}");
        Terminate(false);
    }

    private void Terminate(bool success)
    {
        if (IsDone)
        {
            log.Error($"Double done! {success}");
            return;
        }
        success |= config.IgnoreFailedInterrogationEvents;
        CurrentState = success ? InterrogationState.Complete : InterrogationState.Failed;
        StopTimers();
        onCompletion(success);
    }
}
