using App.Figures;
using App.UI.Figures;
using App.UI.Navigation.Screens.LevelPlay;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;

namespace App.Training.Lessons;

/// <summary>A figure to get to know; it waits in its own colour.</summary>
public sealed class ExerciseButtonRosterShortcut : ExerciseButton
{
    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;

    protected override void SetUp()
    {
        if (!Enum.TryParse(Visit.ExerciseData.ExerciseAddress, ignoreCase: true, out FigureType figure)) return;
        FigureImageSelector.SetFigureSprite(OutfitValue.NoOutfit, figure);
        Button.Face!.Tint = LevelPlayColorScheme.Of(figure).Pale;
    }
}
