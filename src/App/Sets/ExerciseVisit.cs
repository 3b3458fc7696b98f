namespace App.Sets;

/// <summary>An exercise on the page of its set, with its position. Lessons and exercises are counted from 1.</summary>
public sealed record ExerciseVisit(MoskContentData ContentData, MoskExerciseData ExerciseData,
    (int Lesson, int Exercise) PositionInTraining)
{
    /// <summary>The exercise's name in the usage statistics.</summary>
    public string AnalyticsIdentifier =>
        $"{ContentData.ContentIdentifier}_training_module_{PositionInTraining.Lesson}_{PositionInTraining.Exercise}";
}
