using App.AccountService;
using App.Creations.Sharing;
using App.Tests.Data;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Profile;

namespace App.Tests.Creations;

public sealed class AvatarTests : DataTestBase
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
        Assert.True(avatar.AvatarImage.Object.ActiveInScene);

        var last = profile.AvatarSprite;
        (profile.HasUserProfile, profile.AvatarSprite) = (false, null);
        profile.Tell();
        Assert.Equal((false, true), (avatar.LoggedInView.Active, avatar.LoggedOutView.Active));
        Assert.Same(last, avatar.AvatarImage.Sprite);
        screen.DestroyNow();
        Assert.False(profile.IsHeard);
    }
}
