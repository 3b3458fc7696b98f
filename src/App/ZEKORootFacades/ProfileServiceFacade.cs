using App.SocialContent;
using Engine.Injection;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.ZEKORootFacades;

/// <summary>Who is signed in. Names and ids need a profile.</summary>
public interface IProfileServiceFacade
{
    bool HasUserProfile { get; }

    /// <summary>The last signed-in user's picture.</summary>
    Sprite? AvatarSprite { get; }
    string DisplayName { get; }
    string UserID { get; }

    /// <summary>With the profile once its picture is there, or with none when the account is gone.</summary>
    event Action<IUserProfile?>? OnProfileUpdated;
}

public sealed class ProfileServiceFacade(IProfileService profileService, IImageService imageService) : IProfileServiceFacade, IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<ProfileServiceFacade>();

    public event Action<IUserProfile?>? OnProfileUpdated;

    public bool HasUserProfile => profileService.UserProfile is not null;
    public Sprite? AvatarSprite { get; private set; }
    public string DisplayName => Profile.DisplayName;
    public string UserID => Profile.UserID;

    private IUserProfile Profile => profileService.UserProfile ?? throw new InvalidOperationException("Nobody is signed in.");

    public void Initialize()
    {
        profileService.OnProfileUpdateEvent += OnProfileUpdate;
        OnProfileUpdate(); // whoever has stayed signed in was told before anybody listened
    }

    public void Dispose() => profileService.OnProfileUpdateEvent -= OnProfileUpdate;

    /// <summary>With an e-mail address that has been checked.</summary>
    public bool GetIsRegistered() => profileService.UserProfile?.AccountLevel == AccountLevel.EmailVerified;

    public async Task RefreshUserProfileAsync()
    {
        if (await profileService.Download() is not null) return;
        logger.Info("RefreshLoginStatus: userProfile not found, as it was most likely deleted. Setting status to logged out.");
        OnProfileUpdated?.Invoke(null);
    }

    private void OnProfileUpdate() => UpdateAvatar().Unawaited();

    private async Task UpdateAvatar()
    {
        if (profileService.UserProfile is not { } profile) return;
        var sprite = await imageService.FetchAvatar(profile.UserID);
        // Somebody else may have signed in while the picture was on its way.
        if (profileService.UserProfile is not { } now || now.UserID != profile.UserID) return;
        AvatarSprite = sprite;
        OnProfileUpdated?.Invoke(now);
    }
}
