using App.AccountService;
using Engine.Controls;
using Engine.Objects;
using ServiceSdk.Profile;

namespace App.Creations.Sharing;

/// <summary>Shows the user's avatar, or another view if no user is signed in.</summary>
public sealed class AvatarView : Component
{
    private IProfileServiceFacade profileServiceFacade = null!;

    [field: Designed] public SceneObject LoggedInView { get; set; } = null!;
    [field: Designed] public SceneObject LoggedOutView { get; set; } = null!;
    [field: Designed] public Picture AvatarImage { get; set; } = null!;

    public void InjectDependencies(IProfileServiceFacade profileServiceFacade) => this.profileServiceFacade = profileServiceFacade;

    public void TrySetAvatar()
    {
        ToggleLoggedInOut(profileServiceFacade.HasUserProfile);
        if (profileServiceFacade.HasUserProfile) AvatarImage.Sprite = profileServiceFacade.AvatarSprite;
    }

    public void ToggleLoggedInOut(bool hasUserProfile) => (LoggedInView.Active, LoggedOutView.Active) = (hasUserProfile, !hasUserProfile);

    protected override void Created() => profileServiceFacade.OnProfileUpdated += ShowProfile;
    protected override void Destroyed() => profileServiceFacade.OnProfileUpdated -= ShowProfile;

    private void ShowProfile(IUserProfile? profile) => TrySetAvatar();
}
