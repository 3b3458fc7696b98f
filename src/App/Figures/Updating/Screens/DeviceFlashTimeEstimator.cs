using System.Collections;
using System.Globalization;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Figures.Updating.Screens;

/// <summary>Estimates how many minutes an update still takes, from the speed so far.</summary>
public sealed class DeviceFlashTimeEstimator : Component
{
    private const double SecondsBetweenCalculationForPayload = 10, SecondsBetweenCalculationForInitialPayload = 3;
    private const string CalculatingTimeKey = "MOSK_DEVICE_UPDATE/Calculating Time",
        AboutXMinutesLeftKey = "MOSK_DEVICE_UPDATE/Minutes Left",
        LessThanAMinuteLeftKey = "MOSK_DEVICE_UPDATE/Less than one minute";

    private IDeviceFlashManager flashManager = null!;

    /// <summary>Runs while a payload is being sent.</summary>
    private Routine? estimate;
    private double percentageCompleted, initialTimeEstimated, remainingTimeInMinutesForActivePayload;

    [field: Designed] public Label TimeLeftText { get; set; } = null!;

    /// <summary>In KB per second, used until a speed has been measured.</summary>
    [field: Designed] public float AverageFlashingSpeed { get; set; } = 20;

    private FigureUpdate Update => flashManager.Update!;
    private bool IsLastPayload => Update.PayloadIndex >= Update.Payloads.Count - 1;

    public void InjectDependencies(IDeviceFlashManager flashManager) => this.flashManager = flashManager;

    protected override void Enabled()
    {
        Forget();
        TimeLeftText.ShowComposed(static () => CalculatingTimeKey.Localize());
        flashManager.OnUpdateProgress += Progressed;
        flashManager.OnFigureUpdateFailed += Failed;
    }

    protected override void Disabled()
    {
        flashManager.OnUpdateProgress -= Progressed;
        flashManager.OnFigureUpdateFailed -= Failed;
    }

    private void Failed(FlashingException error) => Forget();

    private void Forget()
    {
        EndPayload();
        initialTimeEstimated = 0;
    }

    private void EndPayload()
    {
        estimate?.Stop();
        estimate = null;
        remainingTimeInMinutesForActivePayload = 0;
    }

    private void Progressed(float completed)
    {
        percentageCompleted = completed;
        if (completed <= 0) return;
        if (completed < 1)
        {
            estimate ??= Run(Estimate());
            return;
        }
        EndPayload();
        if (IsLastPayload) Show(0);
    }

    private IEnumerator Estimate()
    {
        double sinceCalculation = 0, sinceStart = 0;
        while (true)
        {
            if (sinceCalculation > SecondsBetweenCalculationForInitialPayload && Update.Payloads.Count > 1 && initialTimeEstimated == 0)
                Show(initialTimeEstimated = EstimateAll());
            if (sinceCalculation >= SecondsBetweenCalculationForPayload && percentageCompleted > 0)
            {
                Show(EstimateRest(sinceStart));
                sinceCalculation = 0;
            }
            yield return null;
            sinceCalculation += Clock.Delta;
            sinceStart += Clock.Delta;
        }
    }

    /// <summary>Adds a minute per step to the transfer time: the figure unpacks the step's image and restarts.</summary>
    private double EstimateAll()
    {
        var speed = KilobytesOf(Update.Payloads[0]) * percentageCompleted / SecondsBetweenCalculationForInitialPayload;
        if (speed <= 0) speed = AverageFlashingSpeed;
        return Update.Payloads.Sum(KilobytesOf) / speed / 60 + Update.StepCount;
    }

    private double EstimateRest(double sinceStart)
    {
        var minutes = (1 - percentageCompleted) / (percentageCompleted / sinceStart * 60);
        if (IsLastPayload) return minutes;
        // Subtracts the time that this payload has taken since from the first estimate.
        if (remainingTimeInMinutesForActivePayload == 0) remainingTimeInMinutesForActivePayload = minutes;
        return initialTimeEstimated - (remainingTimeInMinutesForActivePayload - minutes);
    }

    private static double KilobytesOf(FlashingPayload payload) => payload.FlashSteps.Sum(static step => step.BinarySize) / 1024;

    private void Show(double minutes) => TimeLeftText.ShowComposed(() => minutes > 1
        ? AboutXMinutesLeftKey.LocalizeAndReplacePlaceholders(Math.Round(minutes).ToString(CultureInfo.InvariantCulture))
        : LessThanAMinuteLeftKey.Localize());
}
