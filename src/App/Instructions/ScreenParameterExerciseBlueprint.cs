using App.Sets;
using App.UI.Navigation.Screens;

namespace App.Instructions;

/// <summary>Opens the picture of another idea for building.</summary>
public sealed class ScreenParameterExerciseBlueprint(ExerciseVisit visit, Action<bool>? onCompleteCallback) : ScreenParameter
{
    public ExerciseVisit Visit { get; } = visit;
    public Action<bool>? OnCompleteCallback { get; } = onCompleteCallback;
}
