using App.Sets;
using App.UI.Navigation;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Training.Lessons;

/// <summary>An exercise that is one of the app's own screens, and how it looks.</summary>
/// <param name="ThumbnailSprite">The exercise's own picture comes first, if it has one.</param>
/// <param name="DetailsSprite">Stands on the picture.</param>
public sealed record ScreenChangeConfig(ExerciseType ExerciseType, string ThumbnailSprite, string DetailsSprite, UiScreenType UiScreenType);

/// <summary>Leads to another screen of the app, and is never done.</summary>
public sealed class ExerciseButtonScreenChange : ExerciseButton
{
    private INavigationController navigationController = null!;

    [field: Designed] public IReadOnlyList<ScreenChangeConfig> Configs { get; set; } = [];
    [field: Designed] public Picture DetailsIcon { get; set; } = null!;

    public void InjectDependencies(INavigationController navigationController) => this.navigationController = navigationController;

    protected override void SetUp()
    {
        var config = Configs.FirstOrDefault(config => config.ExerciseType == Visit.ExerciseData.ExerciseType)
            ?? throw new InvalidOperationException("Cannot setup Screen Change Exercise Button due to missing Config.");
        Button.SetClick(() => navigationController.RequestChangeScreen(config.UiScreenType, TransitionConfigType.Appear, TransitionConfigType.Appear, deactivateOriginScreen: false));
        AtlasManagementSystem.GetSpriteFromUIAtlas(config.DetailsSprite, sprite => Show(DetailsIcon, sprite));
        if (string.IsNullOrEmpty(Visit.ExerciseData.IconAddress)) AtlasManagementSystem.GetTrainingSprite(config.ThumbnailSprite, sprite => Show(ThumbnailIcon, sprite));
    }

    private static void Show(Picture picture, Sprite sprite)
    {
        if (picture.Exists()) picture.Sprite = sprite;
    }
}
