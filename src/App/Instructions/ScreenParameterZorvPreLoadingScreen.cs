using App.Sets;
using App.UI.Navigation.Screens;

namespace App.Instructions;

/// <summary>Opens the screen that is shown before a set's instructions.</summary>
/// <param name="visit">The exercise whose picture is shown.</param>
public sealed class ScreenParameterZorvPreLoadingScreen(ExerciseVisit visit, ZORVParameters zorvParameters) : ScreenParameter
{
    public ExerciseVisit Visit { get; } = visit;

    /// <summary>The instructions to open afterwards.</summary>
    public ZORVParameters ZorvParameters { get; } = zorvParameters;
}
