using App.Atlases;
using App.Data.UserData;
using App.Sets;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Training;

/// <summary>The set's picture and name, on the background of its biome.</summary>
public sealed class TrainingHeader : Component
{
    private CollectionRoom collection = null!;
    private AtlasManagementSystem atlases = null!;
    private string shown = "";
    private float textsBelowPicture;

    [field: Designed] public Picture SetImage { get; set; } = null!;
    [field: Designed] public Label SetHeadline { get; set; } = null!;
    [field: Designed] public Localize SetDescription { get; set; } = null!;
    [field: Designed] public SceneObject RetiredLabel { get; set; } = null!;

    /// <summary>Covers the whole page.</summary>
    [field: Designed] public Picture TiledBackground { get; set; } = null!;

    /// <summary>Replaces the tiled background on the pages of tutorials.</summary>
    [field: Designed] public Picture TutorialBackground { get; set; } = null!;
    [field: Designed] public RacingStatsView RacingStats { get; set; } = null!;
    [field: Designed] public UiRect Texts { get; set; } = null!;

    /// <summary>Position of the texts if there is no picture above them.</summary>
    [field: Designed] public float TextsWithoutPicture { get; set; }

    /// <summary>Whether the set's picture is loaded.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Raised whenever the picture changes.</summary>
    public event Action<Sprite>? OnSetImageChanged;

    public void InjectDependencies(CollectionRoom collection, AtlasManagementSystem atlases)
    {
        this.collection = collection;
        this.atlases = atlases;
    }

    public void Show(MoskContentData set)
    {
        var tag = set.MoskCatalogData.LocalizationTag;
        SetDescription.Object.Active = tag.Length > 0;
        if (tag.Length > 0) SetDescription.SetTerm((tag == "Racing" ? "MOSK_RACING/" : "MOSK_BI/") + tag);
        SetHeadline.Object.Active = !set.IsHidden;
        SetHeadline.Text = set.IsStarterCourse ? "MOSK_TRAINING/Build Play".Localize() : set.ContentIdentifier.Replace('_', '-');
        RetiredLabel.Active = !set.IsHidden && set.IsRetired();
        RacingStats.Object.Active = tag == "Racing";
        Texts.Position2 = new(0, set.IsHidden ? TextsWithoutPicture : textsBelowPicture);
        ShowBackground(set, tag);
        ShowPicture(set);
    }

    protected override void Created() => textsBelowPicture = Texts.Position2.Y;

    private void ShowBackground(MoskContentData set, string tag)
    {
        var tutorial = tag switch { "Two Player" => "meadow-and-snow", "Gifts and Fruits" => "hills", _ => "" };
        (TutorialBackground.Object.Active, TiledBackground.Object.Active) = (tutorial.Length > 0, tutorial.Length == 0);
        if (tutorial.Length > 0) atlases.GetSpriteFromUIAtlas(tutorial, sprite => TutorialBackground.Sprite = sprite);
        else atlases.GetSpriteFromUIAtlas(set.GamePlayType == GamePlayType.Race ? "tile_grey" : $"tile_{set.BiomeType}".ToLowerInvariant(),
            sprite => TiledBackground.Sprite = sprite);
    }

    /// <summary>Shows the set's box until the set is built completely.</summary>
    private void ShowPicture(MoskContentData set)
    {
        var isUnboxed = collection.IsUnboxed(set.ContentIdentifier);
        var wanted = $"{set.ContentIdentifier} {isUnboxed}";
        SetImage.Object.Active = !set.IsHidden;
        if (shown == wanted || set.IsHidden) return;
        (shown, IsReady) = (wanted, false);
        if (isUnboxed) atlases.GetFieldSprite(set.ContentIdentifier, set.IsStarterCourse, set.WaveNumber, Take);
        else atlases.GetBoxSprite(set.ContentIdentifier, set.IsStarterCourse, set.WaveNumber, Take);

        void Take(Sprite sprite)
        {
            if (!this.Exists() || shown != wanted) return;
            (SetImage.Sprite, IsReady) = (sprite, true);
            OnSetImageChanged?.Invoke(sprite);
        }
    }
}
