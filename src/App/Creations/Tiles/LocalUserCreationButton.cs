using System.Globalization;
using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Creations.Tiles;

/// <summary>One of the child's own creations, with its coins and a mark if its photo was not approved.</summary>
public sealed class LocalUserCreationButton : UserCreationButton
{
    private CreationRoom creations = null!;
    private GameModeEventDataCollection gameModeEventDataCollection = null!;
    private GamePlayEventDataCollection gamePlayEventDataCollection = null!;
    private ISharingUtility? sharingUtility;
    private MoskInspirationContentData? contentData;

    [field: Designed] public CreationScorebarManager CreationScoreBar { get; set; } = null!;
    [field: Designed] public SceneObject RejectedNotification { get; set; } = null!;

    public void InjectDependencies(CreationRoom creations, GameModeEventDataCollection gameModes, GamePlayEventDataCollection playEvents,
        ISharingUtility? sharingUtility)
    {
        this.creations = creations;
        gameModeEventDataCollection = gameModes;
        gamePlayEventDataCollection = playEvents;
        this.sharingUtility = sharingUtility;
    }

    public string CreationId => contentData is null ? "" : contentData.GetUID().ToString(CultureInfo.InvariantCulture);

    /// <summary>The photo is loaded again, as it may have changed even if the creation is the same.</summary>
    public void Initialize(MoskInspirationContentData contentData, Action onPressed)
    {
        if (this.contentData?.GetUID() == contentData.GetUID()) AskAgain();
        else
        {
            StartAnew();
            RejectedNotification.Active = false;
        }
        this.contentData = contentData;
        OnPressed(onPressed);
        SetScoreBarContent();
        UpdateSharedState().Unawaited();
    }

    private void SetScoreBarContent()
    {
        var record = creations.GetUserCreation(contentData!.GetUID())?.GetLevelPlayGameEventCollection();
        CreationScoreBar.Object.Active = record is not null && CreationScoreBar.Setup(record,
            new(UiScreenType.Community, GameModeActiveHex: record.GameModeActiveHex, PlayPortalType: contentData.PlayPortalType),
            gameModeEventDataCollection, gamePlayEventDataCollection);
    }

    /// <summary>Asks the service whether the shared photo was approved. The mark stays unchanged until the answer arrives.</summary>
    public async Task UpdateSharedState()
    {
        if (contentData is not { } shown || sharingUtility is null || creations.GetUserCreation(shown.GetUID()) is not { } creation)
            return;
        var state = sharingUtility.GetSharingState(creation);
        if (state == SharingState.WaitingForBackend) state = (await sharingUtility.GetModerationStatus(creation)).State;
        if (this.Exists() && contentData == shown && state != SharingState.SharingFailed)
            RejectedNotification.Active = state == SharingState.ShareRejected;
    }
}

[Template]
internal static class OwnCreationTemplate
{
    internal static LocalUserCreationButton Make() =>
        UserCreationButton.Make<LocalUserCreationButton>(nameof(LocalUserCreationButton), Device.IsTablet ? 8 : 5, tile =>
        {
            var (edge, side) = Device.IsTablet ? (8, 44) : (5, 28);
            var camera = tile.Animator.Put<LineIcon>("Camera", icon =>
            {
                icon.Path = CreationIcons.Camera;
                icon.Tint = ColorLibrary.PaleBlue;
            });
            camera.Rect.Pin(new(0.5f), new(0, side / 2f), new(2 * side));
            camera.Object.ChildIndex = 0; // the photo covers it, if there is one
            var bar = tile.Animator.PutScorebar("ScoreBar", side);
            bar.Rect.Fill(edge, edge, edge);
            bar.Rect.AnchorHigh = new(1, 0);
            bar.Rect.Pivot = new(0.5f, 0);
            bar.Rect.ExtraSize = new(-2 * edge, side);
            bar.Rect.Position2 = new(0, edge);
            var mark = tile.Animator.Put<Shape>("Rejected", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.Red;
                shape.Ring = 3;
            });
            mark.Rect.Pin(new(1, 1), new(-edge - 3), new(side));
            var icon = mark.Object.Put<Picture>("Icon", picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("icons/exclamation");
                picture.KeepsAspect = true;
            });
            icon.Rect.Fill(side / 5f, side / 5f, side / 5f, side / 5f);
            (tile.CreationScoreBar, tile.RejectedNotification) = (bar, mark.Object);
        });
}
