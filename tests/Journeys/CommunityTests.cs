using App.Data;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Navigation.Screens.Community;
using App.UI.Navigation.Screens.Community.Tiles;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace Journeys;

public sealed class CommunityTests
{
    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void A_child_likes_and_keeps_a_post_and_never_sees_a_blocked_maker_again(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        WaitFor(journey, UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Community");
        WaitFor(journey, UiScreenType.Community);
        journey.WaitFor("the pictures are there", () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene));
        HandClock.Advance(1);
        journey.Keep("community-" + device);
        var first = Tiles[0].Post!.VessaroPostId;
        TapFirst(journey);
        WaitFor(journey, UiScreenType.RemoteUserCreationContent);
        var post = Scenes.FindAny<NavigationScreenRemoteUserCreation>()!;
        journey.WaitFor("the post is there", () => !post.Loader.Active && post.LikeCounter.Text != "0");
        var likes = int.Parse(post.LikeCounter.Text);
        journey.Tap("Like");
        journey.WaitFor("the like is counted", () => post.LikeCounter.Text == $"{likes + 1}");
        journey.Tap("Keep");
        HandClock.Advance(4);
        journey.Keep("post-" + device);
        journey.Tap("RemoteUserCreationContent/Back");
        WaitFor(journey, UiScreenType.Community);
        Assert.True(Services.Current!.Get<IDataManager>().IsContentFavorite(first));
        Assert.True(Tiles[0].FavoriteBookmark.ActiveInScene);

        TapFirst(journey);
        WaitFor(journey, UiScreenType.RemoteUserCreationContent);
        journey.Tap("Ellipsis");
        HandClock.Advance(1);
        journey.Keep("post-menu-" + device);
        journey.Tap("EllipsisMenuItem(Clone)");
        WaitFor(journey, UiScreenType.Community);
        journey.WaitFor("the post is gone", () => Tiles is { Count: 6 } all && all.TrueForAll(tile => tile.Post!.VessaroPostId != first && tile.Animator.ActiveInScene));
    }

    [Fact]
    public void A_reported_photo_is_gone_at_once_and_one_that_was_not_reported_after_all_stays()
    {
        using var journey = new Journey();
        journey.Tap("Intro/Start");
        WaitFor(journey, UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Community");
        WaitFor(journey, UiScreenType.Community);
        journey.WaitFor("the pictures are there", () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene));
        var first = Tiles[0].Post!.VessaroPostId;
        TapFirst(journey);
        WaitFor(journey, UiScreenType.RemoteUserCreationContent);
        Ask();
        journey.Keep("post-report");
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Cancel")!.Rect);
        WaitFor(journey, UiScreenType.RemoteUserCreationContent);
        Assert.DoesNotContain(first, Services.Current!.Get<IDataManager>().GetReportedPosts());
        Ask();
        Hand.Tap(Scenes.FindObject("BtnMOSK_INSPIRATION/Reportbutton")!.Rect);
        WaitFor(journey, UiScreenType.Community);
        Assert.Null(Scenes.FindAny<NavigationScreenRemoteUserCreation>());
        journey.WaitFor("the post is gone", () => Tiles is { Count: 6 } all && all.TrueForAll(tile => tile.Post!.VessaroPostId != first && tile.Animator.ActiveInScene));

        void Ask()
        {
            journey.Tap("Ellipsis");
            HandClock.Advance(1);
            Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[^1].Rect);
            WaitFor(journey, UiScreenType.Popup);
            HandClock.Advance(0.5);
        }
    }

    private static List<RemoteUserCreationButton> Tiles => Scenes.FindAny<NavigationScreenCommunity>()!.Object.AllBelow<RemoteUserCreationButton>();

    private static void TapFirst(Journey journey)
    {
        journey.WaitFor("it can be pressed", static () => Pointers.On);
        Hand.Tap(Tiles[0].Face.Rect);
    }

    private static void WaitFor(Journey journey, UiScreenType type) => journey.WaitFor($"{type} is there", () =>
        Services.Current?.Find<INavigationController>()?.CurrentScreenType == type && !Journey.IsChangingScreen);
}
