namespace ServiceSdk.Profile;

/// <summary>Who is signed in.</summary>
public interface IProfileService
{
    IUserProfile? UserProfile { get; }

    /// <summary>Raised when a profile has been downloaded; not when one is cleared.</summary>
    event Action? OnProfileUpdateEvent;

    /// <summary>None when the service did not say who it is; the profile then stays as it was.</summary>
    Task<IUserProfile?> Download();

    void Clear();
}
