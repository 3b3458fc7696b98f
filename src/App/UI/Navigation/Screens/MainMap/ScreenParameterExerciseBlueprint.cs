using App.Training;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>Opens the picture of another idea for building.</summary>
public sealed class ScreenParameterExerciseBlueprint(ExerciseVisit visit, Action<bool>? onCompleteCallback) : ScreenParameter
{
    public ExerciseVisit Visit { get; } = visit;
    public Action<bool>? OnCompleteCallback { get; } = onCompleteCallback;
}
