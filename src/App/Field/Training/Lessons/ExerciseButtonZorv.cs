using System.Globalization;
using Engine.Controls;
using Engine.Objects;

namespace App.Field.Training.Lessons;

/// <summary>An exercise with building instructions. Shows how many times the model is built.</summary>
public sealed class ExerciseButtonZorv : ExerciseButton
{
    [field: Designed] public Label CountLabel { get; set; } = null!;
    [field: Designed] public SceneObject MultipleBuild { get; set; } = null!;

    protected override void SetUp()
    {
        var count = Visit.ExerciseData.BuildCount;
        MultipleBuild.Active = count > 1;
        CountLabel.Text = count.ToString(CultureInfo.InvariantCulture) + "x";
    }
}
