using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;

namespace App.Field.Training.Lessons;

/// <summary>An exercise for connecting a figure; it is shown in the figure's colour.</summary>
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
