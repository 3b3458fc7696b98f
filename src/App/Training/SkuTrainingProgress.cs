namespace App.Training;

/// <summary>How many of a set's exercises are done.</summary>
public readonly record struct SkuTrainingProgress(int CompletedCount, int TotalCount, int? MoskContentDataUid = null)
{
    public bool IsCompleted => MoskContentDataUid is not null && CompletedCount == TotalCount;
}
