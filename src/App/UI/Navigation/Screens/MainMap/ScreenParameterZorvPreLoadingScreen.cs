using App.Training;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>Shows what is going to be built while its instructions are made ready.</summary>
/// <param name="visit">Whose picture is shown.</param>
public sealed class ScreenParameterZorvPreLoadingScreen(ExerciseVisit visit, ZORVParameters zorvParameters) : ScreenParameter
{
    public ExerciseVisit Visit { get; } = visit;

    /// <summary>What the instructions are to open.</summary>
    public ZORVParameters ZorvParameters { get; } = zorvParameters;
}
