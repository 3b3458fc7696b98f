using App.Data.UserData;
using App.Sets;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.Videos;
using Engine.Injection;
using Engine.Pictures;

namespace App.Field.Catalogue;

/// <summary>
/// Removes a set from the collection, after asking the user. Its videos go, too, unless another account of this device has the set.
/// </summary>
public sealed class SetRemoval(INavigationController navigationController, CollectionRoom collection, ContentIndex contents,
    IDownloadManagementSystem downloads, OwnerQuestions questions, OwnerRoom owners)
{
    /// <param name="screen">The screen on which the question appears, and to which it returns if the user keeps the set.</param>
    /// <param name="next">The screen that opens when the set is removed.</param>
    public void Ask(MoskContentData set, Sprite picture, UiScreenType screen, UiScreenType next = UiScreenType.FieldUi) =>
        questions.Ask(() => !collection.IsInDigitalCollection(set.ContentIdentifier) ? null : new(
            UiScreenType.FieldUi, PopupIcon.PopupIconType.Brick,
            [new PopupImageData(picture, 100, 100, 100), new PopupHeaderData("MOSK_BI/Remove Set"),
                new PopupBodyData(HasOthers(set)
                    ? "MOSK_TRAINING/Remove But Keep Videos"
                    : "MOSK_TRAINING/Remove From Digital Collection")],
            PopupAnswers.Make(ButtonStyle.ButtonStyleType.Alert, "MOSK_TRAINING/Remove", () => Remove(set, next)),
            (() => navigationController.RequestChangeScreen(screen, TransitionConfigType.PopupOut, TransitionConfigType.None), true)));

    public void Remove(MoskContentData set)
    {
        var videos = HasOthers(set) ? [] : downloads.VideoCollection(set.ContentIdentifier);
        collection.RemoveFromDigitalCollection(set.ContentIdentifier);
        // A bundle is removed together with the last of its unboxed collectibles.
        if (set.IsCollectible && CountUnboxed(set) == 0) collection.RemoveFromDigitalCollection(set.SkuNumber);
        downloads.RemoveVideoCollection(videos);
    }

    /// <summary>Unboxed collectibles of the same bundle; 0 for a set that belongs to none.</summary>
    public int CountUnboxed(MoskContentData set) =>
        contents.CollectiblesOf(set.SkuNumber).Values.Count(collectible =>
            collection.IsUnboxed(collectible.ContentIdentifier));

    private bool HasOthers(MoskContentData set) => CollectionRoom.IsInCollectionOfOthers(set.ContentIdentifier, owners);

    private void Remove(MoskContentData set, UiScreenType next)
    {
        Remove(set);
        if (next == UiScreenType.FieldUi) NavigationEventBus.OnShowSkuContainer.Publish(true);
        navigationController.RequestChangeScreen(next, TransitionConfigType.PopupOut, TransitionConfigType.None);
    }
}

internal sealed class SetRemovalInstaller : Installer
{
    public override void InstallBindings() => Bind<SetRemoval>();
}
