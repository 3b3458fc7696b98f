using App.Sets;
using App.UI.Navigation;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Training.Lessons;

/// <summary>An exercise that opens one of the app's screens, with its appearance.</summary>
/// <param name="ThumbnailSprite">The picture that is used if the exercise has none of its own.</param>
/// <param name="DetailsSprite">The picture in front of the thumbnail.</param>
public sealed record ScreenChangeConfig(ExerciseType ExerciseType, string ThumbnailSprite, string DetailsSprite, UiScreenType UiScreenType);

/// <summary>Opens another screen of the app. The exercise is never marked as completed.</summary>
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
        Button.SetClick(() => navigationController.RequestChangeScreen(config.UiScreenType, TransitionConfigType.None,
            TransitionConfigType.Default));
        AtlasManagementSystem.GetSpriteFromUIAtlas(config.DetailsSprite, sprite => Show(DetailsIcon, sprite));
        if (string.IsNullOrEmpty(Visit.ExerciseData.IconAddress))
            AtlasManagementSystem.GetTrainingSprite(config.ThumbnailSprite, sprite => Show(ThumbnailIcon, sprite));
    }

    private static void Show(Picture picture, Sprite sprite)
    {
        if (picture.Exists()) picture.Sprite = sprite;
    }
}
