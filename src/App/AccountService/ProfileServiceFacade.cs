using Engine.Injection;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.AccountService;

/// <summary>Provides the profile of the signed-in user. Names and ids are only available if there is a profile.</summary>
public interface IProfileServiceFacade
{
    bool HasUserProfile { get; }

    /// <summary>The avatar of the user who signed in last.</summary>
    Sprite? AvatarSprite { get; }
    string DisplayName { get; }
    string UserID { get; }

    /// <summary>The id of whoever is signed in; empty if nobody is, or until the service has provided the profile.</summary>
    string CurrentUser => HasUserProfile ? UserID : "";

    /// <summary>Their name; empty like <see cref="CurrentUser"/>.</summary>
    string CurrentName => HasUserProfile ? DisplayName : "";

    /// <summary>Raised with the profile after its avatar has been loaded, or with null if the account was deleted.</summary>
    event Action<IUserProfile?>? OnProfileUpdated;
}

public sealed class ProfileServiceFacade(IProfileService profileService, IImageService imageService)
    : IProfileServiceFacade, IInitialize, IDisposable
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
        OnProfileUpdate(); // the event for a user who is still signed in was raised before this subscription
    }

    public void Dispose() => profileService.OnProfileUpdateEvent -= OnProfileUpdate;

    /// <summary>Returns whether the account has a verified e-mail address.</summary>
    public bool GetIsRegistered() => profileService.UserProfile?.AccountLevel == AccountLevel.EmailVerified;

    public async Task RefreshUserProfileAsync()
    {
        if (await profileService.Download() is not null || HasUserProfile) return; // without an answer the old profile stays
        logger.Info("RefreshLoginStatus: userProfile not found, as it was most likely deleted. Setting status to logged out.");
        OnProfileUpdated?.Invoke(null);
    }

    private void OnProfileUpdate() => UpdateAvatar().Unawaited();

    private async Task UpdateAvatar()
    {
        if (profileService.UserProfile is not { } profile) return;
        imageService.ForgetAvatar(profile.UserID);
        var sprite = await imageService.FetchAvatar(profile.UserID);
        // Another user may have signed in while the avatar was being loaded.
        if (profileService.UserProfile is not { } now || now.UserID != profile.UserID) return;
        AvatarSprite = sprite;
        OnProfileUpdated?.Invoke(now);
    }
}
