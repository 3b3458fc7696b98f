using App.Training;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>Opens an idea of what else can be built.</summary>
public sealed class ScreenParameterExerciseBlueprint(ExerciseVisit visit, Action<bool>? onCompleteCallback) : ScreenParameter
{
    public ExerciseVisit Visit { get; } = visit;
    public Action<bool>? OnCompleteCallback { get; } = onCompleteCallback;
}
