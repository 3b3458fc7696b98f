using App.AccountService;
using App.Creations.Sharing;
using App.Data.UserData;
using App.Field.Training;
using App.Tests.Data;
using App.UI.Buttons;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using ServiceSdk.Profile;

namespace App.Tests.UI;

public sealed class ProfileViewTests : DataTestBase
{
    private readonly SceneObject screen = SceneObject.NewUi("screen");

    private sealed class Profile : IProfileServiceFacade
    {
        public bool HasUserProfile { get; set; }
        public Sprite? AvatarSprite { get; set; }
        public string DisplayName => "";
        public string UserID => "";
        public event Action<IUserProfile?>? OnProfileUpdated;
        public bool IsHeard => OnProfileUpdated is not null;
        public void Tell() => OnProfileUpdated?.Invoke(null);
    }

    [Fact]
    public void The_avatar_follows_the_profile_from_its_first_update_on()
    {
        var profile = new Profile { HasUserProfile = true, AvatarSprite = new(new Texture(1, 1)) };
        var avatar = Lifecycle.Build(() =>
        {
            var avatar = screen.PutAvatar("avatar", 100);
            avatar.InjectDependencies(profile);
            return avatar;
        });
        Assert.False(avatar.LoggedInView.Active || avatar.LoggedOutView.Active);
        profile.Tell();
        Assert.Equal((true, false), (avatar.LoggedInView.Active, avatar.LoggedOutView.Active));
        Assert.Same(profile.AvatarSprite, avatar.AvatarImage.Sprite);

        var last = profile.AvatarSprite;
        (profile.HasUserProfile, profile.AvatarSprite) = (false, null);
        profile.Tell();
        Assert.Equal((false, true), (avatar.LoggedInView.Active, avatar.LoggedOutView.Active));
        Assert.Same(last, avatar.AvatarImage.Sprite);
        screen.DestroyNow();
        Assert.False(profile.IsHeard);
    }

    [Fact]
    public void Race_scores_are_up_to_date_when_they_are_shown_again()
    {
        var races = new RaceRoom(StartRooms().File);
        var (last, best) = (screen.PutLabel("last", ""), screen.PutLabel("best", ""));
        Lifecycle.Build(() =>
        {
            var view = screen.Add<RacingStatsView>(view => (view.LastRaceScoreText, view.BestRaceScoreText) = (last, best));
            view.InjectDependencies(races);
            return view;
        });
        races.SaveRaceStats(1200);
        Assert.Equal(("1200", "1200"), (last.Text, best.Text));
        screen.Active = false;
        races.SaveRaceStats(7);
        Assert.Equal("1200", last.Text);
        screen.Active = true;
        Assert.Equal(("7", "1200"), (last.Text, best.Text));
    }

    [Fact]
    public void Mode_buttons_appear_on_request_and_are_hidden_whenever_their_screen_opens()
    {
        var button = new SceneObject("button", screen);
        var modes = screen.Add<ModeButtonGroup>(modes =>
            modes.ButtonGroupAnimator = screen.Add<StateAnimator>(animator => animator.Table = ModeButtonGroup.Rising));
        HandClock.Advance(0.1);
        Assert.False(button.Active);
        modes.Toggle();
        HandClock.Advance(0.5);
        Assert.True(button.Active && button.Rect.Position2.Y > 50);
        screen.Active = false;
        screen.Active = true;
        HandClock.Advance(0.5);
        Assert.False(button.Active);
        modes.Toggle();
        modes.Toggle();
        HandClock.Advance(1);
        Assert.False(button.Active);
    }
}
