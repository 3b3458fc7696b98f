namespace App.Field.Training;

/// <summary>The number of completed exercises of a set.</summary>
public readonly record struct SkuTrainingProgress(int CompletedCount, int TotalCount, int? MoskContentDataUid = null)
{
    public bool IsCompleted => MoskContentDataUid is not null && CompletedCount == TotalCount;
}
