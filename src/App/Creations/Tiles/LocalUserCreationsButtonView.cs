using System.Globalization;
using App.AccountService;
using App.Atlases;
using App.Creations.ScoreBar;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Creations.Tiles;

/// <summary>The child's latest creations as a stack of photos, with the title and the coins of the newest.</summary>
public sealed class LocalUserCreationsButtonView : Component
{
    private CreationRoom creations = null!;
    private IImageService? imageService;
    private GameModeEventDataCollection gameModes = null!;
    private GamePlayEventDataCollection playEvents = null!;
    private AtlasManagementSystem atlas = null!;

    [field: Designed] public Label Title { get; set; } = null!;

    /// <summary>From front to back.</summary>
    [field: Designed] public Picture[] CreationsImageList { get; set; } = [];
    [field: Designed] public CreationScorebarManager CreationScorebar { get; set; } = null!;

    public void InjectDependencies(CreationRoom creations, IImageService? imageService, GameModeEventDataCollection gameModes,
        GamePlayEventDataCollection playEvents, AtlasManagementSystem atlas)
    {
        this.creations = creations;
        this.imageService = imageService;
        this.gameModes = gameModes;
        this.playEvents = playEvents;
        this.atlas = atlas;
    }

    /// <summary>Leaves the frame empty if a creation has no photo.</summary>
    public void UpdateImages()
    {
        var newest = creations.GetUserCreations().Values.OrderByDescending(static creation => creation.Timestamp)
            .Take(CreationsImageList.Length).ToArray();
        Title.Text = newest is [{ Title: { Length: > 0 } title }, ..] ? title
            : newest is [] ? ""
            : "MOSK_CREATIONS/Default Creation Title".Localize();
        SetCreationBarDetails(newest.FirstOrDefault());
        foreach (var (i, image) in CreationsImageList.Index())
        {
            image.Sprite = i < newest.Length
                ? imageService?.FetchCreationSprite(newest[i].GetUID().ToString(CultureInfo.InvariantCulture), thumbnail: false)
                : null;
            image.Object.Active = image.Sprite is not null;
            if (image.Sprite is { Size: var size }) image.Get<KeepAspect>()!.Ratio = size.X / size.Y;
        }
    }

    protected override void Disabled() => atlas.ReleaseRecapAtlas();

    private void SetCreationBarDetails(UserCreation? creation)
    {
        var record = creation?.GetLevelPlayGameEventCollection();
        CreationScorebar.Object.Active = record is not null
            && CreationScorebar.Setup(record,
                new(UiScreenType.Community, GameModeActiveHex: creation!.GameModeActiveHex, PlayPortalType: creation.PlayPortalType),
                gameModes, playEvents);
    }
}
