using App.Counts;
using App.Toys;

namespace App.Figures.Updating;

public enum FigureUpdateStage
{
    /// <summary>The figure waits for an answer, or for the images that it still needs after a restart.</summary>
    Asked,
    Sending,

    /// <summary>All images for this connection have been sent.</summary>
    Restarting,

    /// <summary>Done, failed, declined or left. The figure's next question begins another update.</summary>
    Over,
}

/// <summary>The update of one figure, from the question about it to its end, across all restarts in between.</summary>
public sealed class FigureUpdate(FigureFlashContainer question, IReadOnlyList<FlashingPayload> payloads)
{
    private int stepIndex;

    /// <summary>The last question. The figure asks again after each restart, as long as images remain to be sent.</summary>
    public FigureFlashContainer Question { get; private set; } = question;
    public IFigureModel Figure => Question.FigureToFlash;
    public FigureUpdateStage Stage { get; internal set; }
    public bool IsUnderWay => Stage is FigureUpdateStage.Sending or FigureUpdateStage.Restarting;

    public IReadOnlyList<FlashingPayload> Payloads => payloads;
    public int StepCount => payloads.Sum(static payload => payload.FlashSteps.Count);

    /// <summary>The index of the current payload; equal to the number of payloads when all are sent.</summary>
    public int PayloadIndex { get; private set; }
    public FlashStepType Step => payloads[PayloadIndex].FlashSteps[stepIndex].FlashStepType;

    /// <summary>Whether the backup firmware has already been installed.</summary>
    public bool IsAfterBackup => PayloadIndex > 0 && payloads[0].FlashSteps[0].FlashStepType == FlashStepType.BackupFirmware;

    /// <summary>What the figure was like before the update; null once the update has been counted, or if it has failed.</summary>
    internal FigureAnalyticsData? Before { get; set; }
    internal double Began { get; set; }
    internal double Took { get; set; }

    /// <summary>The part of the whole update that is done, from 0 to 1, when <paramref name="part"/> of the current payload is.</summary>
    public float Progress(float part)
    {
        if (PayloadIndex == payloads.Count) return 1;
        var before = payloads.Take(PayloadIndex).Sum(static payload => payload.FlashSteps.Count);
        return (before + payloads[PayloadIndex].FlashSteps.Count * part) / StepCount;
    }

    /// <summary>Whether a question is about the images that remain to be sent, and not about an update of its own.</summary>
    internal bool GoesOnWith(FigureFlashContainer next) => Stage == FigureUpdateStage.Restarting
        && next.FigureToFlash.DeviceID == Figure.DeviceID && !(IsAfterBackup && next.HasWrongBackupFirmware);

    internal void GoOn(FigureFlashContainer next) => (Question, Stage) = (next, FigureUpdateStage.Asked);

    internal void EndStep()
    {
        if (++stepIndex < payloads[PayloadIndex].FlashSteps.Count) return;
        PayloadIndex++;
        stepIndex = 0;
    }
}
