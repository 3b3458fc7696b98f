using App.Toys;
using App.UI.Navigation.Screens;

namespace App.Play.Levels;

/// <summary>Opens the screen that asks to put the figure on the start.</summary>
public sealed class ScreenParameterLevelStartCue : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; set; }

    /// <summary>The numbers of lesson and exercise; null outside a training.</summary>
    public (int Lesson, int Exercise)? PositionInTraining { get; set; }
    public string TrainingGroupAnalyticsIdentifier { get; set; } = "";
    public FigureType FigureToShow { get; set; } = FigureType.Unknown;
}
